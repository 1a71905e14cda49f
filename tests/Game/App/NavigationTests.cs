using Cowbell.Game.App;
using Cowbell.Game.Gallery;

namespace Cowbell.Game.Tests.App;

public sealed class NavigationTests
{
    [Fact]
    public void The_way_there_and_back_ends_with_the_question_whether_to_leave()
    {
        using var shell = new Shell();
        var street = (TrialPage)shell.Navigation.CurrentView!;
        var folder = Environment.GetEnvironmentVariable("COWBELL_PICTURES");
        void See(string name) { if (folder != null) shell.Host.Save(Path.Combine(folder, name + ".png")); }
        See("1-street");
        shell.Tap("_btnPage");
        See("2-shop");
        shell.Tap("_btnPopUp");
        See("3-popup");
        shell.Tap("_btnMore");
        See("4-popup");
        Assert.Equal(TrialViews.Details, shell.Navigation.CurrentViewName);
        shell.Back();
        Assert.Equal(TrialViews.Question, shell.Navigation.CurrentViewName);
        Assert.NotNull(shell.Host.Seen("_btnMore"));
        shell.Back();
        shell.Back();
        Assert.Same(street, shell.Navigation.CurrentView);
        Assert.True(street.IsFullyVisible);
        shell.Back();
        See("5-notice");
        Assert.True(shell.Notices.IsActive);
        shell.Back();
        Assert.False(shell.Notices.IsActive);
        See("6-street");
        Assert.Empty(shell.Errors);
    }
}
