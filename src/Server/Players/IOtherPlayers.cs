namespace Cowbell.Server.Players;

/// <summary>Looks up players beside the one who calls. They can't be changed.</summary>
public interface IOtherPlayers
{
    Player? Find(string id);
}
