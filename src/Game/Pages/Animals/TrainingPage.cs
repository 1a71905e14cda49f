/*
 * Lets a player feed one animal and previews the XP and level this would give before anything is
 * sent. The chosen food lives in the counts of the module rows, and simulated XP and level are
 * worked out from them and the animal's record on demand. Init loads the record and rows and may
 * serve a first meal; level buttons and slider then replace the whole plate through Put, while
 * taps on food change one row. Both ways end in Refresh, which redraws the controls. ApplyTraining
 * sends the plate as an order, and a NotifUpdated message brings record and rows up to date
 * through FollowRecords.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Animals;

/// <summary>An animal eats and gains levels. The player picks the food, or a level, and the page picks the food for it.</summary>
public sealed class TrainingPage : UIView<TrainingPageData>
{
    private readonly List<ModuleData> _modulesData = [];
    private Row _moduleLayout = null!, _selectedLayout = null!, _starLayout = null!;
    private Button _btnAddLevel = null!, _btnMinusLevel = null!, _btnMost = null!, _btnApply = null!;
    private Slider _levelSlider = null!, _characterXPSlider = null!;
    private BankItemView _txtTotalCost = null!;
    private Label _txtCurrentLevel = null!, _txtMaxLevel = null!, _txtSimulatedLevel = null!, _txtUpgradeLevel = null!;
    private Label _txtCharacterName = null!, _txtCharacterCurrentLevel = null!, _txtCharacterPower = null!, _txtCharacterXP = null!, _txtHint = null!, _characterMaxPanel = null!;
    private Image _imgCharacter = null!;
    private SceneObject _centerProgressPanel = null!, _centerMaxPanel = null!, _characterProgressPanel = null!, _hintPanel = null!;
    private CharacterData _characterData = null!;
    private CharacterDynamicData _dynamicData = null!;
    /// <summary>
    /// Both count from 0. The base is the level of the record alone, without what is on the plate.
    /// </summary>
    private int _baseLevel, _maxCharacterLevel;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static TrainingPage? Instance => NavigationController.FindOpen<TrainingPage>();

    public Button AddButton => _btnAddLevel;
    public Button ApplyButton => _btnApply;
    /// <summary>
    /// Children without the component are skipped; null while the row holds no food.
    /// </summary>
    public TrainingModuleItem? FirstTrainingModule => _moduleLayout.Object.Children.Select(static child => child.Get<TrainingModuleItem>()).FirstOrDefault(static item => item is not null);

    private static UpgradeDefinition Upgrades => UpgradeDefinition.Instance;

    /// <summary>What is on the plate.</summary>
    private List<BankItem> Meals => [.. _modulesData.Where(static row => row.Count > 0).Select(static row => new BankItem(row.Module.Name, row.Count))];

    /// <summary>
    /// Widened to long before multiplying, so that large stocks don't overflow. With 100 XP and
    /// three portions of 50 it gives 250.
    /// </summary>
    private long SimulatedXP => _dynamicData.XP + _modulesData.Sum(static row => (long)row.Module.XPIncrease * row.Count);

    /// <summary>
    /// The level table is asked with an int, so a larger sum is cut to the greatest int instead of
    /// wrapping to a negative one.
    /// </summary>
    private int SimulatedLevel => Upgrades.GetCharacterXPLevel((int)Math.Min(int.MaxValue, SimulatedXP));

    public override void Init()
    {
        // The collection's record goes first, as the one handed over with the page may be older;
        // that one serves only where the collection has none.
        var data = Data;
        (_characterData, _dynamicData) = (data.Data, UserCharacterCollection.Instance.GetUserCharacterData(data.Data.Id) ?? data.DynamicData);
        // Without this a second Init would list each food twice and count its XP twice.
        _modulesData.Clear();
        _modulesData.AddRange(Upgrades.TrainingModules.OfType<TrainingModuleData>().Select(static module => new ModuleData(module, Held(module))));
        _baseLevel = _dynamicData.XPLevel;
        // Nobody shrinks because the tables did.
        _maxCharacterLevel = Math.Max(_baseLevel, Upgrades.GetHighestTraining(_characterData, ProfileLevel.Index));
        (_levelSlider.Least, _levelSlider.Most) = (Math.Min(_baseLevel, _maxCharacterLevel), _maxCharacterLevel);
        _imgCharacter.Art = _characterData.HeadArtLoader;
        _txtCharacterName.Text = _characterData.Name;
        CharacterStarItem.FillRow(_starLayout, _characterData, _dynamicData.RankLevel);
        // Needed even though Put refreshes too, because ServeNextLevel can return without serving
        // anything.
        Refresh();
        ServeNextLevel();
    }

    protected override void Created()
    {
        _btnAddLevel.Tapped += AddOneLevel;
        _btnMinusLevel.Tapped += MinusOneLevel;
        _btnMost.Tapped += () => Put(Growth.ServeMost(_dynamicData, UserWallet.Instance));
        _btnApply.Runs(ApplyTraining, Actions);
        _levelSlider.Changed += OnSliderValueChanged;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Stage.Messages.Listen<NotifUpdated>(this, "", _ => FollowRecords());
    }

    /// <summary>Whoever has fed anybody before knows how: as much as the next level takes lies on the plate already, as far as it is there and can be paid.</summary>
    private void ServeNextLevel()
    {
        // A missing list counts like one in which nobody is above level 0: the plate stays empty.
        if (UserCharacterCollection.Instance.Characters?.Exists(static own => own.XPLevel > 0) != true) return;
        // What he can't pay would only be refused.
        if (Data.IsServedMost && Growth.ServeMost(_dynamicData, UserWallet.Instance) is { Count: > 0 } most) Put(most);
        else if (_baseLevel < _maxCharacterLevel) Put(Growth.Afford(Growth.Serve(_dynamicData, _baseLevel + 1, UserWallet.Instance), UserWallet.Instance));
    }

    private static int Held(TrainingModuleData module) => (int)Math.Min(int.MaxValue, UserWallet.Instance[module.Name]);

    /// <summary>Something was eaten or won meanwhile. What was chosen stays as far as it is there, but nobody eats it twice.</summary>
    private void FollowRecords()
    {
        if (UserCharacterCollection.Instance.GetUserCharacterData(_characterData.Id) is not { } record) return;
        // Must be compared before the record is replaced below. Any change of XP empties the
        // plate; otherwise five portions chosen with three left in the wallet become three.
        var hasEaten = record.XP != _dynamicData.XP;
        (_dynamicData, _baseLevel) = (record, record.XPLevel);
        // The upper end stays as Init set it, so the lower one is kept from passing it.
        _levelSlider.Least = Math.Min(_baseLevel, _maxCharacterLevel);
        foreach (var row in _modulesData)
        {
            row.WalletCount = Held(row.Module);
            row.Count = hasEaten ? 0 : Math.Min(row.Count, row.WalletCount);
        }
        Refresh();
    }

    private void Refresh()
    {
        // The last bite may take him past the end: then that is where he comes to.
        var (level, most) = (SimulatedLevel, Math.Max(SimulatedLevel, _maxCharacterLevel));
        var begin = Upgrades.GetAccumulatedCharacterXPForLevel(level);
        // XP within the level against what the whole level takes: with limits at 100 and 250, 160
        // XP reads 60/150 and fills 0.4 of the bar. A span below 1 shows a full bar and avoids
        // dividing by zero.
        var span = Upgrades.GetAccumulatedCharacterXPForLevel(level + 1) - begin;
        _txtCharacterXP.Text = string.Create(CultureInfo.InvariantCulture, $"{SimulatedXP - begin}/{span}");
        _characterXPSlider.SetSilently(span < 1 ? 1 : (float)(SimulatedXP - begin) / span);
        // Silently, because a Changed from here would run SetUpgradeLevel and replace the food
        // that was just chosen by hand.
        _levelSlider.SetSilently(Math.Min(level, _maxCharacterLevel));
        (_txtCurrentLevel.Text, _txtMaxLevel.Text, _txtSimulatedLevel.Text) = (Shown(_baseLevel), Shown(most), Shown(level));
        _txtUpgradeLevel.Text = $"<color=\"{(level == _baseLevel ? "white" : "green")}\">{Shown(level)}</color>/{Shown(most)}";
        _txtCharacterCurrentLevel.Text = DynamicTexts.GetText("UpgradeLevel").WithParam(_dynamicData.XPLevel + 1);
        _txtCharacterPower.Text = CharacterUtility.CalculatePower(_characterData, _dynamicData).ToString("N0", CultureInfo.InvariantCulture);
        // The price lists food beside the other cost, so the first entry that is no food is shown.
        _txtTotalCost.SetItem(Growth.CanTrain(_dynamicData, Meals, UserWallet.Instance).Price.FirstOrDefault(static item => Upgrades.GetFood(item.Id) is null));

        _btnAddLevel.Usable = level < _maxCharacterLevel;
        _btnMinusLevel.Usable = _baseLevel < level;
        // Only of use where the best affordable meal leads above the level already simulated.
        _btnMost.Usable = Growth.FindLevel(_dynamicData, Growth.ServeMost(_dynamicData, UserWallet.Instance)) > level;
        _btnApply.Usable = _modulesData.Exists(static row => row.Count > 0);
        // What was chosen can be taken back as it was chosen.
        _centerProgressPanel.Shown = _baseLevel < _maxCharacterLevel;
        _centerMaxPanel.Shown = !_centerProgressPanel.Shown;
        // Goes by the simulated level, the centre panel by the base level. With base 4, highest 6
        // and food up to 6, this side reads as filled while the slider stays there to go back.
        _characterProgressPanel.Shown = level < _maxCharacterLevel;
        _characterMaxPanel.Object.Shown = !_characterProgressPanel.Shown;
        _characterMaxPanel.Text = _baseLevel < _maxCharacterLevel ? DynamicTexts.GetText("TrainingFillsUp") : DynamicTexts.GetText("TrainingIsFull");
        _hintPanel.Shown = !_btnApply.Usable;
        _txtHint.Text = GetHint();
        _moduleLayout.Fill<TrainingModuleItem, ModuleData>(_modulesData, (item, row) => item.SetData(row, OnModuleClicked));
        _selectedLayout.Fill<SelectedModuleItem, ModuleData>(_modulesData.Where(static row => row.Count >= 1), (item, row) => item.SetData(row, OnSelectedItemClicked));
    }

    /// <summary>Why nothing can be done yet, and what helps.</summary>
    private string GetHint() =>
        _baseLevel < _maxCharacterLevel ? _modulesData.TrueForAll(static row => row.WalletCount == 0) ? DynamicTexts.GetText("TrainingModulesMissing") : DynamicTexts.GetText("TrainingChoose")
        : _baseLevel < Upgrades.GetLastLevel(_characterData) ? DynamicTexts.GetText("TrainingAtCommanderLevel") : DynamicTexts.GetText("TrainingAtTop");

    private void OnModuleClicked(ModuleData row)
    {
        if (row.CurrentCount <= 0) return;
        // Checked before the portion is added, so one that crosses the highest level is accepted
        // and only the next is refused.
        if (SimulatedLevel >= _maxCharacterLevel)
        {
            OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("TrainingModuleWarning"));
            return;
        }
        row.Count++;
        Refresh();
    }

    private void OnSelectedItemClicked(ModuleData row)
    {
        if (row.Count <= 0) return;
        row.Count--;
        Refresh();
    }

    private void AddOneLevel()
    {
        if (!_modulesData.Exists(static row => row.CurrentCount > 0))
        {
            OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("TrainingModuleNotExistWarning"));
            return;
        }
        // Large portions that he has served himself may not fit into a higher level: then they stay on the plate.
        var (before, served) = (SimulatedXP, Meals);
        SetUpgradeLevel(SimulatedLevel + 1);
        // SetUpgradeLevel swaps the whole plate, so the new choice can hold less than the old: 450
        // XP after 500 puts the old meal back and warns. Meals made a separate list, which the
        // swap doesn't touch.
        if (SimulatedXP > before) return;
        Put(served);
        OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("TrainingPortionsTooLarge"));
    }

    /// <summary>
    /// Counts from the highest level if the food goes past it: simulated 12 with a highest of 10
    /// leads to 9. Starting from 12, level 11 would be ignored and the button would do nothing.
    /// </summary>
    private void MinusOneLevel() => SetUpgradeLevel(Math.Min(SimulatedLevel, _maxCharacterLevel) - 1);

    private void OnSliderValueChanged(float level) => SetUpgradeLevel((int)level);

    /// <summary>Chooses the food for a level.</summary>
    public void SetUpgradeLevel(int level)
    {
        // A level out of range leaves the plate as it is. The base level itself is allowed, so one
        // can step all the way back.
        if (level > _maxCharacterLevel || level < _baseLevel) return;
        Put(Growth.Serve(_dynamicData, level, UserWallet.Instance));
    }

    private void Put(List<BankItem> meals)
    {
        // Replaces the plate rather than adding to it: food missing from the list drops to 0. The
        // wallet is read again in the same step, so that what is left on the table fits the new
        // counts.
        foreach (var row in _modulesData) (row.WalletCount, row.Count) = (Held(row.Module), (int)(meals.Find(meal => meal.Id == row.Module.Name)?.Value ?? 0));
        Refresh();
    }

    private async Task ApplyTraining()
    {
        // Meal, record and price are taken before the order is awaited, since FollowRecords may
        // empty the plate and replace the record meanwhile. The pop-up needs the old record to
        // compare with.
        var meals = Meals;
        if (meals.Count == 0) return;
        var (data, before) = (_characterData, _dynamicData);
        var price = Growth.CanTrain(before, meals, UserWallet.Instance).Price;
        // Without a character in the answer the page stays open and nothing further happens.
        if (await Orders.Send(RemoteCalls.UpgradeCharacterXPLevel, new UpgradeXPRequest { CharacterId = data.Id, XPModules = meals }, price) is not { Result.Character: { } after }) return;
        AnalyticsManager.SendCharacterUpgrade(data.Id, after.XPLevel + 1);
        var navigation = NavigationController.Instance;
        // Leaving comes first, as the pop-up opens only if the upgrade page is then the current
        // view; a player who has ended up elsewhere isn't interrupted.
        await navigation.NavigateBackFrom(this);
        // A bite that makes no level fills the bar there, and nobody cheers.
        if (after.XPLevel > before.XPLevel && navigation.CurrentViewName == UIViewName.UpgradePage) await navigation.NavigateToViewAsync(UIViewName.UpgradePopUp, new UpgradePopUpData(data, before, after));
    }

    /// <summary>
    /// Levels count from 0 inside and from 1 on the screen, so 0 is written as 1.
    /// </summary>
    private static string Shown(int level) => (level + 1).ToString(CultureInfo.InvariantCulture);
}
