/*
 * Hangs a SceneObjectTest for the trial "Doors" on an object, hidden for A and shown for B, and
 * checks whether the object is visible once it joins the stage.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Services.ABTests;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Tests.Services;

public sealed class ABTestTests
{
    /// <summary>Only a running trial changes anything, only for players who are known, and only for the group that it names.</summary>
    [Theory]
    [InlineData("Doors", true, false)]
    [InlineData("Windows", true, true)]
    [InlineData("Doors", false, true)]
    public void A_trial_changes_what_its_group_sees(string running, bool isKnown, bool shown)
    {
        using var game = new Shell();
        game.Do(() =>
        {
            if (isKnown) GameServerManager.Instance.ApplyProfileAvatar(new UserAvatarData());
            // The catalogue holds only until the end of this block, so the door must be made and
            // checked within it. With "Windows" running, the door's own trial doesn't count and it
            // stays visible.
            using var _ = Current.Enter(new Catalogue { ABTestCollection = new() { Tests = [new() { TestName = running }] } });
            var door = new SceneObject("door");
            door.Add(new SceneObjectTest { Test = "Doors", A = false, B = true });
            // Joins the stage last, when the component is already on it.
            door.Parent = game.Stage.Root;
            Assert.Equal(shown, door.Shown);
        });
    }
}
