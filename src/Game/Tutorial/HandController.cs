using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Tutorial;

/// <summary>Points at things for the player, wherever they stand and move: with an arrow at their edge, or with a hand that taps on them.</summary>
public sealed class HandController : SceneSingleton<HandController>
{
    private const double ReadingTime = 2.2;

    private Canvas _parent = null!;

    public bool IsPointing => _parent.Object.Children.Count > 0;

    /// <param name="hasWords">Whether words stand at the target's side.</param>
    public ObjectHandle ShowHand(Element target, bool hasWords = false) => Show<TutorialHand>(target, hand => hand.HasWords = hasWords);

    public ObjectHandle ShowArrow(Element target) => Show<TutorialArrow>(target);

    /// <summary>A hand that pulls something somewhere, again and again.</summary>
    public ObjectHandle ShowDrag(Element target, SceneObject end) => Show<TutorialDrag>(target, drag => drag.End = end);

    /// <summary>The player has tapped something that doesn't answer now: whatever points hops towards what does, and he reads what that is.</summary>
    public void Insist()
    {
        var pointers = Object.All<TutorialPointer>().ToList();
        if (pointers.Count == 0) return;
        foreach (var pointer in pointers) pointer.Hop();
        Sounds.Instance.Play("error");
        OverlayScreen.Instance.ShowMessage(pointers[0].TargetName is { } name ? DynamicTexts.GetText("LessonFirstNamedToast").WithParams(name) : DynamicTexts.GetText("LessonFirstToast"), ReadingTime);
    }

    protected override void Created()
    {
        _parent = new SceneObject("pointers", Object).Add<Canvas>();
        _parent.PutOn(UILayer.Tutorial, 1);
    }

    private ObjectHandle Show<T>(Element target, Action<T>? setUp = null) where T : TutorialPointer
    {
        _parent.LayOut();
        return new ObjectHandle(Stage.Views.Make<T>(_parent.Object, pointer =>
        {
            setUp?.Invoke(pointer);
            pointer.SetTarget(target);
        }).Object);
    }
}

/// <summary>A pointer that is shown until this is disposed; more than once does no harm.</summary>
public readonly struct ObjectHandle(SceneObject pointer) : IDisposable
{
    public void Dispose()
    {
        if (pointer.Alive()) pointer.Destroy();
    }
}

/// <summary>Stays on its target, whatever canvas or camera shows that.</summary>
public abstract class TutorialPointer : Component
{
    private const double HopTime = 0.6;
    private const float HopWay = 70;

    private Tween? _hop;
    private float _height;
    private (Vector2 Place, float Speech, int Choice)? _chosen;

    /// <summary>Where it comes from when it hops, as a way of length 1.</summary>
    protected virtual Vector2 Back => Vector2.Normalize(new(22, 26));

    /// <summary>What it points at.</summary>
    public Element? Target { get; private set; }

    /// <summary>What is written on that, rather its name than how much or how likely; null for a mere picture or number.</summary>
    public string? TargetName => Target?.Object.All<Label>().Where(static label => label.Active && label.Text.Any(char.IsLetter)).OrderBy(static label => label.Text.Any(char.IsDigit)).FirstOrDefault()?.Text;

    /// <summary>The middle of that, in pixels.</summary>
    public Vector2 TargetPlace => Target?.Object.ScreenPlace ?? default;

    public void SetTarget(Element target)
    {
        Target = target;
        LateUpdate();
    }

    /// <summary>Twice, and the second time lower.</summary>
    public void Hop()
    {
        _hop?.Stop();
        _hop = this.Tween(static (pointer, u) => pointer._height = HopWay * (1 - u) * MathF.Abs(MathF.Sin(2 * MathF.PI * u)), 0, 1, HopTime, Ease.Line);
    }

    protected override void LateUpdate()
    {
        if (!Target.Alive() || Object.Parent is not { } canvas) return;
        var place = canvas.FromScreen(Vector2.Transform(PointOn(Target), Target.Object.ToScreen)) + Back * _height;
        (Element.Of(Object)!.X, Element.Of(Object)!.Y) = (place.X, place.Y);
    }

    /// <summary>Where it hides the fewest words; it stays there for as long as the target does, and nobody begins to speak.</summary>
    protected int FindFreest(Element target, params SKRect[] places)
    {
        var (place, speech) = (target.Object.ScreenPlace, PageWords.Speech.Sum(static bubble => bubble.Size.X));
        if (_chosen is not { } last || last.Speech != speech || Vector2.Distance(last.Place, place) > 1) _chosen = (place, speech, PageWords.FindFreest(target, Object.Parent!, places));
        return _chosen.Value.Choice;
    }

    /// <summary>Where it points to, from the target's middle.</summary>
    protected abstract Vector2 PointOn(Element target);

    /// <summary>A way on this page as the target counts it: what keeps its sides, such as a battle, isn't mirrored along with the page.</summary>
    protected Vector2 TurnFor(Element target, Vector2 way) => target.Object.ToScreen.GetDeterminant() * Object.Parent!.ToScreen.GetDeterminant() < 0 ? way * new Vector2(-1, 1) : way;
}

/// <summary>
/// Taps on the lower part of its target, so that one can still read what stands there. Where the page ends below, it comes from the side:
/// from the one where no words stand, unless the page ends there too; then it reaches over the words.
/// </summary>
public sealed class TutorialHand : TutorialPointer
{
    private const double TapTime = 0.45;
    private const float Height = 256, Length = 300, Turn = 75, SteepTurn = 110, Upright = 38, Low = 32, Words = 0.05f, Palm = 90, Finger = 55, Fist = 125;

    /// <summary>From the finger's tip to the palm.</summary>
    private static readonly Vector2 _arm = new(96, 125);

    private Image _hand = null!, _ripple = null!;

    public bool HasWords { get; set; }

    protected override Vector2 Back => Vector2.Normalize(Vector2.TransformNormal(base.Back, Object.Local));

    protected override Vector2 PointOn(Element target)
    {
        var (place, page, half) = (Object.Parent!.FromScreen(target.Object.ScreenPlace), Element.Of(Object.Parent)!.Size, target.Size / 2);
        if (place.Y + half.Y / 2 + Height <= page.Y / 2)
        {
            // From the right, or where that hides less, from the left.
            var below = new Vector2(0, half.Y / 2);
            var way = HasWords || FindFreest(target, AreaOf(place + below, _arm), AreaOf(place + below, _arm * new Vector2(-1, 1))) == 0 ? 1 : -1;
            (Object.Scale, Object.Angle) = (new(way, 1), 0);
            return below;
        }
        var side = place.X > page.X * Words ? 1 : -1;
        var isNarrow = place.X * side + half.X + Length > page.X / 2;
        if (isNarrow) side = -side;
        // At the page's very end the arm reaches in from outside: so it lies below what is written beside.
        var isLast = !HasWords && place.Y + Fist > page.Y / 2;
        var corner = new Vector2(half.X * 0.95f, -half.Y * 0.7f);
        var beside = isNarrow && HasWords ? new Reach(corner * new Vector2(side, 1), side, SteepTurn) : new Reach(new(side * half.X * 0.8f, 0), side, isLast ? Low : Turn);
        if (HasWords) return TurnFor(target, Take(beside));
        // In a row of buttons it comes from above them, or from below, and no further than the word that stands there; but a finger without its hand is none.
        var lower = new Reach(new(0, half.Y * 0.68f), 1, -Upright);
        var area = AreaOf(place, beside);
        List<(Reach Pose, SKRect Area)> poses = [(beside, isLast ? area with { Bottom = page.Y / 2 } : area)];
        if (place.Y + lower.Tip.Y + Fist <= page.Y / 2) poses.Add((lower, new SKRect(place.X - Finger, place.Y + half.Y, place.X + Finger, page.Y / 2)));
        foreach (var from in (int[])[side, -side])
        {
            var above = new Reach(new(from * half.X * 0.5f, corner.Y), from, SteepTurn);
            poses.Add((above, AreaOf(place, above)));
        }
        return TurnFor(target, Take(poses[FindFreest(target, [.. poses.Select(static one => one.Area)])].Pose));
    }

    private Vector2 Take(Reach pose)
    {
        (Object.Scale, Object.Angle) = (new(pose.Side, 1), -pose.Side * pose.Turn);
        return pose.Tip;
    }

    private static SKRect AreaOf(Vector2 place, Reach pose) =>
        AreaOf(place + pose.Tip, Vector2.TransformNormal(_arm * new Vector2(pose.Side, 1), Matrix3x2.CreateRotation(-pose.Side * pose.Turn * MathF.PI / 180)));

    /// <param name="Tip">From the target's middle.</param>
    /// <param name="Side">1 for an arm from the right, -1 from the left.</param>
    /// <param name="Turn">How far it is raised, in degrees.</param>
    private readonly record struct Reach(Vector2 Tip, int Side, float Turn);

    private static SKRect AreaOf(Vector2 tip, Vector2 way) => SKRect.Create(tip.X + way.X - Palm, tip.Y + way.Y - Palm, 2 * Palm, 2 * Palm);

    protected override void Enabled()
    {
        base.Enabled();
        this.Tween(static (hand, near) =>
        {
            hand._hand.Object.Position = new Vector2(22, 26) * (1 - near);
            hand._ripple.Object.Opacity = near;
            hand._ripple.Object.Scale = new Vector2(0.5f + 0.5f * near);
        }, 0, 1, TapTime, Ease.SineInOut).Loop(andBack: true);
    }
}

/// <summary>Takes its target and pulls it to where it belongs. While the player has his own finger down it is out of his way, and then begins anew.</summary>
public sealed class TutorialDrag : TutorialPointer
{
    private const double PullTime = 1.3;

    private float _way;
    private Tween? _pull;

    public SceneObject? End { get; set; }

    protected override Vector2 PointOn(Element target) => End.Alive() ? target.Object.FromScreen(End.ScreenPlace) * _way : default;

    protected override void Enabled()
    {
        base.Enabled();
        Pull();
    }

    protected override void Update()
    {
        if (Stage.Input.Pressed)
        {
            _pull?.Stop();
            (_pull, Object.Opacity) = (null, 0);
        }
        else if (_pull is null) Pull();
    }

    private void Pull() => _pull = this.Tween(static (hand, way) =>
    {
        hand._way = Math.Min(1, way);
        // It rests at the end, and then begins anew.
        hand.Object.Opacity = Math.Clamp(1.4f - way, 0, 0.2f) * 5;
    }, 0, 1.4f, PullTime, Ease.SineInOut).Loop();
}

/// <summary>Its tip bobs on the target's edge: beside what is wide or very high, or stands at the side of the page, else above it, or below where there is no room; elsewhere where that would hide words.</summary>
public sealed class TutorialArrow : TutorialPointer
{
    private const float Room = 260, Wide = 2, Margin = 120, Distance = 96, ArrowLength = 172, ArrowWidth = 100;

    private static readonly int[] _angles = [0, 90, -90, 180];

    private Box _arrowParent = null!;

    protected override Vector2 Back => Vector2.TransformNormal(-Vector2.UnitY, Matrix3x2.CreateRotation(_arrowParent.Object.Angle * MathF.PI / 180));

    protected override Vector2 PointOn(Element target)
    {
        var (half, place) = (target.Size / 2, Object.Parent!.FromScreen(target.Object.ScreenPlace));
        var edgeOfPage = Element.Of(Object.Parent)!.Size.X / 2;
        var (hasRoomAbove, hasRoomBelow) = (place.Y - half.Y >= Room - 540, place.Y + half.Y <= 540 - Room);
        var isBeside = half.X > half.Y * Wide || Math.Abs(place.X) > edgeOfPage - Margin || !hasRoomAbove && !hasRoomBelow;
        // From the side where the middle of the screen is; from the right where both are the same.
        var usual = isBeside ? place.X <= 1 ? 90 : -90 : hasRoomAbove ? 0 : 180;
        // Of two ways on beside each other, each is pointed at from its outer side.
        int[] angles = isBeside ? [usual, -usual, 0, 180] : [usual, .. _angles.Where(angle => angle != usual)];
        var chosen = angles[FindFreest(target, Array.ConvertAll(angles, angle => AreaOf(place, half, angle)))];
        _arrowParent.Object.Angle = chosen;
        return TurnFor(target, WayOf(chosen) * half);
    }

    private static Vector2 WayOf(int angle) => angle switch { 0 => -Vector2.UnitY, 90 => Vector2.UnitX, 180 => Vector2.UnitY, _ => -Vector2.UnitX };

    private static SKRect AreaOf(Vector2 place, Vector2 half, int angle)
    {
        var way = WayOf(angle);
        var (middle, size) = (place + way * (half + new Vector2(Distance)), Vector2.Abs(way) * ArrowLength / 2 + (Vector2.One - Vector2.Abs(way)) * ArrowWidth / 2);
        return new SKRect(middle.X - size.X, middle.Y - size.Y, middle.X + size.X, middle.Y + size.Y);
    }
}
