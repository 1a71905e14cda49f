using System.Numerics;

namespace Cowbell;

/// <summary>Everything that all figures of one character share: body, stance and its motions.</summary>
public sealed class Species
{
    private readonly Dictionary<string, Motion> _motions;
    private readonly float[] _stance;

    /// <param name="doubt">Told of motions that can be played but were hardly meant so.</param>
    public Species(Anatomy anatomy, MotionLibrary library, Action<MotionProblem>? doubt = null)
    {
        Anatomy = anatomy;
        _motions = library.MotionsFor(anatomy.Name, doubt);
        var manner = library.MannerOf(anatomy.Name);
        _stance = manner.Stance.ToArray();
        Speed = manner.Speed;
        Parts = [.. anatomy.Parts];
        Slots = [.. anatomy.Parts.Select(part => part.Slot).Distinct()];
        SlotOf = [.. anatomy.Parts.Select(part => Slots.IndexOf(part.Slot))];
    }

    public string Name => Anatomy.Name;
    public Anatomy Anatomy { get; }

    /// <summary>How fast this character does everything.</summary>
    public float Speed { get; }

    public ReadOnlySpan<float> Stance => _stance;

    /// <summary>The named parts that a game may hide or replace: `weapon`, `head`, `smoke`.</summary>
    public IReadOnlyList<string> SlotNames => Slots;

    public IEnumerable<string> Motions => _motions.Keys;

    internal List<string> Slots { get; }

    /// <summary>In drawing order.</summary>
    internal BodyPart[] Parts { get; }

    /// <summary>By part of the body: its slot.</summary>
    internal int[] SlotOf { get; }

    public bool Knows(string motion) => _motions.ContainsKey(motion);

    /// <summary>The motion of that name; one that is missing or broken is the resting one.</summary>
    public Motion this[string name] => _motions.TryGetValue(name, out var motion) ? motion : _motions[MotionLibrary.Rest];

    /// <summary>Whether a slot has a drawing of that name.</summary>
    internal bool Offers(int slot, string? drawing) => drawing != null && Array.Exists(Parts, part => part.Slot == Slots[slot] && part.Choice == drawing);

    internal Vector2 Joint(Bone bone) => Anatomy.Joints[(int)bone];
}
