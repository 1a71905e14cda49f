return Command.Start(args);
