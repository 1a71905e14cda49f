/*
 * Plays the orb machine with fixed gifts, without asking a server. Build sets the wallet, makes
 * the machine's view on a canvas of its own and gives it an orb. Then Repeat goes round without
 * end: it fills the pads, opens the machine, gathers the gifts and clears the pads. Each wait
 * takes the machine's Lifetime, which ties the loop to that view.
 */
using Cowbell.Game.App;
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.Gallery;

/// <summary>The orb machine at work, in its own time and again and again: what comes out is ordinary, rare, or brings somebody new.</summary>
internal sealed class OrbMachineScene : GalleryScene
{
    private const string Friend = "Fox_Shard";

    private static readonly Dictionary<string, BankItem[]> _gifts = new()
    {
        ["idle"] = [],
        ["ordinary"] = [new("Onagar_Shard", 4), new("bell-1_Gear", 2), new(BankItemId.Coin, 400)],
        ["rare"] = [new("Eskandar_Shard", 3), new("shoe-1_Gear", 2), new(BankItemId.Coin, 500)],
        ["friend"] = [new(Friend, 5), new("belt-2_Gear", 1), new("TrainingModule1", 4)],
    };

    public override string Name => "orb-machine";

    public override IReadOnlyList<string> Variants { get; } = [.. _gifts.Keys];

    public override double PictureAfter => 4.6;

    public override void Build(SceneObject place, string variant)
    {
        SingletonInstaller.Install(GalleryStage.Content, place.Add<SceneFolder>().Name, place);
        // The wallet gets just as many shards as the character requires. Find gives null for an
        // unknown shard, so Friend must be some character's ShardId.
        UserWallet.Instance[Friend] = CharacterCollection.Instance.Characters.Find(static character => character.ShardId == Friend)!.RequiredShard;
        var canvas = new SceneObject("page", place).Add<Canvas>();
        var machine = place.Stage.Views.Make<OrbMachineView>(canvas.Object);
        machine.SetOrb(OrbDefinition.Instance.GetOrbData("orb-bell"));
        machine.TubeFilled += tube => machine.Tubes[tube].ShowNext();
        // An empty list, as for "idle", starts no round: the machine only stands there with its
        // orb.
        if (_gifts[variant] is { Length: > 0 } gifts) Repeat(machine, gifts).Go();
    }

    // As the page does it: the gifts are known once the server has answered.
    private static async Task Repeat(OrbMachineView machine, BankItem[] gifts)
    {
        while (true)
        {
            machine.PlayActive();
            await Clock.Game.Delay(machine.Effects.ControlsDuration, machine.Lifetime);
            // One step below zero, so that the lower bound for the first pad is -0.3 + 0.3 = 0.
            var delay = -0.3f;
            // Gifts and pads are matched by index, so a variant may not have more gifts than the
            // machine has pads.
            for (var i = 0; i < gifts.Length; i++)
            {
                machine.Pads[i].RewardLayout.Fill<GameItemView, BankItem>([gifts[i]], static (item, gift) => item.SetItemData(gift));
                // A gift waits for its pipe, but comes at least 0.3 after the one before: pipe
                // delays of 0.5, 0.6 and 1.2 would give 0.5, 0.8 and 1.2.
                delay = Math.Max(machine.GetPipeDelay(i), delay + 0.3f);
                machine.Pads[i].Reveal(delay);
            }
            await machine.PlayOpenAsync(machine.Lifetime);
            await Clock.Game.Delay(2, machine.Lifetime);
            await machine.GatherAsync(machine.Lifetime);
            foreach (var pad in machine.Pads) pad.Clear();
            await Clock.Game.Delay(1, machine.Lifetime);
        }
    }
}
