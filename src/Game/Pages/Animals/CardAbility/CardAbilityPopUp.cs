/*
 * Shows an animal's cards, the levels of the selected card and the price of the selected level,
 * and orders the next level. Control runs down a chain: ShowCards fills the cards and selects one,
 * OnCardItemSelected fills its levels and selects one, and ShowCardLevelData draws texts, damage
 * and cost. Each step leaves its selection in fields that later steps and UpgradeCard read. A
 * NotifUpdated message runs the whole chain again with the same card and freshly read progress.
 */
using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Battle.Effects;

namespace Cowbell.Game.Pages.Animals.CardAbility;

/// <summary>Whose cards are explained.</summary>
/// <param name="Card">The one to begin with.</param>
public sealed record CardAbilityPopUpData(CharacterData Character, CardData Card);

/// <summary>An animal's cards: what each does at every level, and what the next level takes.</summary>
public sealed class CardAbilityPopUp : UIView<CardAbilityPopUpData>
{
    /// <summary>
    /// In seconds: the number counts up during the first 0.8, while the glow lasts for all 2.4.
    /// </summary>
    private const float CountingTime = 0.8f, GlowTime = 2.4f;

    private static readonly AudioPlayer _upgradeSFX = new(new SoundName("strengthen"));

    private Button _btnClose = null!, _btnUpgrade = null!, _btnFind = null!;
    private Label _txtName = null!, _txtLevel = null!, _txtDesc = null!, _txtLockDesc = null!, _txtUpgradeTitle = null!, _txtUpgradeDesc = null!, _txtGain = null!, _txtDamage = null!, _txtDamageNote = null!;
    private Row _damagePanel = null!;
    /// <summary>
    /// Parallel arrays: the same index in both shows the same item of the price.
    /// </summary>
    private BankItemView[] _prices = null!, _missing = null!;
    private Column _cardLayout = null!, _levelLayout = null!;
    private Image _iconLoader = null!, _upgradeTickPanel = null!;
    private Box _cardFrame = null!;
    private SceneObject _unlockedPanel = null!, _lockedPanel = null!, _upgradePanel = null!, _upgradeCostPanel = null!;
    private CharacterData _character = null!;
    /// <summary>
    /// Null while the player doesn't own the animal; card levels then count as 0.
    /// </summary>
    private CharacterDynamicData? _dynamicData;
    private readonly List<CardItem> _cardItems = [];
    private readonly List<CardLevelItem> _cardLevelItems = [];
    private CardItem? _selectedCardItem;
    private CardData? _damageCard;
    /// <summary>
    /// The value the count is heading for, not the number on screen at the moment. Together with
    /// _damageCard it tells a better card from a different one.
    /// </summary>
    private int _displayedDamage;
    private Tween? _damageTween;
    /// <summary>
    /// The first item of the price that the wallet is short of; null when nothing is missing or no
    /// cost is shown.
    /// </summary>
    private BankItem? _requiredItem;

    public Button UpgradeButton => _btnUpgrade;

    public override void Init()
    {
        ShowCards(Data.Character, Data.Card);
    }

    protected override void Created()
    {
        _btnClose.Tapped += ClosePopUp;
        _btnUpgrade.Runs(UpgradeCard, Actions);
        _btnFind.Tapped += ShowShortcutPage;
    }

    protected override void Enabled()
    {
        base.Enabled();
        // The card stays selected, but the level doesn't: ShowCardLevels chooses it anew.
        Stage.Messages.Listen<NotifUpdated>(this, "", _ => ShowCards(_character, _selectedCardItem?.Data));
    }

    private void ShowCards(CharacterData character, CardData? selectedCard)
    {
        _character = character;
        _dynamicData = UserCharacterCollection.Instance.GetUserCharacterData(character.Id);
        _selectedCardItem = null;
        _cardItems.Clear();
        _cardLayout.Fill<CardItem, CardData>(character.Cards, (item, card) =>
        {
            item.SetData(card, character, _dynamicData, OnCardItemSelected);
            _cardItems.Add(item);
        });
        // If no item carries the card, none is selected and the details below stay as they were.
        if (_cardItems.Find(item => item.Data == selectedCard) is { } selected) OnCardItemSelected(selected);
    }

    private void OnCardItemSelected(CardItem item)
    {
        foreach (var other in _cardItems) other.SetSelectState(other == item);
        _selectedCardItem = item;
        _txtName.Text = item.Data.Title;
        ShowCardLevels(item.Data);
    }

    private void ShowCardLevels(CardData card)
    {
        _cardLevelItems.Clear();
        _levelLayout.Fill<CardLevelItem, int>(Enumerable.Range(0, card.Levels.Length), (item, level) =>
        {
            item.SetItemData(card, level, _dynamicData, OnLevelItemSelected);
            _cardLevelItems.Add(item);
        });
        // Preselects the level to be bought next: an unlocked card at level 2 gives 3, a locked
        // one stays at 2. At the top of five levels, 4 gives 5, which the clamp brings back to 4.
        var next = _dynamicData is null ? 0 : _dynamicData.GetCardLevel(card.Id) + (IsLocked(card) ? 0 : 1);
        if (_cardLevelItems.Count > 0) OnLevelItemSelected(_cardLevelItems[Math.Clamp(next, 0, _cardLevelItems.Count - 1)]);
    }

    private void OnLevelItemSelected(CardLevelItem item)
    {
        foreach (var other in _cardLevelItems) other.SetSelectState(other == item);
        ShowCardLevelData(item.Card, item.Level);
    }

    /// <summary>
    /// The description and damage belong to the level the player has; selectedLevel decides the
    /// panel, the gain and the cost.
    /// </summary>
    private void ShowCardLevelData(CardData card, int selectedLevel)
    {
        var level = _dynamicData?.GetCardLevel(card.Id) ?? 0;
        _iconLoader.Art = card.CardArtLoader;
        _cardFrame.Tone = Stage.Views.Style.Tones[CardArt.ToneOf(_character, card, isLocked: false)];
        _txtLevel.Text = LevelTitle(level);
        _txtDesc.Text = card.GetDescription(level) ?? "";
        ShowDamage(card, CharacterInfoCardItem.DamageOf(card, level, CharacterUtility.CalculateStats(_character, _dynamicData).Damage));
        _requiredItem = null;

        // Level 0 isn't bought but comes with the unlocking, so it gets the locked or unlocked
        // panel instead of the upgrade panel. Exactly one of the three is shown.
        var (isLocked, isUpgrade) = (IsLocked(card), selectedLevel > 0);
        var isReached = _dynamicData is not null && level >= selectedLevel;
        _upgradePanel.Shown = isUpgrade;
        _lockedPanel.Shown = !isUpgrade && isLocked;
        _unlockedPanel.Shown = !isUpgrade && !isLocked;
        _txtLockDesc.Text = _dynamicData is null && card.UnlockGearLevel < 1
            ? DynamicTexts.GetText("UnlockCardByUnlockCharacterDesc") : DynamicTexts.GetText("UnlockCardByReachGearTierDesc").WithParam(card.UnlockGearLevel);
        _txtUpgradeTitle.Text = LevelTitle(selectedLevel);
        (_txtGain.Text, _txtUpgradeDesc.Text) = isUpgrade ? (card.GetGain(selectedLevel), card.GetDiffDescription(selectedLevel)) : ("", "");
        _upgradeTickPanel.Object.Shown = isUpgrade && isReached;
        // ShowCost reads _dynamicData as not null, so this relies on IsLocked being true for an
        // animal that isn't owned.
        _upgradeCostPanel.Shown = isUpgrade && !isReached && !isLocked;
        if (_upgradeCostPanel.Shown) ShowCost(card, level, selectedLevel);
    }

    /// <summary>What a better card deals more is counted up, and lights up: the animal's power doesn't tell of it.</summary>
    private void ShowDamage(CardData card, int damage)
    {
        // Selecting another level of the same card ends here, so a count in progress isn't cut
        // short.
        if (card == _damageCard && damage == _displayedDamage) return;
        // Only a rise on the same card is counted: 120 to 150 starts at 120. A fall from 150 to
        // 120, or another card, starts at the new value and gets no tween.
        var before = card == _damageCard ? Math.Min(_displayedDamage, damage) : damage;
        (_damageCard, _displayedDamage) = (card, damage);
        _damagePanel.Object.Shown = _txtDamageNote.Object.Shown = damage > 0;
        // In a battle the card names what is left of it for whoever is aimed at.
        _txtDamageNote.Text = card.BadgeInfoType != CardBadgeInfoType.DamageSum ? DynamicTexts.GetText("Card_EachBeforeArmor")
            : card.GetAbilityChains(0)!.Sum(static chain => chain.Abilities.Count(static ability => ability.GetEffectValue(EffectType.Damage) > 0)) > 1
            ? DynamicTexts.GetText("Card_AllBlowsBeforeArmor") : DynamicTexts.GetText("Card_BlowBeforeArmor");
        // The old tween must stop first, or it would go on writing from its own starting number.
        _damageTween?.Stop();
        WriteDamage(before, 0);
        // Running evenly from 0 to GlowTime in GlowTime makes the tweened value the seconds
        // passed.
        if (before < damage) _damageTween = this.Tween((popup, time) => popup.WriteDamage(before, time), 0, GlowTime, GlowTime, Ease.Line);
    }

    private void WriteDamage(int before, float time)
    {
        // Going from 100 to 150, 0.4 s is half the counting time; the cubic ease gives 0.875
        // there, so 144 is shown. From 0.8 s on it stays at 150.
        var counted = Ease.CubicOut.At(Math.Min(1, time / CountingTime));
        // The end value itself doesn't glow, so the last step of the tween restores the plain tone
        // and size.
        var isGlowing = time is > 0 and < GlowTime;
        _txtDamage.Text = ((int)MathF.Round(before + (_displayedDamage - before) * counted)).ToString(CultureInfo.InvariantCulture);
        _damagePanel.Tone = Stage.Views.Style.Tones[isGlowing ? "better" : "red"];
        // Half a sine wave: the panel swells to 1.3 at 0.4 s and is back at 1 when the counting
        // ends.
        _damagePanel.Object.Scale = new(isGlowing ? 1 + 0.3f * MathF.Sin(MathF.PI * Math.Min(1, time / CountingTime)) : 1);
    }

    private void ShowCost(CardData card, int level, int selectedLevel)
    {
        var deal = Growth.CanImprove(_dynamicData!, card, UserWallet.Instance, selectedLevel);
        // Overwrites the title that ShowCardLevelData has already set, so it has to come after it.
        if (deal.Obstacle is { } obstacle) _txtUpgradeTitle.Text = $"{LevelTitle(selectedLevel)}  <size=36><color=white>{obstacle.Text}";
        if (deal.Price.Count == 0) return;

        for (var i = 0; i < _prices.Length; i++)
            foreach (var tag in (BankItemView[])[_prices[i], _missing[i]])
            {
                // A tick on a button that can't be pressed would say the opposite of it.
                tag.Ticks = deal.Obstacle is null;
                // Places beyond the end of the price get null.
                tag.SetItem(deal.Price.ElementAtOrDefault(i));
            }
        _requiredItem = deal.Price.FirstOrDefault(item => UserWallet.Instance[item.Id] < item.Value);
        // Levels further ahead show their cost but can't be bought: from level 1, only 2 can be
        // ordered, not 3.
        _btnUpgrade.Usable = selectedLevel == level + 1 && deal.IsOpen;
        // Finding is offered only when nothing but the wallet stands in the way.
        SetFindButtonActive(deal.Obstacle is null && _requiredItem is not null);
    }

    /// <summary>Finding what is missing takes the place of paying.</summary>
    private void SetFindButtonActive(bool isActive)
    {
        _btnFind.Object.Shown = isActive;
        _btnUpgrade.Object.Shown = !isActive;
    }

    private static void ClosePopUp() => NavigationController.Instance.NavigateBack().Go();

    private void ShowShortcutPage()
    {
        if (_requiredItem is { } wanted) ItemFinder.Find(wanted);
    }

    private async Task UpgradeCard()
    {
        if (_selectedCardItem is not { } selected || _dynamicData is not { } owned) return;
        var order = new UpgradeCardRequest { CharacterId = _character.Id, CardId = selected.Data.Id };
        // The order names the card but no level. Success only plays the sound here; redrawing is
        // left to the NotifUpdated listener.
        if (await Orders.Send(RemoteCalls.UpgradeCardLevel, order, Growth.CanImprove(owned, selected.Data, UserWallet.Instance).Price) is { IsSuccessful: true }) _upgradeSFX.Play();
    }

    private bool IsLocked(CardData card) => CharacterDynamicData.IsCardLocked(card, _dynamicData);

    /// <summary>
    /// Levels count from 0 in the data and from 1 on screen.
    /// </summary>
    private static string LevelTitle(int level) => DynamicTexts.GetText("UpgradeLevel").WithParam(level + 1);
}
