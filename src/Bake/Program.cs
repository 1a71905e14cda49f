Cowbell.Bake.Fonts.Bake(args[1]);
Console.WriteLine($"baked {args[0]}");
