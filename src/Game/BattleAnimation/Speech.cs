using System.Numerics;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Levels;
using SkiaSharp;

namespace Cowbell.Game.BattleAnimation;

/// <summary>What fighters say in passing.</summary>
public static class Speech
{
    /// <summary>After a line so many cards are played before the next one.</summary>
    private const int Silence = 4;

    /// <summary>The first seconds belong to the number of a blow; for so long after them the next turn waits for what is said of it.</summary>
    private const double NumberSeen = 0.6, Heard = 0.8;

    // Of a fighter, in his own units.
    private const float HalfWidth = 130, Height = 540, HalfFace = 80, Chin = 300;

    /// <summary>Says one of his own lines for a moment, if he has one and feels like it. Nobody waits for him.</summary>
    /// <param name="cardId">The card that he plays, for lines that belong to it.</param>
    /// <param name="meant">For whom the card is: his bubble hides none of them.</param>
    /// <returns>Whether he speaks now.</returns>
    public static bool Say(this GameplayCharacter character, CharacterDialogTrigger trigger, string? cardId = null, Func<List<GameplayCharacter>>? meant = null)
    {
        if (character.Dead) return false;
        if (!DialogController.Instance.Speaks(character.DialogTrans)) return FindLine(character, trigger, cardId) is { } line && character.ShowTimedBattleDialog(line, FindPlaces()).IsValid();
        DialogController.Instance.Spare(character.DialogTrans, FindPlaces());
        return true;

        SKRect[] FindPlaces() => [.. (meant?.Invoke() ?? []).Where(one => one != character).Select(PlaceOnScreen)];
    }

    /// <summary>
    /// Says what he has to say of a blow once its number has been seen, and the next turn waits for a moment. When that has begun it is too late:
    /// it would be taken for a part of it. In a fast battle there is no time for it.
    /// </summary>
    public static async Task Answer(this GameplayCharacter character, CharacterDialogTrigger trigger)
    {
        var view = character.View;
        var turn = view.TurnCharacterId;
        if (view.Pace > 1) return;
        await Clock.Game.Delay(NumberSeen, view.Lifetime);
        if (view.TurnCharacterId == turn && (trigger == CharacterDialogTrigger.Death || !character.IsDead) && character.Say(trigger)) view.LastSight = Clock.Game.Now + Clock.Ticks(Heard - Spectacle.LeastSeen);
    }

    /// <summary>Says a line while the battle goes on, unless somebody else is talking.</summary>
    /// <param name="meant">For whom it is, where it would rather not be said than hide something; null for what belongs to the tale.</param>
    public static DialogHandle ShowTimedBattleDialog(this GameplayCharacter character, DialogData line, IReadOnlyList<SKRect>? meant = null)
    {
        var words = character.Speak(line);
        (words.IsTimedGameplay, words.IgnoreIfAnotherDialogExist, words.IsOptional) = (true, true, meant is not null);
        words.Spares = [.. words.Spares, .. FindActors(character), .. meant ?? []];
        var handle = DialogController.Instance.ShowDialog(words);
        if (handle.IsValid()) GiveWay(character).Go();
        return handle;
    }

    /// <summary>A line of his, over his bars, beside his head or at his feet, or over him where he lies: where it hides nothing of the battle.</summary>
    public static DialogMessageData Speak(this GameplayCharacter character, DialogData line) => new(line)
    {
        Target = character.DialogTrans, Frame = FrameOf(character), FollowTarget = true,
        ReverseScale = DialogController.IsReversedFor(!character.Slot.IsPlayerSlot), Spares = [.. BattleWords.FindPlaces(character.View)],
    };

    // What comes of a blow counts more than what is said meanwhile, and so does whoever waits there for the next one. As long as he speaks one sees who it is, also if he has no part in it.
    private static async Task GiveWay(GameplayCharacter speaker)
    {
        speaker.Speaks = true;
        try
        {
            for (; DialogController.Instance.Speaks(speaker.DialogTrans); await Frames.Next(speaker.View.Lifetime))
                DialogController.Instance.Spare(speaker.DialogTrans, [.. BattleWords.FindWords(speaker.View), .. speaker.View.Characters.Where(one => one is { Waits: true, IsInDanger: true } && one != speaker).Select(BodyOnScreen)]);
        }
        finally { speaker.Speaks = false; }
    }

    // Who acts, who is hit, and who has fallen by it, each as he stands or lies there.
    private static IEnumerable<SKRect> FindActors(GameplayCharacter speaker) =>
        speaker.View.Characters.Where(one => one != speaker && one is { IsAside: false, Object.Shown: true }).Select(BodyOnScreen);

    // What his bubble hangs on: his head with the bars over it, if they are seen. Who has fallen speaks where he lies.
    private static SKRect FrameOf(GameplayCharacter character)
    {
        if (character.Hud.HP < 1) return BodyOnScreen(character);
        var body = OnScreen(character.Object, new SKRect(-HalfFace, character.Figure.Actor.Top * character.Figure.Object.Scale.Y, HalfFace, 0));
        return character.Bars.Object.Opacity > 0 ? SKRect.Union(body, BattleWords.FindBars(character)) : body;
    }

    /// <summary>Everything that is drawn of him, as he stands or lies just now, in pixels of the window.</summary>
    public static SKRect BodyOnScreen(this GameplayCharacter character) => OnScreen(character.Figure.Object, character.Figure.Actor.Bounds);

    /// <summary>In pixels of the window.</summary>
    public static SKRect FaceOnScreen(this GameplayCharacter character) => PlaceOf(character, HalfFace, Chin);

    /// <summary>From his feet to the top of his head, in pixels of the window.</summary>
    public static SKRect PlaceOnScreen(this GameplayCharacter character) => PlaceOf(character);

    // From his feet, or from his chin, to the top of his head, where he stands just now.
    private static SKRect PlaceOf(GameplayCharacter character, float halfWidth = HalfWidth, float low = 0) => OnScreen(character.Object, new SKRect(-halfWidth, -Height, halfWidth, -low));

    private static SKRect OnScreen(SceneObject thing, SKRect place)
    {
        var (start, end) = (Vector2.Transform(new Vector2(place.Left, place.Top), thing.ToScreen), Vector2.Transform(new Vector2(place.Right, place.Bottom), thing.ToScreen));
        return new SKRect(start.X, start.Y, end.X, end.Y).Standardized;
    }

    private static DialogData? FindLine(GameplayCharacter character, CharacterDialogTrigger trigger, string? cardId)
    {
        var line = character.Data.Dialogs?.Find(line => line.Trigger == trigger && (string.IsNullOrEmpty(line.CardId) || line.CardId == cardId))?.Dialog;
        if (line?.CanShow() != true || character.View.ActionNo < character.View.SilentUntil) return null;
        character.View.SilentUntil = character.View.ActionNo + Silence;
        return line;
    }
}
