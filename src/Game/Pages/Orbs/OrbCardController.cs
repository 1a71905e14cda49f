using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The three cards on which an orb's prizes are dealt, above everything else of their page.</summary>
public sealed class OrbCardController : Component
{
    private OrbCardView[] _cards = null!;

    public void ShowCard(int index, BankItem content) => _cards[index].Show(content);

    public void HideCards()
    {
        foreach (var card in _cards) card.Object.Shown = false;
    }

    protected override void Created()
    {
        this.PutOn(UILayer.Pages, 1);
        HideCards();
    }
}
