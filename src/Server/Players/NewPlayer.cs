using Cowbell.Rules.Storage;

namespace Cowbell.Server.Players;

/// <summary>What everybody begins with: a few coins, and whoever fights his first battle. Without lessons that lies behind him already.</summary>
internal static class NewPlayer
{
    private const int LongestGuestNumber = 10_000;

    /// <summary>Who has joined when the lessons are over, in the order in which they stand. Whoever stands in front is hit first, and the dog can bear it.</summary>
    private static readonly List<CharacterPointerId> _friends = [new() { SlotId = 1, CharacterId = "Dog" }, new() { SlotId = 2, CharacterId = "Onagar" }];

    /// <summary>Fills a record that is still empty.</summary>
    public static void Welcome(Player player, int build)
    {
        var record = player.Record;
        var now = DateTimePro.UnixNow;
        record.DisplayName = "مهمان " + PersianDigits(player.Dice.Next(LongestGuestNumber));
        record.RegisterBuild = build;
        record.ABTestGroup = player.Dice.Next(2) == 0 ? ABTestGroup.A : ABTestGroup.B;
        record.Profile.RegisteredTS = now;
        var learns = player.Account.Catalogue.TutorialCollection.BeginsWithBattle;
        var friends = learns ? player.Account.Catalogue.GameplayConfigs.UserDefaultCharacters ?? [] : _friends;
        foreach (var friend in friends) record.Characters.AddCharacter(friend.CharacterId!, userInteracted: true);
        if (LevelCollection.Instance.GetCampaign(0) is { } first) record.Profile.SetCharacters(first.Id, [.. friends.Select(static friend => new CharacterPointerId { SlotId = friend.SlotId, CharacterId = friend.CharacterId })]);
        record.Energy.GrownTS = now;
        // The free orb waits full.
        var orb = player.Account.Catalogue.TimedOrbDefinition;
        record.TimedOrbSince = now - orb.IntervalSeconds * orb.MaxCharges;

        if (!learns)
        {
            record.Profile.SetViewedTutorial(TutorialType.BattleTutorial);
            foreach (var lesson in player.Account.Catalogue.TutorialCollection.All) record.Profile.SetViewedTutorial(lesson.Id);
            foreach (var welcome in TutorialType.Houses) record.Profile.SetViewedTutorial(welcome);
            foreach (var prizes in LevelCollection.Instance.TutorialLevel?.FirstTimeRewards ?? []) player.Ledger.Give(prizes?.Items ?? []);
        }
        foreach (var currency in player.Account.Catalogue.BankDef.Currencies.Values)
            if (currency.InitialCount > 0) player.Ledger.Give(new BankItem(currency.Id, currency.InitialCount));
        player.Ledger.Give(new BankItem(BankItemId.CampaignEnergy, player.Account.Catalogue.CampaignEnergyDefinition.InitialEnergy));
    }

    private static string PersianDigits(int number) =>
        string.Concat(number.ToString("0000", System.Globalization.CultureInfo.InvariantCulture).Select(digit => (char)(digit - '0' + '۰')));
}
