using Cowbell.Bake;
using Cowbell.Bake.Sound;

// The build calls this with the folder of the content and the one for what the game loads.
var (content, output) = (args[0], args[1]);
Fonts.Bake(output);
return new Bakery(content, output).Run(
    new Drawings(),
    new Characters(),
    new Sounds(),
    new Texts(),
    new ProgramIcon());
