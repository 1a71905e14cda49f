Console.WriteLine("Cowbell");
