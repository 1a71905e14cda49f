/*
 * Builds the profile that a player sees of himself or of somebody else, and also marks tutorials
 * and orb notes as viewed, pays level-up prizes and passes on account deletions. Get decides whose
 * profile is meant: Own describes a real player from his record, ladder and tournaments, and
 * Computer describes residents and bots from their team alone. ProfileLevel takes no player as an
 * argument, so Own depends on which account is entered, and Get enters the other player's account
 * before calling it. Levels count from 0 inside and from 1 in the snapshots.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>What players see of each other and of themselves, and the small marks of what somebody has seen.</summary>
internal static class Profiles
{
    /// <summary>Tutorials have small numbers, some of them below 0.</summary>
    private const int FarthestTutorial = 1000;

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetProfile, Get);
        calls.Change(RemoteCalls.SetTutorialViewed, SetTutorialViewed);
        calls.Change(RemoteCalls.SetOrbInfoViewed, SetOrbInfoViewed);
        // A missing id is passed on as an empty one.
        calls.Change(RemoteCalls.SetCharacterInteracted, (player, request) => player.Record.Characters.SetUserInteractsWithCharacter(request.CharacterId ?? ""));
        calls.Change(RemoteCalls.DeleteAccount, Delete);
        calls.Change(RemoteCalls.ClaimLevelUpPrize, (player, _) => ClaimLevelUps(player));
    }

    public static ProfileSnapshot Get(Player player, ProfileRequest request, IOtherPlayers others)
    {
        // No id at all means the player himself.
        if (string.IsNullOrEmpty(request.UserId) || request.UserId == player.Id) return Own(player, others);
        // Residents and bots are looked up before real players, because others.Find refuses an id
        // it doesn't know. A resident has a rank on the ladder; a bot is shown with 0.
        if (Residents.Holder(request.UserId) is { } resident) return Computer(Residents.Show(resident).User, Residents.Team(resident), others.Ladder.Rank(request.UserId));
        if (BotCollection.Instance.Bots.Find(bot => bot.ID == request.UserId) is { } bot) return Computer(new User { Id = bot.ID, DisplayName = bot.Name, Avatar = bot.Profile.Avatar }, bot.Characters, 0);
        var other = others.Find(request.UserId) ?? throw Refusal.Field("UserId", "a player", request.UserId);
        // The snapshot is built completely before the account is left again. The rename count and
        // price concern only the owner, so they are blanked for anybody else.
        using (other.Account.Enter()) return Own(other, others) with { RenameCount = null, NextRenamePrice = null };
    }

    public static void SetTutorialViewed(Player player, ViewTutorialDTO request)
    {
        // Accepts -1000 to 1000. The cast comes before Abs because the smallest int has no
        // positive counterpart, and Abs would throw on it.
        if (Math.Abs((long)request.TutorialId) > FarthestTutorial) throw Refusal.Field("TutorialId", $"at most {FarthestTutorial}", request.TutorialId);
        player.Profile.SetViewedTutorial(request.TutorialId);
    }

    public static void SetOrbInfoViewed(Player player, ViewOrbInfoDTO request)
    {
        // Only ids that the definition knows get into the profile, so a request can't fill it with
        // made-up ones.
        if (OrbDefinition.Instance.GetOrbData(request.OrbId) is not { } orb) throw Refusal.Field("OrbId", "an orb", request.OrbId);
        player.Profile.SetViewedOrbInfo(orb.Id);
    }

    /// <summary>Nothing stays but this answer, for a game that didn't hear it. Whoever comes from the same installation is new here.</summary>
    public static NoReply Delete(Player player, RequestDTO request, IOtherPlayers others)
    {
        others.Delete(player);
        return null!;
    }

    /// <summary>Pays every level that the player has reached since he last claimed.</summary>
    public static LevelUpRewardResponse ClaimLevelUps(Player player)
    {
        var prizes = new List<BankItem>();
        // This is the last level already paid, counted from 0 like ProfileLevel.Index. The loop
        // raises it before each lookup: with 3 claimed and 5 reached, it collects the prizes of 4
        // and 5 and ends at 5. A level without prizes adds nothing but is passed all the same.
        var level = player.Account.Wallet.GetViewedProfileLevel();
        while (level < ProfileLevel.Index) prizes.AddRange(UpgradeDefinition.Instance.GetLevelUpPrizes(++level)?.Items ?? []);
        // Storing the level reached is what keeps a second claim from paying again: its loop then
        // has nothing to run through.
        player.Ledger.Set(BankItemId.ViewedProfileLevel, level);
        // The converted list replaces the first one, so the answer names exactly what is credited.
        prizes = Growth.MakeUseful(prizes);
        player.Ledger.Give(prizes);
        return new LevelUpRewardResponse { Rewards = prizes, MissionSnapshot = DailyMissions.Snapshot(player) };
    }

    /// <summary>A player as he sees himself.</summary>
    public static ProfileSnapshot Own(Player player, IOtherPlayers others)
    {
        var record = player.Record;
        // Without a tournament this is null, and the snapshot shows no event and place 0.
        var blitz = others.Tournaments.Latest(player.Id);
        var strongest = Face.Strongest(player);
        var face = Face.Of(player);
        // TotalCharactersCollected counts the whole list of strongest animals, while
        // StrongestCharacters takes only as many from its front as a team has places. The best
        // arena rank comes from the record, the current one from the ladder.
        return new ProfileSnapshot
        {
            Id = face.User.Id,
            Username = face.User.Username,
            DisplayName = face.User.DisplayName,
            Avatar = face.User.Avatar,
            Level = ProfileLevel.Index + 1,
            RenameCount = record.RenameCount,
            NextRenamePrice = Appearance.NextRenamePrice(player),
            Profile = new UserProfileData
            {
                Avatar = record.Avatar,
                ProfileLevel = ProfileLevel.Index + 1,
                TotalCollectionPower = face.CollectionPower,
                StrongestTeamPower = face.TeamPower,
                TotalCharactersCollected = strongest.Count,
                BestArenaRank = record.Arena.BestRank,
                CurrentArenaRank = others.Ladder.Rank(player.Id),
                LatestBlitzEventId = blitz?.Tournament,
                LatestBlitzRank = blitz?.Place ?? 0,
                BlitzWins = record.Deeds.GetValueOrDefault($"{AchievementMetric.WinBlitzBattles}"),
                TrackingStartTS = record.Profile.RegisteredTS,
                JoinedTS = record.Profile.RegisteredTS,
                StrongestCharacters = [.. strongest.Take(StageTeamUtility.SelectableSlots).Select(animal => animal.Id)],
            },
        };
    }

    /// <summary>One of those whom the computer plays: all that is known of him is his team.</summary>
    private static ProfileSnapshot Computer(User user, List<CharacterDynamicData> team, int arenaRank)
    {
        // The level shown is that of the highest animal: XPLevels of 4, 9 and 7 give 10. The team
        // must have at least one member, since Max has no answer for an empty list.
        var (power, level) = (Face.PowerOf(team), team.Max(static animal => animal.XPLevel) + 1);
        // One power serves for both collection and team, and one rank for both best and current,
        // because nothing else is known here. Fields that aren't set, such as wins and dates, keep
        // their defaults.
        return new ProfileSnapshot
        {
            Id = user.Id,
            DisplayName = user.DisplayName,
            Avatar = user.Avatar,
            Level = level,
            Profile = new UserProfileData
            {
                Avatar = user.Avatar!,
                ProfileLevel = level,
                TotalCollectionPower = power,
                StrongestTeamPower = power,
                TotalCharactersCollected = team.Count,
                BestArenaRank = arenaRank,
                CurrentArenaRank = arenaRank,
                StrongestCharacters = [.. team.Select(static animal => animal.Id!)],
            },
        };
    }
}
