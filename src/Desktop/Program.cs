/*
 * Passes the command-line arguments to Command.Start and returns its result as exit code.
 */
using Cowbell.Desktop;

return Command.Start(args);
