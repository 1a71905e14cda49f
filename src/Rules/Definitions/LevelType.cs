namespace Cowbell.Rules.Definitions;

/// <summary>The kinds of battles.</summary>
public enum LevelType { Campaign = 0, DeathLine = 1, Challenge = 2, Blitz = 3, Arena = 4, Online = 5, Event = 6 }
