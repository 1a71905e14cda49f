/*
 * Fills a card with a prize's picture, its name and the tone that belongs to its id, and shows it
 * last; OrbCardController hides it again.
 */
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>One prize on a card, with its name.</summary>
public sealed class OrbCardView : Component
{
    private GameItemView _gameItem = null!;
    private Label _txtName = null!;

    public void Show(BankItem content)
    {
        _gameItem.SetItemData(content);
        _txtName.Text = DynamicTexts.GetText<BankItem>(content.Id, "$_Title");
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[GameItemView.ToneOf(content.Id)];
        Object.Shown = true;
    }
}
