/*
 * On each late update, takes the screen matrices of the target and of its own object's parent, and
 * expresses the one in terms of the other. This is why the two need no common parent.
 */
namespace Cowbell.Game.App.Kit;

[Flags]
public enum FollowType { None = 0, Position = 1, Rotation = 2, Scale = 4 }

/// <summary>Goes where another thing goes, wherever in the scene both hang.</summary>
public sealed class TargetFollower : Component
{
    private SceneObject? _target;

    public FollowType FollowType { get; set; } = FollowType.Position;

    /// <summary>Null ends the following.</summary>
    public void SetTarget(SceneObject? target) => _target = target;

    protected override void LateUpdate()
    {
        if (!_target.Alive() || Object.Parent is not { } parent) return;
        var (place, own) = (_target.ToScreen, parent.ToScreen);
        if (FollowType.HasFlag(FollowType.Position)) Object.Position = parent.FromScreen(place.Translation) - Object.Origin;
        if (FollowType.HasFlag(FollowType.Rotation)) Object.Angle = Turn(place) - Turn(own);
        if (FollowType.HasFlag(FollowType.Scale)) Object.Scale = new(Size(place) / Size(own));
    }

    /// <summary>
    /// Degrees by which the matrix turns the x axis: M11 = 0 with M12 = 1 gives 90.
    /// </summary>
    private static float Turn(System.Numerics.Matrix3x2 matrix) => MathF.Atan2(matrix.M12, matrix.M11) * 180 / MathF.PI;

    /// <summary>
    /// Root of the area factor, so a stretch of 2 by 8 counts as an even 4; mirroring is dropped.
    /// </summary>
    private static float Size(System.Numerics.Matrix3x2 matrix) => MathF.Sqrt(MathF.Abs(matrix.GetDeterminant()));
}
