/*
 * Fills one player's panel and the items of his characters, before a match without a result and
 * after it with one. OnlineTeamPanel pairs each character with his result and passes both to an
 * OnlineCharacterItem, which chooses colours, death mark and health bar. SetResultOutcome only
 * changes opacity and is called separately, once it is known who lost.
 */
using System.Globalization;
using Cowbell.Game.App.Kit;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.Pages.Online;

/// <summary>One side of a live match: who it is, with whom he plays, and afterwards what is left of them.</summary>
public sealed class OnlineTeamPanel : Component
{
    private UserAvatarView _avatar = null!;
    private Label _name = null!, _power = null!, _totalDamage = null!;
    private Row _damagePanel = null!;
    private OnlineCharacterItem[] _characters = null!;

    /// <summary>Whether it is the other side.</summary>
    public bool IsFoe { get; set; }

    public void SetData(OnlinePlayerPreview? player, OnlineTeamResult? result = null)
    {
        // Without a player the panel hides and keeps its former contents, so nothing below may
        // rely on him before this check.
        Object.Shown = player is not null;
        if (player is null) return;
        _avatar.SetItemData(player.Avatar);
        (_name.Text, _power.Text) = (PlayerName.Read(player.Name), Count(player.TeamPower));
        _damagePanel.Object.Shown = result is not null;
        if (result is not null) _totalDamage.Text = Count(result.TotalDamage);
        for (var i = 0; i < _characters.Length; i++)
        {
            // The items are fixed in number, the team isn't: past its end this gives null, and the
            // item hides itself.
            var character = player.Characters?.ElementAtOrDefault(i);
            // Results are matched by character id, since their order may differ from the team's.
            // Without a match the item looks as it does before a battle.
            _characters[i].SetData(character, result?.Characters?.Find(one => one.Id == character?.Id), IsFoe);
        }
    }

    /// <summary>Whoever has lost is grey.</summary>
    public void SetResultOutcome(bool isLoser)
    {
        _avatar.Object.Opacity = isLoser ? 0.6f : 1;
        _name.Object.Opacity = _power.Object.Opacity = _damagePanel.Object.Opacity = isLoser ? 0.65f : 1;
    }

    /// <summary>
    /// The invariant culture groups digits alike on every device: 12345 becomes 12,345.
    /// </summary>
    private static string Count(long amount) => amount.ToString("N0", CultureInfo.InvariantCulture);
}

/// <summary>One of the team.</summary>
public sealed class OnlineCharacterItem : Component
{
    private CharacterSummaryView _summary = null!;
    private Label _txtLevel = null!;
    private Image _deathMark = null!;
    private Slider _healthFill = null!;
    private Box _ground = null!, _frame = null!;

    /// <param name="result">How he came out of the match; null before it.</param>
    public void SetData(CharacterDynamicData? character, OnlineCharacterResult? result, bool isFoe)
    {
        var data = character?.GetCharacterData();
        Object.Shown = data is not null;
        if (data is null) return;
        // A null result doesn't fit the pattern, so before the match everybody counts as alive.
        var isDead = result is { Health: < 1 };
        _summary.SetData(data, character);
        _summary.SetAvailability(!isDead);
        // Levels are stored from zero: XPLevel 0 is shown as 1.
        _txtLevel.Text = (character!.XPLevel + 1).ToString(CultureInfo.InvariantCulture);
        var tones = Stage.Views.Style.Tones;
        (_ground.Tone, _frame.Tone) = isDead ? (tones["ash"], tones["ash"]) : isFoe ? (tones["red"], tones["pomegranate"]) : (tones["teal"], tones["turquoise"]);
        (_deathMark.Object.Shown, _healthFill.Object.Shown) = (isDead, result is not null);
        // The cast keeps the fraction: 50 of 200 gives 0.25, where whole numbers would give 0. A
        // maximum of zero or less leaves the bar empty instead of dividing by it.
        if (result is not null) _healthFill.Value = result.MaxHealth > 0 ? Math.Clamp(result.Health / (float)result.MaxHealth, 0, 1) : 0;
    }
}
