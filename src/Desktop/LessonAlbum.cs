/*
 * Plays the game without a window as a beginner would, and saves a picture before his taps. Fill
 * is the way through: it weakens the enemies, follows the lessons one by one, visits the supplies,
 * then sends a letter with experience and enters the game anew for the remaining tours. Follow
 * does the work for each part; it obeys the lesson through Pupil where something is wanted, and
 * otherwise taps the first button of a given road. Shoot numbers the pictures and collects what
 * FindFault finds in them.
 */
using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Profile;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Server;
using SkiaSharp;

namespace Cowbell.Desktop;

/// <summary>A new player who goes through all lessons, with a real server, and leaves a picture of whatever he sees before he taps.</summary>
/// <param name="folder">Where his game keeps what is his.</param>
public sealed class LessonAlbum(string folder, string pictures, int width, int height) : IDisposable
{
    /// <summary>He looks first, and goes his own way when nothing has been wanted of him for a while.</summary>
    private const double Looking = 0.9, Waiting = 2.5, LongestWay = 400;

    private const string Name = "گلی";

    private const long MuchExperience = 20_000;

    /// <summary>Where nobody leads him he takes the first of these that he sees.</summary>
    private static readonly string[] _road = ["_btnEgg", "_btnClaim", "_btnFight", "_btnStart", "CampaignDoor", "_btnSkip", "_btnContinue", "_btnClose", "_btnHome", "_btnNext"];

    private readonly List<string> _faults = [];
    private Headless? _host;
    /// <summary>
    /// Goes on counting when the game is entered anew, so the pictures of one album stay in order.
    /// </summary>
    private int _count;

    /// <summary>Where words or a speaker lie over what is pointed at, or something of it is beyond the window.</summary>
    public IReadOnlyList<string> Faults => _faults;

    /// <summary>
    /// Enters the game at its first use, and again after Dispose, with the same folder. Fill relies
    /// on this for the tours.
    /// </summary>
    private Headless Game => _host ??= Wanderer.Enter(folder, learns: true, width, height);

    /// <summary>Sees every lesson of the catalogue.</summary>
    public void Fill()
    {
        Directory.CreateDirectory(pictures);
        // Removes an earlier album by the pattern of Shoot's names; other files in the folder
        // stay.
        foreach (var old in Directory.GetFiles(pictures, "???-*-*.png")) File.Delete(old);
        Soften();
        // The list is completed inside Ask, so the loop doesn't go back to the game's collection
        // while the game moves on. Lessons that start with the opening of a feature are left out
        // here.
        foreach (var lesson in Game.Ask(static () => TutorialCollection.Instance.Tutorials.Where(static lesson => !lesson.StartOnFeatureOpen).ToList()))
            Follow(() => UserProfile.Instance.IsTutorialViewed(lesson.Id), _road);

        Game.Tap("_btnHome");
        // The day's gifts come first.
        Follow(static () => NavigationController.Instance.CurrentViewName == UIViewName.DailyRewardsPopUp, _road);
        Follow(static () => NavigationController.Instance.CurrentView is { ViewName: UIViewName.HomePage, IsFullyVisible: true }, _road);
        Visit("SuppliesDoor");
        Follow(static () => UserProfile.Instance.IsTutorialViewed(10), ["_btnClose"]);

        // For the tours he would have to win forty fights more.
        var player = Game.Ask(static () => GameServerManager.Instance.User!.UserId);
        // What is granted at once must go to a single player, so his id was read while the game
        // was still open.
        var letter = new Letter { Title = "Album", Message = "Album", IsGranted = true, Resources = [new(BankItemId.XP, MuchExperience)] };
        Accounts.Send(Path.Combine(folder, "server"), GameContent.Open(ContentFolder.Written), letter, player, TimeProvider.System);
        // Closes the game, and the next use of Game enters it again after the letter has been
        // sent.
        Dispose();
        foreach (var tour in (int[])[TutorialType.ProfileTutorial, TutorialType.BlitzTutorial, TutorialType.ArenaTutorial])
            Follow(() => UserProfile.Instance.IsTutorialViewed(tour), ["_btnClaim", "_btnSave", "_btnClose", "CharactersDoor", "_btnHome"]);
    }

    /// <summary>
    /// May be called repeatedly: without a host it does nothing, and a later use of Game opens a
    /// new one.
    /// </summary>
    public void Dispose()
    {
        _host?.Dispose();
        _host = null;
    }

    /// <summary>Chance shall not decide which lessons he comes to: after the first battle nobody strikes hard.</summary>
    private void Soften() => Game.Ask(static () =>
    {
        foreach (var enemy in LevelCollection.Instance.GetCampaign(0)!.Levels!.SelectMany(static level => level.GetAllEnemies())) enemy!.Boost = new() { Damage = -90 };
        return true;
    });

    /// <summary>
    /// Advances the game in steps of 0.2 until isDone holds. The check comes first, so nothing is
    /// tapped for what is already done. A continue in the body still advances by that step.
    /// </summary>
    private void Follow(Func<bool> isDone, string[] road)
    {
        // The end is fixed for the whole way and no progress moves it, while the moment from which
        // he may choose for himself is put off after each of his actions.
        var (end, free) = (Now + LongestWay, Now + Waiting);
        for (; !Game.Ask(isDone); Game.Advance(0.2))
        {
            if (Now > end) throw new TimeoutException($"He doesn't know what to do at {Game.Ask(static () => NavigationController.Instance.CurrentView?.Object.Name)}.");
            if (Game.Ask(static () => Pupil.FindSkipPanel() is not null || Pupil.FindPointer() is not null || NavigationController.Instance.CurrentView is ComicPage && Pupil.Next() is not null))
            {
                var seen = Game.Ask(WhatIsWanted);
                Game.Advance(Looking);
                // If the pointer's target or the skip panel has changed while he looked, he starts
                // over; the picture shall show what he then obeys.
                if (Game.Ask(WhatIsWanted) != seen) continue;
                Shoot();
            }
            else if (Game.Ask(Pupil.Next) is null)
            {
                if (Now < free) continue;
                // Typed only while the name differs, so the next round finds it done and goes on
                // to a button.
                if (Game.Ask(static () => NavigationController.Instance.CurrentView is ChangeDisplayNamePopUp && GameServerManager.Instance.User!.DisplayName != Name)) Game.Type(Name);
                if (Game.Ask(() => FindButton(road)) is not { } button) continue;
                Shoot();
                Game.Tap(button);
                free = Now + Waiting;
                continue;
            }
            // Also reached without a picture, when Pupil knows a next step but neither a pointer,
            // a skip panel nor a comic shows it.
            Pupil.Obey(Game);
            free = Now + Waiting;
        }
    }

    private double Now => Game.Stage.FrameTime.Time;

    private static (object?, object?) WhatIsWanted() => (Pupil.FindPointer()?.Target, Pupil.FindSkipPanel());

    /// <summary>
    /// An open notice goes first and gets its second button. Otherwise the road's order decides,
    /// not the place on the screen: with both _btnClose and _btnFight in sight, _road leads to
    /// _btnFight. Among buttons of one name the last found counts.
    /// </summary>
    private static Vector2? FindButton(string[] road)
    {
        if (NoticePopUp.Instance.IsActive) return NoticePopUp.Instance.Buttons[1].Object.ScreenPlace;
        var buttons = Stage.Current.Root.All<Button>(inactiveToo: false).Where(static button => button is { Usable: true, Input: true } && button.Object.Opacity > 0).ToList();
        return road.Select(name => buttons.FindLast(button => button.Object.Name == name)).OfType<Button>().FirstOrDefault()?.Object.ScreenPlace;
    }

    /// <summary>Pushes the street until he sees a house, and goes in.</summary>
    private void Visit(string door)
    {
        for (var pushed = 0; pushed < 20; pushed++)
        {
            var place = Game.Seen(door)!.ScreenPlace;
            if (place.X > width * 0.15f && place.X < width * 0.85f) break;
            // One push covers at most 0.3 of the width. With a width of 1000 and a door at 1500,
            // way is -1000, held to -300, and the finger goes from 650 to 350.
            var way = Math.Clamp(width / 2f - place.X, -width * 0.3f, width * 0.3f);
            Game.Drag(new(width / 2f - way / 2, height / 2f), new(width / 2f + way / 2, height / 2f), 0.5);
            Game.Advance(1);
        }
        Game.Tap(door);
    }

    private void Shoot()
    {
        var name = Game.Ask(static () => $"{TutorialController.Instance.CurrentStep ?? "free"}-{NavigationController.Instance.CurrentView?.Object.Name}");
        name = $"{++_count:000}-{name}";
        Game.Save(Path.Combine(pictures, $"{name}.png"));
        // The fault carries the picture's name, so that it can be looked up there.
        if (Game.Ask(FindFault) is { } fault) _faults.Add($"{name}: {fault}");
    }

    private string? FindFault()
    {
        var window = SKRect.Create(width, height);
        // Panels that are already leaving don't count.
        var words = DialogController.Instance.Object.All<DialogPanel>().Where(static panel => !panel.Leaving).Select(static panel => FrameOf(panel.Bubble)).ToList();
        if (words.Exists(frame => !window.Contains(frame))) return "something of the words is beyond the window";
        if (Pupil.FindPointer() is not { Target: { } target }) return null;
        var control = FrameOf(target);
        // Only its middle must be inside, whereas a bubble must fit in whole.
        if (!window.Contains(control.MidX, control.MidY)) return "what is pointed at is beyond the window";
        return words.Exists(frame => frame.IntersectsWith(control)) ? "words lie over what is pointed at" : null;
    }

    private static SKRect FrameOf(Element element)
    {
        // Two opposite corners describe the frame as long as the element isn't turned;
        // Standardized puts the edges in order if it is mirrored.
        var (from, to) = (Vector2.Transform(-element.Size / 2, element.Object.ToScreen), Vector2.Transform(element.Size / 2, element.Object.ToScreen));
        return new SKRect(from.X, from.Y, to.X, to.Y).Standardized;
    }
}
