using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>On the notice board once all of the day is done and paid: what comes tomorrow, and the dearest gift among it.</summary>
public sealed class Tomorrow : Component
{
    private Label _txtGift = null!;
    private GameItemView _gift = null!;

    public void Show(bool isDayDone)
    {
        Object.Shown = isDayDone;
        // It hangs above all that is over.
        Object.Index = 0;
        if (!isDayDone) return;
        var gift = UserProfile.Instance.FindGiftsOfTomorrow().MinBy(static gift => (GameItemView.RankOf(gift.Id), -gift.Value));
        _gift.Object.Shown = gift is not null;
        _txtGift.Text = gift is null ? DynamicTexts.GetText("Tomorrow_Tasks") : DynamicTexts.GetText("Tomorrow_Gift").WithParam(DynamicTexts.GetText<BankItem>(gift.Id, "$_Title"));
        if (gift is not null) _gift.SetItemData(Growth.MakeUseful(gift));
    }
}
