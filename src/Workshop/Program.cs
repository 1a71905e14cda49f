/*
 * Adds a terminal trace listener first, then exits with Command.Start's result.
 */
using System.Diagnostics;
using Cowbell.Workshop;

Trace.Listeners.Add(new TerminalLog());
return Command.Start(args);
