Console.WriteLine($"baked {args[0]}");
