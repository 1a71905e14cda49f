/*
 * Runs twenty seeded battles without a window and compares what the screen shows with what the
 * rules hold. Each pass of the loop restores automatic play and speed, taps at a random place,
 * advances a tenth of a second and, once per choice, compares while nothing moves. The test fails
 * on any difference, on a battle that doesn't end, and on a result that doesn't stay. Helpers that
 * read the game's state enter the stage first.
 */
using System.Numerics;
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Workshop.Battles;

namespace Cowbell.Tests;

/// <summary>Whole battles at triple speed, played by themselves while somebody taps about wildly.</summary>
public sealed class BattleTests : IDisposable
{
    /// <summary>
    /// Static and lazy: xUnit makes a new instance of the class for each seed, but the content is
    /// opened just once, at first use.
    /// </summary>
    private static readonly Lazy<GameContent> _content = new(() => GameContent.Open(ContentFolder.Written));

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell");
    private readonly Headless _host = new();
    /// <summary>
    /// Set by the test as soon as the battle has started; the helpers rely on it.
    /// </summary>
    private GameplayView _view = null!;

    public void Dispose()
    {
        // The host goes first, so that the game has ended before its folder is deleted.
        _host.Dispose();
        _folder.Delete(recursive: true);
    }

    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 20)];

    [Theory, MemberData(nameof(Seeds))]
    public void A_battle_ends_on_its_result_and_always_shows_what_the_rules_say(int seed)
    {
        using (_host.Stage.Enter())
        {
            // Even seeds give a crowd of 3 to 7, odd ones a level from 1 to 10. Seed 4 makes teams
            // of 3 + 4 % 5 = 7; seed 7 gives 7 / 2 = 3, and 3 % 15 + 1 = level 4.
            BattleTrial.Start(_content.Value, _folder.FullName, () => seed % 2 == 0
                ? UnseenBattle.Crowd(_content.Value, seed, teamSize: 3 + seed % 5)
                : BattleTrial.Level(_content.Value, "Campaign1", seed / 2 % 15 + 1, seed)!);
            _view = GameplayView.Instance;
        }

        var dice = new Random(seed);
        // Starts at -1, so that choice number 0 counts as new and is compared, too.
        var (compared, action) = (0, -1);
        // At most 6000 steps of 0.1, which is 600 seconds of the game's time.
        for (var i = 0; i < 6000 && !HasResult(); i++)
        {
            if (_view.TutorialController.IsReady && !_view.GameplayFinished) KeepPlaying();
            _host.Tap(new Vector2(dice.Next(1920), dice.Next(1080)));
            _host.Advance(0.1);
            // While something moves, the screen may lag behind the rules. The number of the choice
            // keeps a resting battle from being compared again in each pass.
            if (_view.UnderAnim || _view.GameplayFinished || _view.ActionNo == action) continue;
            action = _view.ActionNo;
            CompareWithRules();
            compared++;
        }
        if (!HasResult()) Assert.Fail(Describe());
        _host.Advance(1);
        Assert.True(HasResult(), "Something has taken the result away.");
        // At least three comparisons, or a battle that never came to rest would pass unchecked.
        Assert.InRange(compared, 3, 1000);
    }

    // Taps open popups, take over the team and change the speed; this undoes it.
    private void KeepPlaying()
    {
        if (IsCovered()) _host.Press(Key.Escape);
        if (Control<Toggle>("_autoPlayToggle") is { IsOn: false }) _host.Tap("_autoPlayToggle");
        // One tap per pass; if that doesn't bring the 3, the next pass taps again.
        if (Control<Button>("_btnGameplaySpeed") is { } speed && !speed.Text.Contains('3', StringComparison.Ordinal)) _host.Tap("_btnGameplaySpeed");
    }

    private bool HasResult()
    {
        using var _ = _host.Stage.Enter();
        return NavigationController.Instance.CurrentViewName is UIViewName.WinPage or UIViewName.LosePage;
    }

    private bool IsCovered()
    {
        using var _ = _host.Stage.Enter();
        return _view.UIController.IsCovered;
    }

    private T? Control<T>(string name) where T : class => _host.Seen(name)?.Get<T>();

    private void CompareWithRules()
    {
        using var _ = _host.Stage.Enter();
        foreach (var character in _view.Characters)
        {
            // Both sides are cut off at zero, so a blow beyond the last health point still matches
            // an empty bar.
            var health = Math.Max(0, _view.GetCharacterStats(character.CharacterId)!.CurrentStats.Health);
            Assert.Equal((character.Object.Name, health, health == 0), (character.Object.Name, Math.Max(0, character.Hud.HP), character.IsDead));
            if (character.IsDead) continue;
            // Shields are left out of the expected icons. Both lists are sorted, so order doesn't
            // matter, but the number of equal icons does.
            var effects = _view.GetCharacterStatusEffects(character.CharacterId).Where(static status => status.Type != StatusType.Shield).SelectMany(Icons).Order();
            Assert.Equal(effects, character.Hud.Status.Shown.Select(static status => status.Type).Order());
        }

        // Whichever side has a turn will do; if neither has one, there is nothing to compare with,
        // and only the animals have been checked.
        if ((_view.GetBotTurn(_view.PlayerId) ?? _view.GetBotTurn(_view.OpponentId)) is not { } turn) return;
        Assert.Equal(turn.TurnCharacterId, _view.TurnCharacterId);
        Assert.Equal(turn.TurnCharacterId, _view.UIController.TurnBar.Turns.First());
        Assert.Equal(turn.TurnPlayerId == _view.PlayerId, _view.UIController.IsPlayerTurn);
        foreach (var card in _view.Cards) Assert.Equal(turn.CardsMana![_view.Cards.IndexOf(card)], card.CurrentMana);
    }

    private string Describe()
    {
        using var _ = _host.Stage.Enter();
        return $"The battle stands still after choice {_view.ActionNo}: speed {_host.Stage.Speed}, shows something {_view.UnderAnim}, finished {_view.GameplayFinished}, covered {_view.UIController.IsCovered}, "
            + string.Join(", ", _view.Characters.Select(character => $"{character.Object.Name} {character.AnimationController.CurrentState} {character.Hud.HP}"));
    }

    /// <summary>
    /// A charged status shows one icon per use left: 3 uses give three icons, and 0 still give one.
    /// Others show a single icon, whatever their uses.
    /// </summary>
    private static IEnumerable<StatusType> Icons(CharacterStatusEffectSnapshot status) =>
        Enumerable.Repeat(status.Type, StatusRules.IsCharged(status.Type) ? Math.Max(1, status.RemainingUses) : 1);
}
