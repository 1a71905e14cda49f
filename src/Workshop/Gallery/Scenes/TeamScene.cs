/*
 * Opens the page for choosing a team, for a campaign level or against rivals. Build first gives
 * the player animals, potions and XP in the shared collections and the wallet, then changes the
 * level if a guest is wanted, and opens the page last, with the data for the chosen match. The
 * rivals variants leave early with a choice of their own; the others share the campaign page, and
 * the potions variants add a pop-up over it.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Team;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Gallery;

/// <summary>Choosing a team: with the first two friends, with many, with conditions and a guest, with nobody, with a potion, and against those of an event who have won once.</summary>
internal sealed class TeamScene : GalleryScene
{
    public override string Name => "team";

    public override IReadOnlyList<string> Variants => ["new", "many", "guest", "empty", "potions", "potions-none", "rivals", "rivals-tags"];

    public override double PictureAfter => 1.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        var own = UserCharacterCollection.Instance;
        var all = CharacterCollection.Instance.GetUserCharacters();
        string[] names = variant switch { "empty" => [], "new" => ["Onagar", "Dog"], _ => [.. all.Take(9).Select(character => character.Id)] };
        for (var i = 0; i < names.Length; i++)
        {
            own.AddCharacter(names[i], userInteracted: true);
            // The animal must have been added before its record can be fetched. Stars run from 1
            // to 4 and gear from 0 to 4, so the cards differ: place 5 gets 2 stars, gear 0 and
            // 2000 XP.
            var record = own.GetUserCharacterData(names[i])!;
            (record.RankLevel, record.GearLevel, record.XP) = (1 + i % 4, i % 5, variant == "new" ? 0 : 400 * i);
        }
        var campaign = LevelCollection.Instance.GetCampaign(0)!;
        if (variant == "guest")
        {
            // Level 3 here must be the LevelId given to the page below, or the guest and the
            // conditions would belong to another level.
            var level = campaign.GetLevel(3)!;
            level.GuestCharacters = [new CharacterPointerData { SlotId = 4, Character = new CharacterDynamicData("Goat", true) }];
            level.CharacterTags = [new OriginTag { Tag = "Farm" }];
            level.CharacterMinStarCount = 2;
        }
        if (variant is "many" or "potions" or "potions-none") UserWallet.Instance[BankItemId.XP] = 1_000_000;
        // Zip stops at the shorter list, so at most four potions get a count. "potions-none" gets
        // the XP above but no counts from here.
        if (variant is "many" or "potions") foreach (var (elixir, count) in ElixirCollection.Instance.GetAllElixirs().Zip([3, 1, 12, 2])) UserWallet.Instance[elixir.BankItemId] = count;
        if (variant == "many") ChosenElixir.Current = ElixirCollection.Instance.GetElixirData("Healer");
        if (variant.StartsWith("rivals", StringComparison.Ordinal))
        {
            var choice = variant == "rivals" ? EventMatch.Choose(EventLevelCollection.Instance.Seasons[0], 5) : ChallengeMatch.Choose(ChallengeCollection.Instance.Challenges![0], 8);
            // The lost try is kept under the same type, match and level as the choice, before the
            // page opens. The match id comes from the season, or from the challenge if there is no
            // season.
            new LostTry(62, 900).Keep(new FinishGamePopUpData { LevelType = choice.LevelType, MatchId = choice.EventSeason?.Id ?? choice.Challenge?.Id, LevelId = choice.LevelId });
            NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, choice);
            return;
        }
        // Goat is left out of the player's own picks because he is the guest. Picks fill the slots
        // from 1, so two of them leave the guest's slot 4 free.
        NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, new SelectTeamPageData
        {
            LevelType = LevelType.Campaign, Campaign = campaign, LevelId = variant == "guest" ? 3 : 0,
            SelectedCharacters = [.. names.Where(name => name != "Goat").Take(variant == "many" ? 5 : 2).Select((name, i) => new CharacterPointerId { SlotId = i + 1, CharacterId = name })],
        });
        if (variant.StartsWith("potions", StringComparison.Ordinal)) NavigationController.Instance.NavigateToView(UIViewName.ElixirPopUp, ElixirCollection.Instance.GetElixirData("Healer"));
    }
}
