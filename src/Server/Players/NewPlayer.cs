using Cowbell.Rules.Storage;

namespace Cowbell.Server.Players;

/// <summary>What everybody begins with: the first two friends, a few coins, and the first battle behind him.</summary>
internal static class NewPlayer
{
    private const int LongestGuestNumber = 10_000;

    /// <summary>In the order in which they stand. Whoever stands in front is hit first, and the dog can bear it.</summary>
    private static readonly string[] _friends = ["Dog", "Onagar"];

    /// <summary>Fills a record that is still empty.</summary>
    public static void Welcome(Player player, int build)
    {
        var record = player.Record;
        var now = DateTimePro.UnixNow;
        record.DisplayName = "مهمان " + PersianDigits(player.Dice.Next(LongestGuestNumber));
        record.RegisterBuild = build;
        record.ABTestGroup = player.Dice.Next(2) == 0 ? ABTestGroup.A : ABTestGroup.B;
        record.Profile.RegisteredTS = now;
        record.Profile.SetViewedTutorial(TutorialType.BattleTutorial);
        foreach (var friend in _friends) record.Characters.AddCharacter(friend, userInteracted: true);
        // They have fought side by side already.
        if (LevelCollection.Instance.GetCampaign(0) is { } first)
            record.Profile.SetCharacters(first.Id, [.. _friends.Select((friend, place) => new CharacterPointerId { CharacterId = friend, SlotId = place + 1 })]);
        record.Energy.GrownTS = now;
        // The free orb waits full.
        var orb = player.Account.Catalogue.TimedOrbDefinition;
        record.TimedOrbSince = now - orb.IntervalSeconds * orb.MaxCharges;

        // So is its prize.
        foreach (var prizes in LevelCollection.Instance.TutorialLevel?.FirstTimeRewards ?? []) player.Ledger.Give(prizes?.Items ?? []);
        foreach (var currency in player.Account.Catalogue.BankDef.Currencies.Values)
            if (currency.InitialCount > 0) player.Ledger.Give(new BankItem(currency.Id, currency.InitialCount));
    }

    private static string PersianDigits(int number) =>
        string.Concat(number.ToString("0000", System.Globalization.CultureInfo.InvariantCulture).Select(digit => (char)(digit - '0' + '۰')));
}
