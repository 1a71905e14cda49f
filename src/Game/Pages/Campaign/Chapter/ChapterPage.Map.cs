/*
 * Builds the strip of chapters and the levels of the chosen one, and plays what is new since the
 * last visit. Init calls ShowChapters, which goes through SelectChapter and ShowLevels to
 * PlaceLevels, then starts Arrive for the unlocking, the question about the next tale and the
 * greetings. Taps enter through ShowChapter and share the path from SelectChapter on. Two things
 * run across frames and can be overtaken: the unlocking is stopped by its cancellation source, the
 * placing by the counter _build.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

// The strip of chapters, and the way through the chosen one.
public sealed partial class ChapterPage
{
    private const double SlideTime = 0.45, PauseBeforeUnlock = 0.25, GateBeforeUnlock = 0.3;

    private readonly List<ChapterItem> _chapterItems = [];
    private readonly List<ChapterLevelItem> _levelItems = [];
    private Button _btnNext = null!, _btnPrevious = null!;
    private Scroll _hss = null!;
    private Row _chapterLayout = null!, _levelLayout = null!;
    private LevelPath _lineRenderer = null!;
    private ChapterItem? _selectedChapter;
    private CancellationTokenSource? _chapterUnlockCancellation;
    /// <summary>
    /// In the first two, -1 means none: no level shown yet, no chapter waiting for its lock to
    /// open. _build numbers the runs of PlaceLevels, so that an older one notices a newer.
    /// </summary>
    private int _lastDisplayedCurrentLevel = -1, _pendingUnlockedChapter = -1, _build;
    private bool _isPreparingLevelScroll;

    /// <summary>Whether the way lies still.</summary>
    public bool IsLevelScrollSettled => !_isPreparingLevelScroll && !_hss.Moving;

    private IReadOnlyList<LevelData> Levels => _campaign?.Levels ?? [];

    /// <summary>The button of a level, null where another chapter is shown.</summary>
    public Button? GetLevelButton(int levelIndex) => _levelItems.Find(item => item.LevelIndex == levelIndex)?.SelectButton;

    /// <summary>Brings a level into the middle, from whichever chapter.</summary>
    public async Task ScrollToTutorialLevelAsync(int levelIndex, CancellationToken token)
    {
        if (GetLevelButton(levelIndex) is null) ShowChapter(levelIndex / LevelsPerChapter);
        await Frames.Until(() => IsLevelScrollSettled, token);
        // Still missing when the index lies outside the tale, or when another chapter was opened
        // during the wait.
        if (_levelItems.Find(item => item.LevelIndex == levelIndex) is not { } item) return;
        OnLevelSelected(item);
        await _hss.Center(Element.Of(item.Object)!, SlideTime).With(token);
    }

    /// <summary>
    /// Both arguments count levels from 0. A before of -1 stands for a map that wasn't showing this
    /// tale, a chosen of -1 for no earlier choice.
    /// </summary>
    private void ShowChapters(int before, int chosen)
    {
        CancelChapterUnlock();
        var now = CurrentLevel;
        // Rounds up, so a last chapter that isn't full counts too: with 10 levels to a chapter, 21
        // levels give (21 + 9) / 10 = 3.
        var count = (Levels.Count + LevelsPerChapter - 1) / LevelsPerChapter;
        var way = MapReturn.Of(before, chosen, now, Levels.Count);
        _chapterItems.Clear();
        _chapterLayout.Fill<ChapterItem, int>(Enumerable.Range(0, count), (item, index) =>
        {
            // A chapter is open once its first level is reached. The one about to be unlocked is
            // open by that rule, but keeps its lock until PlayChapterUnlockAsync takes it off.
            item.SetItemData(index, isLocked: index * LevelsPerChapter > now || (way.Unlocks && index == way.Chapter + 1), chapter => ShowChapter(chapter.Index));
            _chapterItems.Add(item);
        });
        _lastDisplayedCurrentLevel = now;
        // A tale without levels has no chapter to select, and the next line would index an empty
        // list.
        if (count == 0) return;
        SelectChapter(_chapterItems[way.Chapter], way.Level, way.From, way.Glides);
        // The tale ends here if the last visit still had a level to win. Without such a visit, the
        // last battle result decides. Arrive comes after SelectChapter, which has already marked
        // the way as unsettled, so Arrive really waits for it.
        Arrive(way.Unlocks ? way.Chapter + 1 : -1, now, endsTale: now >= Levels.Count && (before >= 0 ? before < Levels.Count : IsLastVictory)).Go();
    }

    /// <summary>First the map shows what is new on it; whatever else there is to celebrate comes after.</summary>
    private async Task Arrive(int unlocked, int now, bool endsTale)
    {
        var token = Showing;
        if (unlocked >= 0)
        {
            _pendingUnlockedChapter = unlocked;
            _chapterUnlockCancellation = CancellationTokenSource.CreateLinkedTokenSource(token);
            // Returns normally too when the player interrupts it by choosing a chapter; the rest
            // of the arrival then still takes place.
            await PlayChapterUnlockAsync(_chapterItems[unlocked], now, _chapterUnlockCancellation);
        }
        await Frames.Until(() => IsLevelScrollSettled, token);
        if (endsTale && await IsDrawnOn(token)) return;
        _visit.Greet();
        await WarnOfHardFight(token);
    }

    /// <summary>Whoever went into that battle from home hasn't been here before it.</summary>
    private bool IsLastVictory => UserLevelResult.Instance is { HasResult: true, IsReplay: false, LevelIndex: var won } && won == Levels.Count - 1;

    /// <summary>After a tale's last chief: the next one is open, and the player is asked once whether he wants to go there.</summary>
    private async Task<bool> IsDrawnOn(CancellationToken token)
    {
        // NextTale is checked first, so IsNews isn't asked while there is nowhere to go.
        if (NextTale is not { } next || !OverlayScreen.Instance.IsNews($"{CampaignId} is over")) return false;
        await WaitUntilStartAnimCompleted();
        var goes = false;
        var notice = NoticePopUp.Instance.Confirmation(DynamicTexts.GetText("TaleOver").WithParams(_campaign!.ShortTitle, DynamicTexts.GetText<CampaignData>(next.Id, "$_Title")),
            () => goes = true, confirmText: DynamicTexts.GetText("TaleOver_Go"), cancelText: DynamicTexts.GetText("TaleOver_Stay"));
        // Leaving the page closes the notice, which ends the wait below; the check after it then
        // stops the method before it can navigate.
        await using var _ = token.Register(notice.Close);
        await notice.Closed;
        token.ThrowIfCancellationRequested();
        if (goes) await NavigationController.Instance.NavigateToViewAsync(UIViewName.ChapterPage, next);
        return goes;
    }

    private async Task PlayChapterUnlockAsync(ChapterItem next, int now, CancellationTokenSource cancellation)
    {
        try
        {
            await WaitUntilStartAnimCompleted();
            await Clock.Frame.Delay(PauseBeforeUnlock, cancellation.Token);
            Sounds.Instance.Play("gate");
            await Clock.Frame.Delay(GateBeforeUnlock, cancellation.Token);
            await next.PlayUnlockAsync(cancellation.Token);
            // Cleared only when the lock is gone. If the page is disabled before that, the number
            // stays, and Init reads it to choose the newly reached level.
            _pendingUnlockedChapter = -1;
            SelectChapter(next, now, now, glides: false);
        }
        catch (OperationCanceledException) when (this.Alive())
        {
            // The player went on by himself.
        }
        finally
        {
            // CancelChapterUnlock may have emptied the field, or a later unlocking put its own
            // source there; that one must not be wiped out.
            if (_chapterUnlockCancellation == cancellation) _chapterUnlockCancellation = null;
            cancellation.Dispose();
        }
    }

    private void CancelChapterUnlock()
    {
        // The lock is taken off here because the unlocking may still be in one of its pauses,
        // before PlayUnlockAsync, whose own clean-up would hide it, has begun.
        if (_pendingUnlockedChapter >= 0 && _pendingUnlockedChapter < _chapterItems.Count) _chapterItems[_pendingUnlockedChapter].HideLock();
        _chapterUnlockCancellation?.Cancel();
        _chapterUnlockCancellation = null;
    }

    /// <summary>The next tale, once it is open.</summary>
    private CampaignData? NextTale => LevelCollection.Instance.Campaigns is { } tales && tales.At(tales.IndexOf(_campaign!) + 1) is { IsPreview: false } next && next.IsUnlocked() ? next : null;

    /// <summary>Behind the last chapter begins the next tale.</summary>
    private void ShowNextChapter()
    {
        if (_selectedChapter?.Index == _chapterItems.Count - 1 && NextTale is { } next) NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, next);
        else ShowChapter((_selectedChapter?.Index ?? -1) + 1);
    }

    /// <summary>
    /// Without a chosen chapter this asks for -1, which ShowChapter turns down.
    /// </summary>
    private void ShowPreviousChapter() => ShowChapter((_selectedChapter?.Index ?? 0) - 1);

    /// <summary>The player looks at another chapter.</summary>
    private void ShowChapter(int index)
    {
        if (index < 0 || index >= _chapterItems.Count) return;
        // Must come before the reset below, as it finds the lock to hide by
        // _pendingUnlockedChapter.
        CancelChapterUnlock();
        _pendingUnlockedChapter = -1;
        // The way starts at the chapter's first level and glides to the current one if that lies
        // in this chapter; otherwise the first is chosen and nothing glides.
        SelectChapter(_chapterItems[index], CurrentLevel, index * LevelsPerChapter, glides: true);
    }

    private void SelectChapter(ChapterItem chapter, int level, int from, bool glides)
    {
        foreach (var item in _chapterItems) item.SetSelected(item == chapter);
        _selectedChapter = chapter;
        _btnPrevious.Usable = chapter.Index > 0;
        _btnNext.Usable = chapter.Index < _chapterItems.Count - 1 || NextTale is not null;
        _backgroundTrans.Art = ArtOf(chapter.Index);
        ShowLevels(chapter.Index, level, from, glides);
    }

    private string ArtOf(int chapter)
    {
        var landscapes = ContentCollections.Instance.CampaignLandscapes.GetValueOrDefault(_campaign!.Id) ?? [MapCollection.Instance.MapData[0].Art];
        // Chapters beyond the last landscape reuse it: with three landscapes, chapter index 5
        // takes index 2.
        return landscapes[Math.Min(chapter, landscapes.Count - 1)];
    }

    private void ShowLevels(int chapter, int chosen, int from, bool glides)
    {
        var start = chapter * LevelsPerChapter;
        var now = CurrentLevel;
        var profile = LevelPathProfile.Of(chapter);
        _levelItems.Clear();
        _levelLayout.Fill<ChapterLevelItem, int>(Enumerable.Range(start, Math.Min(LevelsPerChapter, Levels.Count - start)), (item, index) =>
        {
            item.SetItemData(_campaign!.Id, Levels[index], index, now, profile.At(index - start), OnLevelSelected);
            _levelItems.Add(item);
        });
        // No item matches when the chosen level lies in another chapter, or when the tale is won
        // and the current level equals Levels.Count.
        var target = _levelItems.Find(item => item.LevelIndex == chosen) ?? _levelItems[0];
        OnLevelSelected(target);
        PlaceLevels(_levelItems[Math.Clamp(from - start, 0, _levelItems.Count - 1)], target, glides).Go();
    }

    private async Task PlaceLevels(ChapterLevelItem from, ChapterLevelItem to, bool glides)
    {
        // Each call makes the earlier ones stale. A stale run returns without touching
        // _isPreparingLevelScroll, because the newer run still needs it and clears it itself.
        var build = ++_build;
        _isPreparingLevelScroll = true;
        // Only what is seen has a place.
        await Frames.After(FrameStage.Layout, Showing);
        if (build != _build) return;
        _hss.Center(Element.Of(from.Object)!, 0).Finish();
        _backgroundTrans.Way = _hss.Position;
        var open = _levelItems.Where(item => item.LevelIndex <= _lastDisplayedCurrentLevel).ToArray();
        // The items stand in rising order, so the open ones come first and skipping as many leaves
        // exactly the locked ones.
        _lineRenderer.Set([.. open.Select(item => item.GetLinePoint())], [.. _levelItems.Skip(open.Length).Select(item => item.GetLinePoint())]);
        if (glides && from != to)
        {
            await WaitUntilStartAnimCompleted();
            if (build != _build) return;
            // Not awaited: from here on _hss.Moving tells that the way isn't settled, and the flag
            // can go.
            _ = _hss.Center(Element.Of(to.Object)!, SlideTime);
        }
        _isPreparingLevelScroll = false;
    }
}
