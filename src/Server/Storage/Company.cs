namespace Cowbell.Server.Storage;

/// <summary>All players whom one call works on. Who is found twice is the same one.</summary>
internal sealed class Company(PlayerStore store) : IOtherPlayers
{
    private readonly List<Player> _players = [];

    public Rankings Rankings => store.Rankings;
    public LetterBox Letters => store.Letters;
    public Tournaments Tournaments => store.Tournaments;
    public Ladder Ladder => store.Ladder;

    public UserCharacterCollection? FindAnimals(string? id) => id is null ? null : store.FindAnimals(id);
    public List<CharacterDynamicData> FindDefense(string? id) => id is null ? [] : store.FindDefense(id);

    /// <summary>Whoever calls. One whose record is torn hears that something has failed; for the others he isn't there.</summary>
    public Player? Enter(string id, Draft? draft = null)
    {
        if (store.Find(id, draft) is not { } player) return null;
        _players.Add(player);
        return player;
    }

    public Player? Find(string? id)
    {
        if (id is null) return null;
        if (_players.Find(known => known.Id == id) is { } known) return known;
        if (store.FindReadable(id) is not { } player) return null;
        _players.Add(player);
        return player;
    }

    public bool Send(string? id, Letter letter)
    {
        if (letter.GivesAtOnce)
        {
            if (Find(id) is not { } receiver) return false;
            using (receiver.Account.Enter()) receiver.Ledger.Give(letter.Resources);
        }
        if (letter.IsNotice) store.Announce(id, letter.Announce());
        else store.Letters.Send(id, letter);
        return true;
    }

    public void Delete(Player player)
    {
        _players.Remove(player);
        store.Delete(player.Id);
    }

    /// <summary>Keeps what the call has changed, of everybody.</summary>
    public void Save(string cause) => _players.ForEach(player => store.Save(player, cause));
}
