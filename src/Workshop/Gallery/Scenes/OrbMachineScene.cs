/*
 * Runs the orb machine over and over with fixed gifts. Build installs the singletons, sets the
 * shards in the wallet, makes the machine and starts one of two loops: RepeatTen for ten orbs at
 * once, Repeat for one orb, and none for "idle". The loops have no end of their own; their waits
 * are tied to the machine's lifetime.
 */
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Workshop.Gallery;

/// <summary>The orb machine at work, in its own time and again and again: what comes out is ordinary, rare, brings somebody new, or came out of ten orbs at once.</summary>
internal sealed class OrbMachineScene : GalleryScene
{
    private const string Friend = "Fox_Shard", FirstFriend = "Dog_Shard", Ten = "ten";

    /// <summary>
    /// The keys are the variant names. Outside the ten, a gift takes the pad with its own index, so
    /// a list can't be longer than the machine has pads.
    /// </summary>
    private static readonly Dictionary<string, BankItem[]> _gifts = new()
    {
        ["idle"] = [],
        ["ordinary"] = [new("Onagar_Shard", 4), new("bell-1_Gear", 2), new(BankItemId.Coin, 400)],
        ["rare"] = [new("Eskandar_Shard", 3), new("shoe-1_Gear", 2), new(BankItemId.Coin, 500)],
        [Ten] =
        [
            new("Onagar_Shard", 12), new("bell-1_Gear", 4), new("Eskandar_Shard", 3), new(BankItemId.Coin, 2400), new("TrainingModule1", 16),
            new("shoe-1_Gear", 2), new("Healer_Elixir", 2), new("Musashi_Shard", 2), new("belt-2_Gear", 1), new("Fox_Shard", 8),
        ],
        ["first"] = [new(FirstFriend, 10)],
        ["friend"] = [new(Friend, 5), new("belt-2_Gear", 1), new("TrainingModule1", 4)],
    };

    public override string Name => "orb-machine";

    public override IReadOnlyList<string> Variants { get; } = [.. _gifts.Keys];

    public override double PictureAfter => 4.6;

    public override void Build(SceneObject place, string variant)
    {
        SingletonInstaller.Install(GalleryStage.Content, place.Add<SceneFolder>().Name, place);
        WorkshopViews.AddTo(place.Stage);
        // The two friends' shards stand at exactly the number required and the others at 0, so
        // "friend" and "first" are shown with enough shards in hand.
        foreach (var friend in CharacterCollection.Instance.Characters) UserWallet.Instance[friend.ShardId] = friend.ShardId is Friend or FirstFriend ? friend.RequiredShard : 0;
        var canvas = new SceneObject("page", place).Add<Canvas>();
        var machine = place.Stage.Views.Make<OrbMachineView>(canvas.Object);
        machine.SetOrb(OrbDefinition.Instance.GetOrbData(variant == "first" ? "TutorialOrb" : "orb-bell"));
        // Joined before either loop starts, so that the first filled tube is not missed.
        machine.TubeFilled += tube => machine.Tubes[tube].ShowNext();
        // Ten has to be asked for first, since its list isn't empty and would also fit the branch
        // below. The empty list of "idle" fits neither, and the machine stands still.
        if (variant == Ten) RepeatTen(machine, canvas).Go();
        else if (_gifts[variant] is { Length: > 0 } gifts) Repeat(machine, gifts).Go();
    }

    // As the popup and then the page do it.
    private static async Task RepeatTen(OrbMachineView machine, Canvas canvas)
    {
        new SceneObject("dim", canvas.Object).Add(new Box { Look = canvas.Stage.Views.Style.Looks["dim"], Width = new Length(2400), Height = new Length(1080) });
        var gifts = new SceneObject("gifts", canvas.Object).Add(new Grid { Columns = 5, Gap = new(30) });
        var show = canvas.Stage.Views.Make<OrbBulkShow>(canvas.Object);
        Element.Of(show.Object)!.Y = -120;
        while (true)
        {
            // The gifts of the round before are hidden while the orbs gather, and come back once
            // the burst is over.
            gifts.Object.Shown = false;
            show.Begin(10, AssetCollection.GetOrbArt("orb-bell"));
            await Clock.Game.Delay(3, machine.Lifetime);
            await show.Burst();
            gifts.Object.Shown = true;
            gifts.Fill<GameItemView, BankItem>(_gifts[Ten], static (item, gift) => item.SetItemData(gift));
            // The gifts fly out from the place of the show on the screen. One counts as rare if
            // any tube of the machine says so for its id.
            await GiftWhirl.Play(gifts, show.Object.ScreenPlace, gift => machine.Tubes.Any(tube => tube.IsRare(gift.Data!.Id)), machine.Lifetime);
            await Clock.Game.Delay(1.5, machine.Lifetime);
        }
    }

    // As the page does it: the gifts are known once the server has answered.
    private static async Task Repeat(OrbMachineView machine, BankItem[] gifts)
    {
        while (true)
        {
            machine.PlayActive();
            await Clock.Game.Delay(machine.Effects.ControlsDuration, machine.Lifetime);
            // Starting at -0.3 puts the earliest time for the first gift at 0. Each later gift
            // waits for its pipe, but at least 0.3 after the one before: pipe delays of 0.5, 0.6
            // and 0.4 become 0.5, 0.8 and 1.1.
            var delay = -0.3f;
            for (var i = 0; i < gifts.Length; i++)
            {
                machine.Pads[i].RewardLayout.Fill<GameItemView, BankItem>([gifts[i]], static (item, gift) => item.SetItemData(gift));
                delay = Math.Max(machine.GetPipeDelay(i), delay + 0.3f);
                machine.Pads[i].Reveal(delay);
            }
            // The pads have been filled and given their delays by now, so the opening and the
            // reveals run side by side.
            await machine.PlayOpenAsync(machine.Lifetime);
            await Clock.Game.Delay(2, machine.Lifetime);
            await machine.GatherAsync(machine.Lifetime);
            // Cleared after the gathering, so the next round starts with empty pads.
            foreach (var pad in machine.Pads) pad.Clear();
            await Clock.Game.Delay(1, machine.Lifetime);
        }
    }
}
