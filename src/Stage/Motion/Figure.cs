using System.Numerics;

namespace Cowbell;

/// <summary>
/// An animal in the scene: stands with its feet on its object's place, lives on game time, and lets game code wait for what it does.
/// Mirror a team by a negative scale above it.
/// </summary>
public sealed class Figure : Component, IBreathing
{
    // Turned parts stay smooth when there are some more pixels than are shown; each of them is read in every frame.
    private const float Finer = 1.25f;
    private const int FramesOfRest = 10;

    /// <summary>Pixels in a frame: for whoever moves less than that, every second frame is enough.</summary>
    private const float Slow = 1;

    private Actor? _actor;
    private Turn _turn = new("");
    private Figures.Entry? _pixels, _coming;
    private long _now;
    private int _rest;

    /// <summary>One playing of a motion, for those who wait for it.</summary>
    private sealed class Turn(string motion)
    {
        public string Motion => motion;
        public bool Ended { get; set; }
        public bool Cut { get; set; }
        public bool Over => Ended || Cut;
    }

    /// <summary>Who it is, by name; a new name makes a new animal at the same place.</summary>
    public string Character
    {
        get => _actor?.Species.Name ?? "";
        set => Become(value);
    }

    /// <summary>The animal itself: its hands, colours, places and everything that can be changed on it.</summary>
    public Actor Actor => _actor ?? throw new InvalidOperationException($"The figure on '{Object.Name}' has no character yet.");

    bool IBreathing.Breathes => _actor is { Rests: true };

    /// <summary>Its colours, by their number in <see cref="Cowbell.Coat"/>; to be said before it is drawn.</summary>
    public int Coat { get; set; }

    /// <summary>Draws its shadow on the ground.</summary>
    public bool Shadow { get; set; } = true;

    /// <summary>An object that draws a bone of it to itself, as far as <see cref="PullWeight"/> says: a hand that aims.</summary>
    public SceneObject? PulledBy { get; set; }

    public Bone PulledBone { get; set; } = Bone.ArmNearHand;

    /// <summary>0 leaves the bone to the motion, 1 takes it to the object.</summary>
    public float PullWeight { get; set; }

    /// <summary>Plays a motion and waits for its end: true when it was played out, false when another one or a switch-off cut it.</summary>
    public async Task<bool> Play(string motion, CancellationToken token)
    {
        var mine = Start(motion);
        while (!mine.Over) await Frames.After(FrameStage.Motions, token);
        return mine.Ended;
    }

    /// <summary>Starts a motion that nobody waits for.</summary>
    public void Begin(string motion) => Start(motion);

    /// <summary>Names the place that `Strike` and its like go to, and `Enter` comes from, in the units of its object's parent.</summary>
    public void GoTo(Vector2 place, float scale)
    {
        if (Matrix3x2.Invert(Object.Local, out var back)) Actor.Away = new Spot(Vector2.Transform(place, back), scale / MathF.Abs(Object.Scale.Y));
    }

    /// <summary>Where a named place of it (`aim`, `muzzle`) is in the window; its feet where it has none.</summary>
    public Vector2 ScreenPlaceOf(string anchor) => Vector2.Transform(Actor.PlaceOf(anchor) ?? Actor.Here.Feet, Object.ToScreen);

    public Vector2 ScreenPlaceOf(Bone bone) => Vector2.Transform(Actor.PlaceOf(bone), Object.ToScreen);

    protected override void Enabled() => _now = Stage.GameTime.Now;

    protected override void Move() => CatchUp();

    protected override void Pose()
    {
        if (_actor is null) return;
        if (PulledBy.Alive()) _actor.PullBone(PulledBone, Object.FromScreen(PulledBy.ScreenPlace), PullWeight);
        else _actor.PullBone(PulledBone, default, 0);
        _actor.Pose();
    }

    protected override void Draw(Sheet sheet)
    {
        if (_actor is null) return;
        _actor.Graphics = Stage.Graphics;
        _actor.Patience = Stage.IsBetweenAt(Object.ScreenPlace.X) ? Slow : 0;
        if (Shadow) _actor.DrawShadow(sheet);
        Follow(sheet.Density * _actor.Home.Scale * _actor.Species.Anatomy.Scale * Finer);
        _actor.Draw(sheet);
    }

    // Whoever waits must not wait for a figure that stands still from now on.
    protected override void Disabled() => _turn.Cut = true;

    protected override void Destroyed() => Release();

    private Turn Start(string motion)
    {
        CatchUp();
        _turn.Cut = !_turn.Ended;
        var known = Actor.Species.Knows(motion);
        if (!known) Figures.Instance.Report($"{Object.Name}: expected one of {string.Join(", ", Actor.Species.Motions)}, found the motion \"{motion}\"");
        _turn = new Turn(motion) { Cut = !Active || !known };
        Actor.Play(motion);
        return _turn;
    }

    // Game code resumes at exact moments; the figure first comes to the same one.
    private void CatchUp()
    {
        var passed = Stage.GameTime.Now - _now;
        _now += passed;
        if (passed > 0) _actor?.Advance((float)Clock.Seconds(passed));
    }

    private void Become(string character)
    {
        Release();
        _turn.Cut = !_turn.Ended;
        _actor = new Actor(Figures.Instance.Find(character), Stage.Current.Dice);
        _actor.Ended += motion => _turn.Ended |= motion == _turn.Motion;
    }

    // While it grows or shrinks it keeps its pixels; once its size rests, it gets the right ones.
    private void Follow(float density)
    {
        var figures = Figures.Instance;
        var size = Figures.SizeFor(density);
        var last = _coming ?? _pixels;
        _rest = last?.Size == size ? 0 : _rest + 1;
        if (last is null || _rest > FramesOfRest)
        {
            if (_coming != null) figures.Return(_coming);
            _coming = figures.Take(_actor!.Species, size, Coat);
            _rest = 0;
        }
        if (_coming?.Atlas is null) return;
        if (_pixels != null) figures.Return(_pixels);
        (_pixels, _coming) = (_coming, null);
        _actor!.Atlas = _pixels.Atlas;
    }

    private void Release()
    {
        if (Figures.TryGetInstance is { } figures)
        {
            if (_pixels != null) figures.Return(_pixels);
            if (_coming != null) figures.Return(_coming);
        }
        _pixels = _coming = null;
        _actor?.Release();
    }
}
