/*
 * Plays the team page through a Shell by taps and drags, then checks the page's data, the saved
 * team or the battle that comes of it. Most tests go through Open, which gives the player six
 * characters and navigates to the page. The SelectTeamPageData handed in is the object that the
 * page changes, so Team can read the result from it afterwards. Page casts whatever view is
 * current and therefore works only while the team page is on top. Tests that save a team or begin
 * a battle first put a StartingServer in place of the connection.
 */
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

public sealed class SelectTeamTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so each has a Shell of its own, and Dispose
    /// ends it.
    /// </summary>
    private readonly Shell _shell = new();

    public void Dispose() => _shell.Dispose();

    [Fact]
    public void A_team_is_put_together_by_taps_and_handed_over_when_it_is_whole()
    {
        List<CharacterPointerId>? handedOver = null;
        // One answer for each tap on the fight button: the first refuses the team, the second
        // takes it. A third call would throw on the empty queue.
        var answers = new Queue<bool>([false, true]);
        var data = Open(new SelectTeamPageData
        {
            RequiredCharacterCount = 5,
            // One who is there twice comes once, and one whom nobody owns stays away.
            SelectedCharacters = [At(1, "Dog"), At(2, "Dog"), At(3, "Wolf")],
            OnReadyAsync = (team, _) =>
            {
                handedOver = team;
                return Task.FromResult(answers.Dequeue());
            },
        });
        // Open gives the player a Dog but no Wolf. Of the three only the Dog in place 1 is left,
        // one of the five required, so the fight can't begin.
        Assert.Equal(["1 Dog"], Team(data));
        Assert.False(Page.FightButton.Usable);

        _shell.Do(Page.FillCharacterSlotsAutomatically);
        Assert.Equal(5, data.SelectedCharacters!.Count);
        // A tap on a taken place empties it. Four of five shut the fight button again, until a tap
        // on a character's tile fills the gap.
        _shell.Tap("_characterSlots.0");
        Assert.Equal(4, data.SelectedCharacters.Count);
        Assert.False(Page.FightButton.Usable);
        _shell.Tap("Team.CharacterItem");
        Assert.Equal(5, data.SelectedCharacters.Count);

        // The callback answers false here, and the page must stay open. Only the true of the
        // second tap lets it go.
        _shell.Tap("_btnFight");
        Assert.Equal(UIViewName.SelectTeamPage, _shell.Navigation.CurrentViewName);
        _shell.Tap("_btnFight");
        Assert.NotEqual(UIViewName.SelectTeamPage, _shell.Navigation.CurrentViewName);
        Assert.Equal(5, handedOver!.Count);
    }

    /// <summary>The foremost is hit first: who doesn't care for places shall not lose because of them, and who does is heard.</summary>
    [Theory]
    [InlineData(false, "1 Dog, 2 Onagar")]
    [InlineData(true, "1 Onagar, 3 Dog")]
    public void A_protector_goes_to_the_front_unless_a_place_was_chosen_for_him(bool chosen, string team)
    {
        var data = Open(new SelectTeamPageData { SelectedCharacters = [At(1, "Onagar")] });
        // The slots' names count from 0 and SlotId from 1, so this chooses place 3. Without it the
        // Dog takes place 1 and moves the Onagar on to 2.
        if (chosen) _shell.Tap("_characterSlots.2");
        // The tile is looked up by its character and tapped where it stands on the screen, so the
        // test doesn't depend on the order of the tiles.
        _shell.Tap(_shell.Ask(() => Page.Object.All<CharacterItem>().First(tile => tile.Data.Id == "Dog").Object.ScreenPlace));
        Assert.Equal(team, string.Join(", ", Team(data)));
    }

    /// <summary>The cow has just come, and the fox sat on the bench.</summary>
    [Theory]
    [InlineData(0, "Cow")]
    [InlineData(2000, "Fox")]
    public void For_a_newcomer_the_strongest_who_is_free_takes_the_free_place(int experienceOfFox, string fifth)
    {
        // The experience has to be set before the page opens, because the free place is filled on
        // opening. The Cow's 500 beat a Fox with 0 and lose to one with 2000.
        _shell.Do(() =>
        {
            var all = UserCharacterCollection.Instance;
            all.AddCharacter("Cow", userInteracted: false);
            all.AddCharacter("Fox", userInteracted: true);
            (all.GetUserCharacterData("Cow")!.XP, all.GetUserCharacterData("Fox")!.XP) = (500, experienceOfFox);
        });
        // Four places are taken and the fifth is free. Of the six that Open hands out, only Fox
        // and Cow are left for it.
        var data = Open(new SelectTeamPageData { SelectedCharacters = [At(1, "Dog"), At(2, "Onagar"), At(3, "Goat"), At(4, "Sheep")] });
        Assert.Equal(["1 Dog", "2 Onagar", "3 Goat", "4 Sheep", $"5 {fifth}"], Team(data));
    }

    [Fact]
    public void Whoever_comes_to_a_challenge_for_the_first_time_finds_the_team_of_his_tale_there_filled_up_with_the_strongest()
    {
        // The team is saved under the campaign's id, and nothing is saved for the challenge, so
        // Choose has to fall back on the campaign's.
        _shell.Do(static () => UserProfile.Instance.SetCharacters(LevelCollection.Instance.GetCampaign(0)!.Id!, [At(1, "Dog"), At(4, "Goat")]));
        var data = Open(_shell.Ask(static () => ChallengeMatch.Choose(ChallengeCollection.Instance.Challenges![0], 0)));
        // The strings hold place and name together. An intersection of 2 thus proves that Dog and
        // Goat kept places 1 and 4, while the count of 5 shows that the rest was filled up.
        Assert.Equal((5, 2), (Team(data).Count(), Team(data).Intersect(["1 Dog", "4 Goat"]).Count()));
    }

    /// <summary>He pulls one onto another, looks after his heroes, and goes home from there: this page isn't asked again.</summary>
    [Fact]
    public void A_team_stays_as_it_was_put_also_for_whoever_goes_home_from_his_heroes()
    {
        var tale = _shell.Ask(static () => LevelCollection.Instance.GetCampaign(0)!);
        _shell.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(new StartingServer(""));
            UserProfile.Instance.SetCharacters(tale.Id!, [At(1, "Dog"), At(2, "Onagar"), At(3, "Fox"), At(4, "Cow"), At(5, "Sheep")]);
        });
        Open(_shell.Ask(() => CampaignMatch.Choose(tale, 0)));
        // Indices 0 and 4 are the places 1 and 5: Dog and Sheep change places, and the three
        // between them stay.
        _shell.Drag(_shell.Ask(() => Slot(0)), _shell.Ask(() => Slot(4)));
        _shell.Tap("_btnCharacters");
        _shell.Do(() => _shell.Navigation.CurrentView!.RequestNavigateHome());
        // Read from the profile and not from the page's data, since the point is that the change
        // was saved before the player went home from another view.
        Assert.Equal("Sheep Onagar Fox Cow Dog", _shell.Ask(() => string.Join(' ', UserProfile.Instance.GetGroupCharacters(tale.Id!)!.OrderBy(static member => member.SlotId).Select(static member => member.CharacterId))));

        System.Numerics.Vector2 Slot(int index) => Page.Object.All<CharacterSlotItem>().First(slot => slot.Index == index).Object.ScreenPlace;
    }

    [Fact]
    public void A_guest_stays_where_he_is_and_belongs_to_no_team()
    {
        var campaign = _shell.Ask(() => LevelCollection.Instance.GetCampaign(0)!);
        var level = campaign.GetLevel(0)!;
        // The level is changed in place. Its guests are kept here and put back in the finally
        // block, even when an assertion fails, so that the Goat doesn't stay in the campaign.
        var before = level.GuestCharacters;
        try
        {
            level.GuestCharacters = _shell.Ask(() => new List<CharacterPointerData> { new() { SlotId = 1, Character = new CharacterDynamicData("Goat", true) } });
            // The guest Goat stands in place 1. That puts out the Dog, who was there, and the
            // player's own Goat in place 2, who would be there twice, so nobody is left.
            var data = Open(new SelectTeamPageData { LevelType = LevelType.Campaign, Campaign = campaign, SelectedCharacters = [At(1, "Dog"), At(2, "Goat")] });
            Assert.Empty(Team(data));
            Assert.True(Page.FightButton.Usable);
            // A tap on the guest's place must not free it: the filling that follows takes only
            // places 2 to 5, and leaves out the Goat though the player owns one.
            _shell.Tap("_characterSlots.0");
            _shell.Do(Page.FillCharacterSlotsAutomatically);
            Assert.Equal(["2", "3", "4", "5"], Team(data).Select(member => member.Split(' ')[0]));
            Assert.DoesNotContain(Team(data), member => member.EndsWith("Goat", StringComparison.Ordinal));
        }
        finally
        {
            level.GuestCharacters = before;
        }
    }

    /// <summary>The bear stands in front for one battle. Whoever only looks there, or has the dog take another's place, still has five for the next.</summary>
    [Theory]
    [InlineData(false, "Dog Onagar Fox Cow Sheep")]
    [InlineData(true, "Sheep Onagar Fox Cow Dog")]
    public void Nobody_leaves_the_team_because_a_guest_has_his_place_for_one_battle(bool moves, string after)
    {
        var campaign = _shell.Ask(static () => LevelCollection.Instance.Campaigns!.First(static tale => tale.Levels!.Exists(static level => level.GuestCharacters is { Count: > 0 })));
        // FindIndex gives the first level that lends a guest, so no level before it lends one. The
        // check of lending - 2 below relies on that, and needs this index to be at least 2.
        var lending = campaign.Levels!.FindIndex(static level => level.GuestCharacters is { Count: > 0 });
        _shell.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(new StartingServer(""));
            UserProfile.Instance.SetCharacters(campaign.Id!, [At(1, "Dog"), At(2, "Onagar"), At(3, "Fox"), At(4, "Cow"), At(5, "Sheep")]);
        });
        Open(CampaignMatch.Choose(campaign, lending));
        if (moves)
        {
            // Place 5 holds the Sheep. When the Dog is put there, the Sheep must inherit place 1,
            // which is the Dog's in the saved team though the guest covers it for now.
            _shell.Tap("_characterSlots.4");
            _shell.Tap(_shell.Ask(() => Page.Object.All<CharacterItem>().First(static tile => tile.Data.Id == "Dog").Object.ScreenPlace));
        }
        _shell.Back();
        Assert.IsNotType<SelectTeamPage>(_shell.Navigation.CurrentView);

        // In the lending level the guest stands in front of places 2 to 5. Two levels earlier the
        // one who has place 1 is back: the Dog, or the Sheep after the move.
        Assert.Equal(["Sumo", .. after.Split(' ')[1..]], Fighters(lending));
        Assert.Equal(after.Split(' '), Fighters(lending - 2));

        // Builds the input of a real battle from the saved team. ToList runs the lazy query inside
        // Ask, not later in the assertion.
        IEnumerable<string?> Fighters(int level) => _shell.Ask(() => GameplayDataBuilder.Build(campaign, level, 0)!.PlayerData!.CharacterStages!.Single().Characters!.Select(static fighter => fighter.Character!.Id).ToList());
    }

    /// <summary>The first answer gets lost. The second tap orders the same battle, and the team that the server names fights it.</summary>
    [Theory]
    [InlineData(LevelType.Challenge, "challenge/level_started", null)]
    [InlineData(LevelType.Event, "event/start", "battle")]
    public void Challenges_and_events_begin_here_too(LevelType mode, string call, string? battleId)
    {
        var server = new StartingServer(call);
        _shell.Do(() => GameContext.Instance.Put<IConnection>(server));
        // Challenge and season are both filled in, so that LevelType alone decides which start is
        // ordered.
        Open(_shell.Ask(() => new SelectTeamPageData
        {
            LevelType = mode, Challenge = ChallengeCollection.Instance.Challenges![0], EventSeason = EventLevelCollection.Instance.Seasons[0],
            SelectedCharacters = [At(1, "Dog"), At(2, "Onagar"), At(3, "Fox"), At(4, "Goat"), At(5, "Sheep")],
        }));
        _shell.Tap("_btnFight");
        Assert.Equal(UIViewName.SelectTeamPage, _shell.Navigation.CurrentViewName);
        _shell.Tap("_btnFight", 3);

        var battle = Assert.IsType<GameplayData>(_shell.Navigation.CurrentView!.Data);
        // Only the answer for an event carries a battle id, so it is null for a challenge.
        Assert.Equal((mode, battleId), (battle.LevelType, battle.BattleId));
        // Five were chosen, but the server's answer names only the Goat, and its word counts.
        Assert.Equal(["Goat"], battle.PlayerData!.CharacterStages!.Single().Characters!.Select(fighter => fighter.Character!.Id));
        // Both orders must carry the same OperationId. A new id for the second tap would make it
        // another order and not a repetition.
        Assert.Single(server.Starts.Cast<RequestDTO>().Select(start => start.OperationId).Distinct());
    }

    /// <summary>Somebody has misspelt an opponent. On the team page that costs nothing; a battle that is opened all the same leads back from its empty board.</summary>
    [Fact]
    public void A_battle_that_cant_begin_leaves_the_player_where_he_can_go_on()
    {
        var server = new StartingServer("challenge/level_started");
        var choice = _shell.Ask(() =>
        {
            GameContext.Instance.Put<IConnection>(server);
            // No character is called "Wofl", so no battle can be built from this level.
            var level = new ChallengeLevelData { OpponentStages = [new() { Characters = [new() { SlotId = 1, Character = new CharacterDynamicData { Id = "Wofl" } }] }] };
            return ChallengeMatch.Choose(new ChallengeData { Id = "Broken", Levels = [level] }, 0);
        });
        choice.SelectedCharacters = [At(1, "Dog")];
        Open(choice);
        // The first tap is answered by who notices the empty places.
        for (var tap = 0; tap < 3; tap++) _shell.Tap("_btnFight");
        Assert.Empty(server.Starts);
        Assert.IsType<SelectTeamPage>(_shell.Navigation.CurrentView);
        Assert.Empty(_shell.Errors);

        // Goes past the page's own check straight to the battle. The player must end on the team
        // page again, with one error that names the misspelt id.
        _shell.Do(() => _shell.Navigation.NavigateToView(UIViewName.GameplayScreen, choice.Kind.BuildInput(choice)));
        Assert.IsType<SelectTeamPage>(_shell.Navigation.CurrentView);
        Assert.Contains("Wofl", Assert.Single(_shell.Errors).Message, StringComparison.Ordinal);
    }

    [Fact]
    public void A_kind_of_battle_that_isnt_built_is_refused_and_not_taken_for_another()
    {
        var before = _shell.Navigation.CurrentView;
        // C# lets any number be cast to an enum, so 99 gets as far as the navigation, which must
        // keep the very same view and report the number.
        _shell.Do(() => _shell.Navigation.NavigateToView(UIViewName.GameplayScreen, new GameplayData { LevelType = (LevelType)99 }));
        Assert.Same(before, _shell.Navigation.CurrentView);
        Assert.Contains("kind 99", Assert.Single(_shell.Errors).Message, StringComparison.Ordinal);
    }

    private SelectTeamPage Page => (SelectTeamPage)_shell.Navigation.CurrentView!;

    private static CharacterPointerId At(int slot, string id) => new() { SlotId = slot, CharacterId = id };

    /// <summary>
    /// The query is lazy and reads the data anew whenever it is gone through.
    /// </summary>
    private static IEnumerable<string> Team(SelectTeamPageData data) => data.SelectedCharacters!.Select(pointer => $"{pointer.SlotId} {pointer.CharacterId}");

    /// <summary>
    /// The characters must be there before the navigation, because the page drops whoever isn't
    /// owned when it opens.
    /// </summary>
    private SelectTeamPageData Open(SelectTeamPageData data)
    {
        _shell.Do(() =>
        {
            foreach (var id in (string[])["Dog", "Onagar", "Goat", "Fox", "Cow", "Sheep"]) UserCharacterCollection.Instance.AddCharacter(id, userInteracted: true);
            _shell.Navigation.NavigateToView(UIViewName.SelectTeamPage, data);
        });
        return data;
    }

    /// <summary>Takes every team, and loses its first answer to a start.</summary>
    private sealed class StartingServer(string start) : IConnection
    {
        /// <summary>
        /// Holds the payload of each start, also of the one whose answer is lost.
        /// </summary>
        public List<object> Starts { get; } = [];

        public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => Task.FromResult(ApiResponse.Success());

        public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
        {
            // Typed calls other than the awaited start fail. A start is noted before it is
            // answered, so a count of 1 means the first, which gets an error.
            if (name != start) return Task.FromResult(ApiResponse.Error<T>(""));
            Starts.Add(payload!);
            if (Starts.Count == 1) return Task.FromResult(ApiResponse.Error<T>(""));
            List<CharacterPointerId> team = [At(1, "Goat")];
            // The answer goes through object because the compiler can't turn a fixed class into T.
            // A T that fits neither response would throw at the cast.
            object answer = typeof(T) == typeof(ChallengeStartResponse) ? new ChallengeStartResponse { Characters = team } : new LevelStartResponse { Characters = team, BattleId = "battle" };
            return Task.FromResult(ApiResponse.Success((T?)answer));
        }

        public Task<bool> EnsureSocket() => Task.FromResult(false);
    }
}
