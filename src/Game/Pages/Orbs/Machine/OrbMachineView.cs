using System.Numerics;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>
/// The orb machine in its workshop. Its page lets it close on the orb, asks the server meanwhile, fills the pads and lets it open again;
/// whatever else is to be seen and heard of that comes by itself.
/// </summary>
public sealed class OrbMachineView : Component
{
    // It begins to close slowly; then its shells clash, and everything stands still for some real time.
    private const float CloseSpeed = 0.6f, CloseSlowUntil = 0.4f, ImpactTime = 0.467f, HitStopDuration = 0.08f;

    // In the closing machine's own time.
    private static readonly float[] _pipeEndTimes = [3.133f, 3.767f, 4.067f];
    private static readonly string[] _fills = ["Fill1", "Fill2", "Fill3"];

    private readonly List<SceneObject> _drawnPads = [], _liquids = [];
    private readonly List<int> _places = [];
    private readonly List<OrbMachineTubeItem> _orderedTubes = [];
    private readonly List<OrbMachinePadItem> _orderedPads = [];
    private SceneObject _day = null!, _night = null!;
    private Shade _shade = null!;
    private Camera _camera = null!;
    private Clockwork _body = null!;
    private OrbMachineEffects _effects = null!;
    private OrbMachineIdleEffects _idleEffects = null!;
    private OrbMachineShow _show = null!;
    private OrbMachineGifts _gifts = null!;
    private OrbMachineTubeItem[] _tubes = null!;
    private OrbMachinePadItem[] _pads = null!;
    private OrbMachineOrbItem? _orb;
    private double _activeEndTime, _hitStopEndTime = -1;
    private bool _isActive, _isImpactPending;

    /// <summary>Real seconds for which all stands still when the shells clash.</summary>
    internal static double HitStop => HitStopDuration;

    /// <summary>What it does to its page: the controls go away and come back.</summary>
    public OrbMachineEffects Effects => _effects;

    /// <summary>What it does while it waits for the player.</summary>
    public OrbMachineIdleEffects IdleEffects => _idleEffects;

    /// <summary>One for each prize that an orb gives together: what may come, and what came. Those that the orb doesn't need come last.</summary>
    public IReadOnlyList<OrbMachineTubeItem> Tubes => _orderedTubes;

    /// <inheritdoc cref="Tubes"/>
    public IReadOnlyList<OrbMachinePadItem> Pads => _orderedPads;

    public OrbMachineOrbItem Orb => _orb!;

    /// <summary>The room by day and in the dark, and what colours it.</summary>
    internal (SceneObject Day, SceneObject Night, Shade Shade) Room => (_day, _night, _shade);

    internal Camera Camera => _camera;

    internal Clockwork Body => _body;

    internal OrbMachineShow Show => _show;

    internal OrbMachineLight Light => _show.Light;

    /// <summary>Whether it stands still, because a list lies over nearly all of it.</summary>
    public bool Rests { get; set; }

    /// <summary>A tube has filled and wants the next thing.</summary>
    public event Action<int>? TubeFilled;

    public event Action? Closing;

    /// <summary>The shells clash.</summary>
    public event Action? Impact;

    public event Action? Opening;

    public event Action? Idle;

    public void PlayIdle()
    {
        _activeEndTime = 0;
        ClearActive();
        _body.Play("Idle");
        Orb.ShowAura();
        Idle?.Invoke();
    }

    /// <summary>Begins to close.</summary>
    public void PlayActive()
    {
        ClearActive();
        _body.Play("Close");
        _isActive = _isImpactPending = true;
        _activeEndTime = Clock.Game.Time + GetActiveTimeUntil(0, _body.LengthOf("Close"));
        Orb.HideAura();
        Closing?.Invoke();
    }

    /// <summary>Waits until it has closed for as long as it must, then opens; over when it stands open.</summary>
    public async Task PlayOpenAsync(CancellationToken token)
    {
        await Clock.Game.Until(Clock.Ticks(_activeEndTime), token);
        ClearActive();
        _body.Play("Open");
        Orb.ShowAura();
        Opening?.Invoke();
        await Clock.Game.Delay(_body.LengthOf("Open"), token);
    }

    /// <summary>Seconds until the pipe to a pad ends; 0 unless it closes.</summary>
    public float GetPipeDelay(int index) => _isActive && _body.Playing == "Close" && index < _pipeEndTimes.Length ? (float)GetActiveTimeUntil(_body.Time, _pipeEndTimes[_places[index]]) : 0;

    /// <summary>When the player collects: the gifts leap off their pads into the middle. Over when they are there.</summary>
    public Task GatherAsync(CancellationToken token) => _gifts.Gather(token);

    /// <summary>Where a prize lands, from the left: a single one in the middle, two on either side.</summary>
    public static int PlaceOf(int prize, int count) => count switch { 1 => 1, 2 => prize * 2, _ => prize };

    /// <summary>Puts an orb between the shells; its light has its colour, and its tubes show what may come out.</summary>
    public void SetOrb(OrbData? orb)
    {
        Orb.SetOrb(orb?.Id);
        Light.Plain = orb?.Id switch { "orb-leaf" => OrbMachineLight.Green, "orb-flame" => OrbMachineLight.Red, "orb-wave" => OrbMachineLight.Blue, _ => OrbMachineLight.Violet };
        var prizes = orb?.Pillars ?? [];
        Arrange(prizes.Count);
        for (var i = 0; i < Tubes.Count; i++) Tubes[i].SetItemData(prizes.ElementAtOrDefault(i));
    }

    protected override void Created()
    {
        _camera.Stand(new CameraPlace(0, 0, 1));
        // The drawn orb makes room for one that lives.
        _body["orb"].Get<Prop>()!.On = false;
        _orb = new SceneObject("orb", _body["orb"]).Add<OrbMachineOrbItem>();
        for (var i = 0; i < _pads.Length; i++)
        {
            _pads[i].Number = i + 1;
            _drawnPads.Add(_body[$"pad.{i + 1}"]);
            _liquids.Add(_body[$"liquid.{i + 1}"]);
        }
        _body.Marked += marker =>
        {
            if (Array.IndexOf(_fills, marker) is >= 0 and var place) TubeFilled?.Invoke(_places.IndexOf(place));
        };
        Arrange(_pads.Length);
    }

    protected override void Enabled() => PlayIdle();

    protected override void Disabled() => ClearActive();

    protected override void Move()
    {
        if (Rests) return;
        var step = Stage.GameTime.Step;
        if (_hitStopEndTime >= 0)
        {
            step = Math.Min(step, Clock.Frame.Time - _hitStopEndTime);
            if (step < 0) return;
            _hitStopEndTime = -1;
        }
        if (_isImpactPending) step = MoveToImpact(step);
        if (step > 0) _body.Advance(step);
    }

    protected override void LateUpdate()
    {
        for (var i = 0; i < _pads.Length; i++)
        {
            _pads[i].Follow(_drawnPads[i]);
            _tubes[i].Float(_liquids[i].Scale.Y);
        }
    }

    private void Arrange(int count)
    {
        var used = Enumerable.Range(0, Math.Min(count, _pads.Length)).Select(prize => PlaceOf(prize, count)).ToArray();
        _places.Clear();
        _orderedTubes.Clear();
        _orderedPads.Clear();
        _places.AddRange(used.Concat(Enumerable.Range(0, _pads.Length).Except(used)));
        _orderedTubes.AddRange(_places.Select(place => _tubes[place]));
        _orderedPads.AddRange(_places.Select(place => _pads[place]));
    }

    /// <summary>Moves it on as far as the clash, to the very moment, and gives back what is left of the time.</summary>
    private double MoveToImpact(double step)
    {
        var slow = Math.Min(step, Math.Max(0, CloseSlowUntil - _body.Time) / CloseSpeed);
        _body.Advance(slow * CloseSpeed);
        step -= slow;
        var rest = ImpactTime - _body.Time;
        if (step < rest) return step;
        _body.Advance(rest);
        _isImpactPending = false;
        _hitStopEndTime = Clock.Frame.Time - (step - rest) + HitStopDuration;
        Impact?.Invoke();
        return 0;
    }

    private double GetActiveTimeUntil(float from, float target)
    {
        if (from >= target) return 0;
        var freeze = _isImpactPending && target > ImpactTime ? HitStopDuration : Math.Max(0, _hitStopEndTime - Clock.Frame.Time);
        var slow = Math.Clamp(CloseSlowUntil, from, target);
        return freeze + (target - slow) + (slow - from) / CloseSpeed;
    }

    private void ClearActive()
    {
        _isActive = _isImpactPending = false;
        _hitStopEndTime = -1;
    }
}
