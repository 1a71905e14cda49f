/*
 * Fills one poster with an opponent and hands a tap on its battle button to the page that owns it.
 * SetItemData stores the callback together with the participant, and Created connects the button
 * to whatever is stored.
 */
using Cowbell.Game.App.Kit;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Arena;

/// <summary>Somebody's poster: his place, his team, and what it costs to challenge him.</summary>
public sealed class ArenaOpponentItem : Component
{
    private UserAvatarView _avatar = null!;
    private Label _name = null!, _rank = null!, _power = null!;
    private Row _characters = null!;
    private BankItemView _entryCost = null!;
    private Button _battle = null!;
    private Action? _selected;

    public void SetItemData(ArenaParticipantDTO participant, BankItem cost, Action<ArenaParticipantDTO> selected)
    {
        _selected = () => selected(participant);
        _name.Text = PlayerName.Read(participant.User?.DisplayName);
        _rank.Text = ArenaUIUtility.Rank(participant.Rank);
        _power.Text = ArenaUIUtility.Number(participant.TeamPower);
        _avatar.SetItemData(participant.User?.Avatar);
        ArenaUIUtility.ShowTeam(_characters, participant.Characters);
        _entryCost.SetItem(cost);
    }

    /// <summary>
    /// Subscribed once, while SetItemData only replaces _selected. A poster that is filled again
    /// therefore calls back once, for its newest participant.
    /// </summary>
    protected override void Created() => _battle.Tapped += () => _selected?.Invoke();
}
