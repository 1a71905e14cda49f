using System.Numerics;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Shop;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Lessons;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;
using Cowbell.Server;
using CharacterItem = Cowbell.Game.Pages.Team.CharacterItem;

namespace Cowbell.Workshop;

/// <summary>A new player who goes through all lessons, with a real server. Where nobody leads him he goes on by himself.</summary>
/// <param name="folder">Where his game keeps what is his.</param>
/// <param name="looks">How long he looks at what he is shown before he does it.</param>
public sealed class LessonRoad(string folder, int width = 1920, int height = 1080, double looks = 0) : IDisposable
{
    /// <summary>He goes his own way when nothing has been wanted of him for a while.</summary>
    private const double Waiting = 2.5, LongestWay = 400;

    private const long MuchExperience = 20_000;

    private const int Shop = 10;

    /// <summary>Where nobody leads him he takes the first of these that he sees.</summary>
    private static readonly string[] _road = ["_btnEgg", "_btnClaim", "_btnUnlock", "_btnSave", "_btnFight", "_btnStart", "_nextBattle", "CampaignDoor", "_btnSkip", "_btnContinue", "_btnClose", "_btnHome", "_btnNext"];

    private static readonly string[] _homeward = ["_btnEgg", "_btnClaim", "_btnUnlock", "_btnSave", "_btnSkip", "_btnContinue", "_btnClose", "_btnHome", "_btnNext"];

    private static readonly int[] _tours = [TutorialType.ProfileTutorial, TutorialType.BlitzTutorial, TutorialType.ArenaTutorial];

    private Headless? _host;

    /// <summary>Asked before each of his taps: whether he stops there.</summary>
    public Func<bool>? Stops { get; set; }

    public Language Speaks { get; init; } = Language.Persian;

    /// <summary>So many levels of the tale he wins before he looks at the rest of the village, if that is more than the lessons ask for.</summary>
    public int Levels { get; init; }

    /// <summary>Who joins only tomorrow, because today's tries at his level are used up; null for nobody.</summary>
    public string? Late { get; private set; }

    /// <summary>What he is shown now, and where.</summary>
    public string Moment => Game.Ask(static () => $"{TutorialController.Instance.CurrentStep ?? "free"}-{NavigationController.Instance.CurrentView?.Object.Name}");

    internal Headless Game
    {
        get => _host ??= Soften(Wanderer.Enter(folder, learns: true, width, height, Speaks));
        set => _host = Soften(value);
    }

    private double Now => Game.Stage.FrameTime.Time;

    /// <summary>Goes on until he has every lesson of the catalogue behind him.</summary>
    /// <returns>False when he has stopped before.</returns>
    /// <exception cref="TimeoutException">There is no way on.</exception>
    public bool Learn()
    {
        foreach (var lesson in Game.Ask(static () => TutorialCollection.Instance.Tutorials.Where(static lesson => !lesson.StartOnFeatureOpen).ToList()))
            if (!Follow(() => UserProfile.Instance.IsTutorialViewed(lesson.Id) || lesson.Level < HomePage.CurrentCampaignLevel && (!lesson.IsMissed || IsForTomorrow(lesson)), _road)) return false;
        // The last lessons wait until he is under way again after the first chief.
        for (var won = 1; won <= Math.Max(Levels, CampaignData.LevelsPerChapter + 1); won++)
            if (!Follow(() => HomePage.CurrentCampaignLevel >= won, _road)) return false;
        if (!Follow(static () => UserProfile.Instance.IsTutorialViewed(Shop), [.. _homeward, "SuppliesDoor"])) return false;
        if (_tours.All(Has)) return true;

        if (!Game.Ask(static () => ProfileLevel.Reaches(ArenaDefinition.Instance.UnlockLevel)))
        {
            // For the tours he would have to win forty fights more.
            var player = Game.Ask(static () => GameServerManager.Instance.User!.UserId);
            var letter = new Letter { Title = "Album", Message = "Album", IsGranted = true, Resources = [new(BankItemId.XP, MuchExperience)] };
            Accounts.Send(Path.Combine(folder, "server"), GameContent.Open(ContentFolder.Written), letter, player, TimeProvider.System);
            Dispose();
        }
        return _tours.All(tour => Follow(() =>
        {
            // There is one after each fight, and he fights no more.
            Pause.Instance.Begin();
            return UserProfile.Instance.IsTutorialViewed(tour);
        }, [.. _homeward, "CharactersDoor"]));
    }

    public void Dispose()
    {
        _host?.Dispose();
        _host = null;
    }

    private bool IsForTomorrow(TutorialData lesson)
    {
        if (CampaignEnergyController.Instance.GetNode(AutoWinTutorial.CampaignId, AutoWinTutorial.LevelIndex) is not { Remaining: < AutoWinTutorial.BatchSize }) return false;
        Late = lesson.Friend;
        return true;
    }

    private bool Has(int lesson) => Game.Ask(() => UserProfile.Instance.IsTutorialViewed(lesson));

    /// <summary>Chance shall not decide which lessons he comes to: after the first battle nobody strikes hard.</summary>
    private static Headless Soften(Headless game) => game.Ask(() =>
    {
        foreach (var enemy in LevelCollection.Instance.GetCampaign(0)!.Levels!.SelectMany(static level => level.GetAllEnemies())) enemy!.Boost = new() { Damage = -90 };
        return game;
    });

    private bool Follow(Func<bool> isDone, string[] road)
    {
        var (end, free) = (Now + LongestWay, Now + Waiting);
        for (; !Game.Ask(isDone); Game.Advance(0.2))
        {
            if (Now > end) throw new TimeoutException($"He doesn't know what to do at {Moment}.");
            if (Game.Ask(static () => Pupil.FindSkipPanel() is not null || Pupil.FindPointer() is not null || Pupil.FindAnswer() is not null || NavigationController.Instance.CurrentView is ComicPage && Pupil.Next() is not null))
            {
                var seen = Game.Ask(WhatIsWanted);
                Game.Advance(looks);
                if (Game.Ask(WhatIsWanted) != seen) continue;
                if (Stops?.Invoke() == true) return false;
            }
            else if (Game.Ask(Pupil.Next) is null)
            {
                if (Game.Ask(static () => Pupil.IsHelped)) free = Now + Waiting;
                if (Now < free) continue;
                if (Pupil.Obey(Game) || Game.Ask(() => FindButton(road)) is not { } button) continue;
                if (Stops?.Invoke() == true) return false;
                Tap(button);
                free = Now + Waiting;
                continue;
            }
            Pupil.Obey(Game);
            free = Now + Waiting;
        }
        return true;
    }

    private static (object?, object?) WhatIsWanted() => (Pupil.FindPointer()?.Target ?? Pupil.FindAnswer(), Pupil.FindSkipPanel());

    private static SceneObject? FindButton(string[] road)
    {
        if (Pupil.FindAnswer() is { } answer) return answer.Object;
        // He sees his prizes before he goes on, and hears the butcher out.
        var view = NavigationController.Instance.CurrentView;
        if (view is WinPage { AreRewardsShown: false } || view is OrbChamberPage && TutorialController.Instance.IsBusy || view is SupplyPage && !UserProfile.Instance.IsTutorialViewed(Shop)) return null;
        // Below a popup nothing answers.
        var place = NavigationController.Instance.CurrentView is { ViewType: not ViewType.Page } popUp ? popUp.Object : Stage.Current.Root;
        // He may have sent everybody away before.
        if (NavigationController.Instance.CurrentView is SelectTeamPage { IsReady: true, FightButton.Usable: false } team
            && team.Object.All<CharacterItem>(inactiveToo: false).FirstOrDefault(static tile => tile.DynamicData is not null) is { } friend) return friend.Object;
        var buttons = place.All<Button>(inactiveToo: false).Where(static button => button is { Usable: true, Input: true } && button.Object.Opacity > 0).ToList();
        return road.Select(name => buttons.FindLast(button => button.Object.Name == name)).OfType<Button>().FirstOrDefault()?.Object;
    }

    /// <summary>Taps something, and pushes the street before until he sees it.</summary>
    private void Tap(SceneObject thing)
    {
        for (var pushed = 0; pushed < 20 && (thing.ScreenPlace.X < width * 0.15f || thing.ScreenPlace.X > width * 0.85f) && (thing.Name.EndsWith("Door", StringComparison.Ordinal) || thing.Name == "_nextBattle"); pushed++)
        {
            var way = Math.Clamp(width / 2f - thing.ScreenPlace.X, -width * 0.3f, width * 0.3f);
            Game.Drag(new(width / 2f - way / 2, height / 2f), new(width / 2f + way / 2, height / 2f), 0.5);
            Game.Advance(1);
        }
        Game.Tap(thing.ScreenPlace);
    }
}
