namespace Cowbell.Game.BattleView.Characters;

/// <summary>What a fighter does with its body. `Launch1` to `Launch3` are its cards in their order.</summary>
public enum AnimationType
{
    None = 0, Start = 1, Idle = 2, Damage = 3, Destroy = 4, Launch1 = 5, Launch2 = 6, Launch3 = 7, Enter = 8,
    Ready = 9, Idle1 = 10, Idle2 = 11, Idle3 = 12, CounterAttack = 13, Talk = 14, Dodge = 15, Block = 16,
}
