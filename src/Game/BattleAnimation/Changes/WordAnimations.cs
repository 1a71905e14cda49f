using System.Globalization;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>What is said at the great moments of a level: before it begins, when the first one falls, at its end.</summary>
public sealed class DialogAnimation : AnimationHandler<DialogChange>
{
    /// <summary>Where the player holds the cards, a line waits for his tap; who lets them play may be away.</summary>
    private const float Settling = 5, Waiting = 25, ReadingALetter = 0.16f;

    private const double BodyLeaves = 0.2;

    public override ChangeType Type => ChangeType.Dialog;

    protected override async Task Show(GameplayView view, DialogChange change)
    {
        if (change.Trigger != LogicDialogTrigger.LevelTrigger) return;
        if (change.LevelTrigger is LevelDialogTrigger.FinishBattleWin or LevelDialogTrigger.FinishBattleLose) Pause.Instance.Begin();
        try
        {
            if (change.LevelTrigger == LevelDialogTrigger.FirstDeath) MournFirst(view, change);
            else if (!view.GameplayData.IsHistoryReplay && !view.Kind.KnowsWords(view.GameplayData, change.LevelTrigger))
            {
                await ShowLevelDialog(view, change.LevelTrigger);
                view.Kind.WordsHeard(view.GameplayData, change.LevelTrigger);
            }
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            // A battle without its opening words is still a battle.
            view.Stage.Report(error);
        }
        if (change.LevelTrigger != LevelDialogTrigger.PreStartBattle) return;
        await DialogController.Instance.Silence(view.Lifetime);
        await view.UIController.PlayEnterAnimation();
        view.TutorialController.SetIsReady();
    }

    // The battle doesn't stop for the first who falls. Where the level has no words for it, one of his friends has.
    private static void MournFirst(GameplayView view, DialogChange change)
    {
        var fallen = change.Parent is DamageChange { TargetId: var id } ? view.GetCharacter(id) : null;
        if (view.FindDialogsWithTrigger(LevelDialogTrigger.FirstDeath)?.Dialogs is { Length: > 0 } lines)
        {
            foreach (var line in lines)
                if (FindSpeaker(view, line) is { } speaker && speaker != fallen) speaker.ShowTimedBattleDialog(line);
            return;
        }
        var friends = view.Characters.FindAll(one => one != fallen && one.OwnerId == fallen?.OwnerId && one is { IsDead: false, Ready: true });
        if (friends.Count > 0) friends[view.GetLogicRandom().Next(friends.Count)].Answer(CharacterDialogTrigger.FriendFalls).Go();
    }

    private static async Task ShowLevelDialog(GameplayView view, LevelDialogTrigger trigger)
    {
        if (view.FindDialogsWithTrigger(trigger)?.Dialogs is not { Length: > 0 } lines) return;
        // Whoever has won wants to see it.
        var hasWon = trigger == LevelDialogTrigger.FinishBattleWin;
        // What winners call out passes by itself, and so does all that is said after a talk: one tap, then they are silent, and he fights. All lines
        // of a row end the same way, for whoever has tapped one away taps at the next, too.
        var passes = hasWon || (Pause.Instance.HasListened && !view.Kind.IsFirstLesson(view.GameplayData));
        foreach (var line in lines)
        {
            // The battle may have gone while the last line was read.
            view.Lifetime.ThrowIfCancellationRequested();
            using var calm = view.PauseSpeedForDialogue();
            // Nobody is there twice: who still stands on the field speaks from there, and whoever speaks large doesn't lie there, too.
            if (trigger != LevelDialogTrigger.PreStartBattle && FindSpeaker(view, line) is { } speaker)
            {
                if (await SpeakFromBoard(view, speaker, line, dims: !hasWon, passes)) continue;
                return;
            }
            // Whose friends have won while he lies there leaves his words to one of them.
            if (hasWon && !line.IsOpponent && view.GetCharacter(line.CharacterId ?? "", isOpponent: false) is not null && FindStandIn(view, lines) is { } friend)
            {
                if (await SpeakFromBoard(view, friend, line, dims: false, passes)) continue;
                return;
            }
            foreach (var fallen in view.Characters)
                if (fallen.IsDead && fallen.Data.Id == line.CharacterId) fallen.Vanish(BodyLeaves, isNow: true);
            // The winners stand on the left, and the right is free.
            if (!await ShowDialogTask(new DialogMessageData(line) { Type = DialogType.StoryDialog, HighlightBackground = !hasWon, ReverseScale = DialogController.IsReversedFor(line.IsOpponent || hasWon) }, view, passes)) return;
        }
    }

    private static GameplayCharacter? FindSpeaker(GameplayView view, CharacterDialogData line) =>
        view.GetCharacter(line.CharacterId ?? "", line.IsOpponent) is { IsDead: false } speaker ? speaker : null;

    /// <summary>One of the player's who still stands; if he can, somebody who doesn't answer himself.</summary>
    private static GameplayCharacter? FindStandIn(GameplayView view, CharacterDialogData[] lines) =>
        view.GetPlayerCharacters().Where(static friend => !friend.IsDead).MinBy(friend => Array.Exists(lines, line => !line.IsOpponent && line.CharacterId == friend.Data.Id));

    private static async Task<bool> SpeakFromBoard(GameplayView view, GameplayCharacter speaker, CharacterDialogData line, bool dims, bool passes)
    {
        var dimmed = view.TutorialController.HighlightPanel.Object;
        dimmed.Shown = dims;
        speaker.SetLayerOnTop();
        speaker.PlayAnimation(AnimationType.Talk).Go();
        try
        {
            return await ShowDialogTask(speaker.Speak(line), view, passes);
        }
        finally
        {
            speaker.SetDefaultLayer();
            dimmed.Shown = false;
        }
    }

    /// <summary>Whoever has read a line goes on with a tap; so the others have all the time that a slow reader needs.</summary>
    /// <param name="passes">It goes by itself once it can be read.</param>
    /// <returns>False when the player has tapped away what would have passed by itself.</returns>
    private static async Task<bool> ShowDialogTask(DialogMessageData data, GameplayView view, bool passes)
    {
        var token = view.Lifetime;
        (data.Singleton, data.AsksForTap) = (true, !passes);
        if (passes) data.Duration = (float)DialogController.TimeToRead(data.Message);
        else data.Duration = Math.Max(data.Duration, (view.IsAutoPlay(view.PlayerId) ? Settling : Waiting) + data.Message.Length * ReadingALetter);
        using var reading = CancellationTokenSource.CreateLinkedTokenSource(token);
        using var dialog = DialogController.Instance.ShowDialog(data);
        HighlightController.Instance.SetSkipPanelActive(true, isNeeded: !passes);
        try
        {
            var shown = dialog.ShowTask();
            var isRead = await Task.WhenAny(shown, HighlightController.Instance.OnSkipAsync(reading.Token)) == shown;
            // Whoever closes the game meanwhile hasn't heard it.
            token.ThrowIfCancellationRequested();
            Pause.Instance.Listen();
            return isRead || !passes;
        }
        finally
        {
            reading.Cancel();
            HighlightController.TryGetInstance?.SetSkipPanelActive(false);
        }
    }
}

/// <summary>A short text over somebody or over the field.</summary>
public sealed class MessageAnimation : AnimationHandler<MessageChange>
{
    private const double WastedTurn = 2;

    private static readonly Dictionary<ToastColor, string> _colors = new() { [ToastColor.Green] = "leaf.light", [ToastColor.Red] = "pomegranate.light", [ToastColor.Orange] = "saffron" };

    /// <summary>They answer the player: why somebody else is aimed at, or why nothing happened to him.</summary>
    private static readonly HashSet<string> _answers = ["TauntToast", "StealthToast"];

    /// <summary>A card hasn't done what it is for.</summary>
    private static readonly HashSet<string> _unexpected = ["ResistToast", "HealBlockToast", "DeathProof"];

    private const string FullHealth = "FullHealthToast";

    public override ChangeType Type => ChangeType.Message;

    protected override Task Play(GameplayView view, MessageChange change)
    {
        using (change.MarkPlaying()) Tell(view, change);
        PlaySubChanges(view, change).Go();
        return Task.CompletedTask;
    }

    private static void Tell(GameplayView view, MessageChange change)
    {
        if (string.IsNullOrEmpty(change.Message)) return;
        // What only the other side did wrong is nobody's business here.
        if (change.TargetId is null && change.PlayerId.Id >= 1 && change.PlayerId != view.PlayerId) return;
        // Where he has fallen nobody lies any more.
        var held = change.Message is "BlockToast" or "DeflectToast" ? change.Parent as DamageChange : null;
        var text = held is not null ? WriteBlock(change, held) : DynamicTexts.Read(change.Message).WithParam(change.Message == "StaysDownToast" && change.TargetId is { } down ? view.GetCharacter(down)?.Data.Name ?? "" : change.Value);
        if (change is { Message: "CriticalHitToast", TargetId: { } struck })
        {
            if (view.GetCharacter(struck) is not { } victim || (change.Parent is DamageChange blow && !DamageAnimation.IsNotable(victim, blow))) return;
            victim.Hud.Explain(text, view.Stage.Views.Style.HueOf("saffron"));
            victim.Show("critical", "critical");
        }
        else if (change.TargetId is { } told)
        {
            // A blow into the air is read where it should have landed: over whoever strikes it would look as if he had been missed.
            var id = change is { Message: "MissToast", Parent: PlayCardChange play } ? FindMissed(view, play)?.CharacterId ?? told : told;
            var hue = view.Stage.Views.Style.HueOf(_colors[change.Color]);
            if (change.Message == FullHealth)
            {
                view.GetCharacter(id)?.Show("healing", "heal");
                // What is given to all needs no answer from each.
                if (IsForSeveral(change)) return;
            }
            if (_answers.Contains(change.Message)) view.GetCharacter(id)?.Hud.ShowAnswer(text, hue);
            else if (change.Message == FullHealth) view.GetCharacter(id)?.Hud.TellWhole(text, hue);
            else if (change.Message is "DodgeToast" or "MissToast") view.GetCharacter(id)?.Hud.TellDodge(text, hue, isHitToo: change.Parent is DamageChange missed && DamageAnimation.FindSeries(missed).Any(static blow => !blow.IsDodged));
            else if (change.Message == "StaysDownToast") view.GetCharacter(id)?.Hud.TellOfFallen(text, hue);
            else if (change.Message is "BlockToast" or "DeflectToast") view.GetCharacter(id)?.Hud.TellBlock(text, view.Stage.Views.Style.HueOf("turquoise.light"), isWhole: held is not null && DamageAnimation.FindSeries(held).All(static blow => blow.Damage == 0));
            else if (IsRefusedWithBlow(change, out var refused)) view.GetCharacter(id)?.Hud.ShowRefused(refused);
            else if (_unexpected.Contains(change.Message)) view.GetCharacter(id)?.Hud.TellUntouched(text, hue);
            else view.GetCharacter(id)?.ShowToast(text, hue);
            if (view.GetCharacter(id) is { } lucky) LuckHint.TellOnce(lucky, change.Message, text, isSure: change.SubChanges.Any(static below => below is StatusChange { StatusType: StatusType.Evade }));
        }
        else view.UIController.ShowError(change.Message == "NotEnoughManaError" && view.GetCard(change.CardId) is { MissingMana: > 0 and var drops } ? DynamicTexts.GetText("Gameplay_CardLacksDrops").WithParam(drops) : text, isHeard: change.Message != "NotEnoughManaError");
        if (change.Message == "NotEnoughManaError") view.GetCard(change.CardId)?.ShowLowManaEffect();
        else if (change.Message == "AngerTriggerError") view.UIController.ShowLowAngerEffect(change.PlayerId);
    }

    // Of several blows one reads how much was held back of all so far, as their number says what came through.
    private static string WriteBlock(MessageChange change, DamageChange blow)
    {
        var series = DamageAnimation.FindSeries(blow).ToArray();
        // What his shield has caught did get through.
        if (Array.TrueForAll(series, static one => one.Damage == 0 && !one.SubChanges.Any(static below => below is StatusChange { StatusType: StatusType.Shield }))) return DynamicTexts.GetText("FullBlockToast");
        var held = series.Take(Array.IndexOf(series, blow) + 1).SelectMany(static one => one.GetSubChangesOfType<MessageChange>(recursive: false))
            .Where(static one => one.Message is "BlockToast" or "DeflectToast").Sum(static one => int.Parse(one.Value, CultureInfo.InvariantCulture));
        return DynamicTexts.Read(change.Message).WithParam(held.ToString(CultureInfo.InvariantCulture));
    }

    // Whoever is confused hits somebody else than he has chosen: then it is one of those before whom he stands.
    private static GameplayCharacter? FindMissed(GameplayView view, PlayCardChange play)
    {
        if (view.GetCharacter(play.CasterId) is not { } striker) return null;
        var foes = CardPlay.MeantBy(view, striker, play).FindAll(one => one.OwnerId != striker.OwnerId);
        return foes.Find(one => one.CharacterId == play.TargetId) ?? foes.FirstOrDefault();
    }

    // What the blow has done is told over his body already: a third line there would hide him.
    private static bool IsRefusedWithBlow(MessageChange change, out StatusType refused) =>
        Enum.TryParse(change.Value, out refused) && change.Message == "ResistToast" && StatusCollection.GetMetadata(refused) is { Hidden: false }
        && (change.Parent is DamageChange || change.Parent?.SubChanges.Any(other => other is DamageChange { IsDodged: false } blow && blow.TargetId == change.TargetId) == true);

    private static bool IsForSeveral(MessageChange change) =>
        change.Parent?.SubChanges.Any(other => other is HealChange heal && heal.TargetId != change.TargetId || other is MessageChange { Message: FullHealth } also && also.TargetId != change.TargetId) == true;

    // A wasted turn is seen for a moment before the next one begins. Until then nobody else moves.
    private static async Task PlaySubChanges(GameplayView view, MessageChange change)
    {
        if (change.SubChanges.Count == 0) return;
        using var showing = view.MarkUnderAnim();
        if (change.Message == "TurnWaste") await Clock.Game.Delay(WastedTurn, view.Lifetime);
        await PlayInParallel(view, change.SubChanges);
    }
}
