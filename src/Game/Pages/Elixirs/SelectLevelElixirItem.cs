/*
 * Shows the potion held in ChosenElixir, an empty place or a lock, and changes that choice through
 * the pop-up. The choice lives outside this component, so Enabled reads it afresh each time.
 */
using Cowbell.Game.Matches;

namespace Cowbell.Game.Pages.Elixirs;

/// <summary>The potion beside a team: which one comes along. A tap opens the cupboard.</summary>
public sealed class SelectLevelElixirItem : Component
{
    private const double ReadingTime = 3.5;

    private Button _btnElixir = null!;
    private Image _elixirLoader = null!;
    private SceneObject _emptyBg = null!, _lockPanel = null!;

    public Button ElixirButton => _btnElixir;

    protected override void Created() => _btnElixir.Tapped += ChooseElixir;

    protected override void Enabled() => Show(ChosenElixir.Current);

    private void Show(ElixirData? elixir)
    {
        _lockPanel.Shown = !ChosenElixir.IsUnlocked;
        // The empty place gives way to the lock, so the two are not shown together.
        _emptyBg.Shown = elixir is null && ChosenElixir.IsUnlocked;
        _elixirLoader.Art = elixir is null ? null : CurrencyCollection.GetCurrencyArt(elixir.BankItemId);
    }

    private void ChooseElixir()
    {
        if (!ChosenElixir.IsUnlocked)
        {
            OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("ElixirIsLockedDesc").WithParam(GameConfigs.Instance.ElixirUnlockLevel), ReadingTime);
            return;
        }
        NavigationController.Instance.NavigateToView(UIViewName.ElixirPopUp, ChosenElixir.Current, callback: chosen =>
        {
            // The choice is stored before asking whether this component is still alive, so it
            // isn't lost with it; null means no potion.
            ChosenElixir.Current = chosen as ElixirData;
            if (this.Alive()) Show(ChosenElixir.Current);
        });
    }
}
