using System.Collections.Concurrent;
using System.Reflection;

namespace Cowbell;

/// <summary>The parts of a frame, in their order. Each can be awaited with <see cref="Frames.After"/>.</summary>
public enum FrameStage { Input, Start, Update, Tweens, Motions, Pose, AfterPose, LateUpdate, Layout, Draw }

/// <summary>Which hooks of a frame a class has really written; nobody is called for nothing.</summary>
internal sealed class Hooks
{
    private static readonly ConcurrentDictionary<Type, Hooks> _known = new();

    private static readonly (string Name, FrameStage Stage)[] _names =
    [
        ("Started", FrameStage.Start), ("Update", FrameStage.Update), ("Move", FrameStage.Motions), ("Pose", FrameStage.Pose),
        ("AfterPose", FrameStage.AfterPose), ("LateUpdate", FrameStage.LateUpdate), ("Arrange", FrameStage.Layout),
    ];

    private Hooks(Type type)
    {
        Overridden = [.. from hook in _names where Writes(type, hook.Name) select hook.Stage];
        Draws = Writes(type, "Draw", typeof(Sheet)) || Writes(type, "DrawOver", typeof(Sheet));
    }

    public FrameStage[] Overridden { get; }

    public bool Draws { get; }

    public static Hooks Of(Type type) => _known.GetOrAdd(type, static type => new Hooks(type));

    private static bool Writes(Type type, string hook, params Type[] takes) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, takes)!.DeclaringType != typeof(Component);
}

/// <summary>
/// Everybody who takes part in one stage of a frame, in the order of joining. Those who leave during a walk are passed over,
/// those who join wait for the next.
/// </summary>
internal sealed class HookList(FrameStage stage)
{
    private readonly List<Component?> _members = [];
    private readonly HashSet<Component> _present = [];
    private bool _gaps;

    public void Join(Component component)
    {
        if (_present.Add(component)) _members.Add(component);
    }

    public void Walk()
    {
        var once = stage == FrameStage.Start;
        for (int i = 0, end = _members.Count; i < end; i++)
        {
            var member = _members[i]!;
            if (member.Active)
            {
                try { member.Run(stage); }
                catch (Exception error) { member.Fail(stage, error); }
            }
            if (!once && member.Active) continue;
            _present.Remove(member);
            _members[i] = null;
            _gaps = true;
        }
        if (!_gaps) return;
        _members.RemoveAll(static member => member is null);
        _gaps = false;
    }

    public bool Any => _members.Count > 0;
}
