using Cowbell.Game.App;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The three cards on which an orb's prizes are dealt, above everything else of their page.</summary>
public sealed class OrbCardController : Component
{
    private OrbCardView[] _cards = null!;

    /// <summary>Draws the cards over their page, wherever they hang.</summary>
    public void AddOverlay() => this.PutOn(UILayer.Pages, 1);

    /// <summary>Draws them where they hang.</summary>
    public void RemoveOverlay() => Object.DrawOrder = null;

    public void ShowCard(int index, BankItem content) => _cards[index].Show(content);

    public void HideCard(int index) => _cards[index].Object.Shown = false;

    public void HideCards()
    {
        for (var i = 0; i < _cards.Length; i++) HideCard(i);
    }

    protected override void Created()
    {
        AddOverlay();
        HideCards();
    }
}
