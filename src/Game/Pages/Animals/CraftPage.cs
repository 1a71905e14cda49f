/*
 * Runs the crafting page around one current node of the recipe. Init wraps the wanted gear as the
 * root, and SetCraftPanel rebuilds the middle, the buttons and the price for whichever node it is
 * given; the back button, a finished craft and Refresh go through it too. Nodes are linked through
 * Child back to the root, which has none. Crafting and equipping are sent as orders, and the page
 * is redrawn or left only after the answer.
 */
using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

/// <summary>
/// How a piece of gear is made and put on. The page walks by itself down to the first part that is missing; a tap on a part shows
/// of what that one is made.
/// </summary>
public sealed partial class CraftPage : UIView<CraftPageData>
{
    internal static readonly AudioPlayer EquipSFX = new(new SoundName("equip"));
    private static readonly AudioPlayer _craftSFX = new(new SoundName("hit-metal"));

    private Button _btnCraft = null!, _btnEquip = null!, _btnBack = null!, _btnFind = null!;
    private BankItemView _txtCraftCost = null!;
    private Row _deepParts = null!;
    private Label _txtLockDesc = null!, _txtPreviewTitle = null!, _txtPreviewCount = null!;
    private SceneObject _equippedPanel = null!;
    private CraftGearItem _previewItem = null!;
    private Column _statLayout = null!, _characterLayout = null!, _craftLayout = null!;
    private CraftDepthPanel _depthPanel = null!;
    private CraftPageData _data = null!;
    private CraftGearData? _currentRoot;
    private CraftGearItem? _selectedItem;
    /// <summary>
    /// Kept for the current root, because selecting a part hides the craft button and the equipped
    /// panel, and selecting the root again has to bring them back.
    /// </summary>
    private bool _showCraftButton, _showEquipped;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static CraftPage? Instance => NavigationController.FindOpen<CraftPage>();

    public Button EquipButton => _btnEquip;

    private static GearCollection Gears => GearCollection.Instance;

    public override void Init()
    {
        _data = Data;
        SetCraftDepth();
        SetCraftPanel(new CraftGearData(_data.GearData, 1, 0, null), animate: true);
        SetLeftPanel();
    }

    protected override void Created()
    {
        _btnCraft.Runs(CraftItem, Actions);
        _btnEquip.Runs(EquipItem, Actions);
        _btnBack.Tapped += BackToChildNode;
        _btnFind.Tapped += FindItem;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Stage.Messages.Listen<NotifUpdated>(this, "", _ => Refresh());
    }

    private void SetCraftDepth() => _depthPanel.SetDotPanel(GetDepthRecursive(_data.GearData, 1, []));

    /// <summary>The longest way down; a recipe that needs itself ends where it comes round.</summary>
    private static int GetDepthRecursive(GearData? gear, int depth, HashSet<string> above)
    {
        // A gear counts as repeated only on its own path: it is removed from the set afterwards,
        // so two branches may share it. A sword made of a blade made of ore passes depths 1, 2 and
        // 3 and gives 3.
        if (gear?.Parents is not { Count: > 0 } parts || !above.Add(gear.Id)) return depth;
        var deepest = parts.Max(part => GetDepthRecursive(Gears.FindGearData(part.Id), depth + 1, above));
        above.Remove(gear.Id);
        return deepest;
    }

    /// <summary>What it takes to make one more than there are; null where a part is missing.</summary>
    private static GearRequirementPlan? PlanNext(string id) => Gears.PlanCraft(id, UserWallet.Instance[id] + 1);

    private void SetCraftPanel(CraftGearData node, bool animate)
    {
        _currentRoot = node;
        var isRoot = node.Child is null;
        var wearer = _data.DynamicData;
        var isRecipe = node.GearData.Parents is { Count: > 0 };
        _showEquipped = isRoot && wearer.IsGearEquipped(_data.Index);
        _showCraftButton = isRecipe && node.Owned < node.NeededCount && !_showEquipped;

        // A walk that is still waiting compares this number after its delay and gives up when it
        // has changed. It must rise before ShowCraftPanel3 reads it.
        _walk++;
        (_panel1.Shown, _panel13.Shown) = (!isRecipe, isRecipe);
        if (isRecipe) ShowCraftPanel3(node, animate).Go();
        else ShowCraftPanel1(node);
        // Comes after the panels are filled, since SetItemData writes the amount that this text
        // replaces.
        if (_showEquipped) ShowMainAsEquipped();
        _equippedPanel.Shown = _showEquipped;
        ShowCraftButton(_showCraftButton);
        _btnEquip.Object.Shown = isRoot && node.Owned >= 1 && !_showEquipped;
        _btnBack.Object.Shown = !isRoot;
        ToneFindButton();

        var unlockLevel = _data.Data.GetGearUpgrade(wearer.GearLevel)?.GetCharacterGearData(_data.Index)?.UnlockLevel ?? 0;
        // XPLevel counts one below the level it is compared with: for unlock level 5, XPLevel 4 is
        // enough. Without upgrade data the unlock level is 0.
        _btnEquip.Usable = wearer.XPLevel + 1 >= unlockLevel;
        _txtLockDesc.Object.Shown = isRoot && !_showEquipped && !_btnEquip.Usable;
        _txtLockDesc.Text = DynamicTexts.GetText("CraftLevelLockDesc").WithParam(unlockLevel);
        if (!_showCraftButton) return;
        var plan = PlanNext(node.GearData.Id);
        // Where only coins are missing, a tap tells how many.
        _btnCraft.Usable = plan is not null;
        _txtCraftCost.ShowCoins(plan?.CoinCost ?? 0);
        // What its parts are made of on the way isn't in sight here.
        _deepParts.Fill<BankItemView, BankItem>((plan?.Price ?? []).Where(item => GearData.EndsWithGear(item.Id) && !node.GearData.Parents!.Exists(part => part.Id == item.Id)), static (view, item) => view.SetItem(item));
    }

    /// <summary>Something has changed elsewhere: the same place of the recipe, as it is now.</summary>
    private void Refresh()
    {
        // An animal that isn't found leaves the previous data in place. The node below can be
        // reused, as its Owned is read from the wallet each time.
        if (Rules.Player.UserCharacterCollection.Instance.GetUserCharacterData(_data.Data.Id) is { } wearer) _data.DynamicData = wearer;
        if (_currentRoot is not null) SetCraftPanel(_currentRoot, animate: false);
        SetLeftPanel();
    }

    private void SetRightPanel(CraftGearData node)
    {
        _previewItem.ShowAlone(node);
        _txtPreviewTitle.Text = node.GearData.Title;
        // Owned is a long; it is capped first, so the cast to int can't wrap round to a wrong
        // count.
        _txtPreviewCount.Text = DynamicTexts.GetText("ItemCountDesc").WithParam((int)Math.Min(int.MaxValue, node.Owned));
        var stats = node.GearData.Stats ?? new CharacterPrimaryStat();
        _statLayout.Fill<CraftStatItem, StatType>(Enum.GetValues<StatType>().Where(type => stats[type] > 0), (item, type) => item.SetItemData(stats[type], type));
    }

    /// <summary>
    /// True sorts above false when descending, so the animal this page was opened for stands first;
    /// the sort is stable and the others keep their order.
    /// </summary>
    private void SetLeftPanel() => _characterLayout.Fill<CraftCharacterItem, CharacterData>(
        (Gears.FindCharactersNeedsGear(_data.GearData.Id) ?? []).OrderByDescending(character => character.Id == _data.Data.Id),
        (item, character) => item.SetItemData(character, character.Id == _data.Data.Id, chosen => OnCharacterSelected(chosen).Go()));

    private void BackToChildNode()
    {
        if (_currentRoot?.Child is { } child) SetCraftPanel(child, animate: false);
    }

    private void FindItem()
    {
        if (_selectedItem?.GearData is { } wanted) ItemFinder.Find(wanted.GetShortcutData());
    }

    private async Task CraftItem()
    {
        if (_currentRoot is not { } root) return;
        // Stops a second tap while the order is under way; SetCraftPanel works the state out again
        // afterwards, also when the order failed.
        _btnCraft.Usable = false;
        var price = PlanNext(root.GearData.Id)?.Price ?? [];
        var crafted = await Orders.Send(RemoteCalls.CraftGearItem, new CraftGearRequest(root.GearData.Id, 1), price) is { IsSuccessful: true };
        // The page may have been closed or hidden during the wait.
        if (!this.Alive() || !Object.Active) return;
        if (crafted) _craftSFX.Play();
        // Walks on only when the player is stuck: with 3 needed and 1 owned, a craft makes 2, and
        // if there is no plan for the third the walk leads to the missing part. While another
        // craft is possible, the page stays put for the next tap.
        SetCraftPanel(_currentRoot, animate: crafted && _currentRoot == root && root.Owned < root.NeededCount && PlanNext(root.GearData.Id) is null);
    }

    private async Task EquipItem()
    {
        // Without a character in the answer the page stays open and unchanged.
        if (await Orders.Send(RemoteCalls.EquipGearItem, new EquipGearRequest(_data.Data.Id, _data.Index), new BankItem(_data.GearData.Id, 1)) is not { Result.Character: { } wearer }) return;
        _data.DynamicData = wearer;
        EquipSFX.Play();
        await NavigationController.Instance.NavigateBackFrom(this);
        if (NavigationController.Instance.CurrentView is UpgradePage page) page.ShowEquippedStats(_data.GearData.Stats);
    }

    private async Task OnCharacterSelected(CraftCharacterItem chosen)
    {
        // Leaves this page and the one beneath it before opening the chosen animal's, so that
        // going back from there doesn't return here.
        if (!await NavigationController.Instance.NavigateBack(2)) return;
        NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(chosen.Data, chosen.DynamicData));
    }
}
