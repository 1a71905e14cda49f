using Cowbell.Game.App;
using Cowbell.Workshop.Gallery;
using Cowbell.Rules.Content;

namespace Cowbell.Game.Tests.App;

/// <summary>The running game without a window, with trial views in place of its pages.</summary>
internal sealed class Shell : Headless
{
    private static readonly Lazy<GameContent> _content = new(() => GameContent.Open(ContentFolder.Written));

    public static GameContent Content => _content.Value;

    private readonly bool _ownsFolder;

    /// <param name="folder">What another run has left behind.</param>
    /// <param name="content">For a trial that changes it.</param>
    public Shell(string? folder = null, GameContent? content = null)
    {
        _ownsFolder = folder is null;
        Folder = folder ?? Directory.CreateTempSubdirectory("cowbell").FullName;
        Stage.Failed += Errors.Add;
        using var _ = Stage.Enter();
        SingletonInstaller.Install(content ?? _content.Value, Folder);
        TrialViews.AddTo(Navigation);
        Navigation.NavigateToStart();
        Advance(1);
    }


    public string Folder { get; }

    /// <summary>What the game let through; the test says whether it expected any.</summary>
    public List<Exception> Errors { get; } = [];

    public NavigationController Navigation => Ask(() => NavigationController.Instance);

    public OverlayScreen Overlay => Ask(() => OverlayScreen.Instance);

    public NoticePopUp Notices => Ask(() => NoticePopUp.Instance);

    /// <summary>Does something as the game would, and lets time pass.</summary>
    public void Do(Action action, double seconds = 1)
    {
        using (Stage.Enter()) action();
        Advance(seconds);
    }

    public void Tap(string name, double seconds = 1)
    {
        base.Tap(name);
        Advance(seconds);
    }

    public void Back(double seconds = 1)
    {
        Press(Key.Escape);
        Advance(seconds);
    }

    public override void Dispose()
    {
        base.Dispose();
        if (_ownsFolder) Directory.Delete(Folder, recursive: true);
    }
}
