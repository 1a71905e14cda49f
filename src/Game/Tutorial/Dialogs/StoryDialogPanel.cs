using System.Numerics;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A line of the story: the speaker himself, his name and what he says, across the lower edge of the screen.</summary>
public sealed class StoryDialogPanel : DialogPanel
{
    private const double TalkTime = 2, LongestWait = 1;

    /// <summary>Drawn, and yet not seen.</summary>
    private const float Unseen = 0.005f;
    private const float CompactWidth = 1040, LessonWidth = 829;
    /// <summary>So far into the panel some reach with their hand, and less far those who look at the left.</summary>
    private const float Hand = 210, LeftHand = 176, Margin = 44;
    /// <summary>The plate with the speaker's name hangs so far into the panel.</summary>
    private const float BelowName = 42;
    /// <summary>So much of a mere line belongs to the speaker's head.</summary>
    private const float Head = 168, HeadScale = 0.48f, LineMargin = 34;
    /// <summary>A flat line: how wide and high it is, and how far its words and the page's edge keep away from its own edges.</summary>
    private const float FlatWidth = 1020, FlatHeight = 100, FlatMargin = 16, FlatSide = 60, FlatBottom = 8;
    /// <summary>What says that a tap goes on stands below the words, where their lines begin.</summary>
    private const float AboveSign = 74;

    private Box _panel = null!;
    private Box _imgCharacter = null!;
    private Box _characterSkeleton = null!;
    private Label _txtCharacterName = null!;
    private Label _txtText = null!, _txtGoOn = null!;

    public override Element Bubble => _panel;

    public override void SetUp(DialogMessageData data)
    {
        base.SetUp(data);
        _txtText.Text = data.Message;
        _txtGoOn.Object.Shown = data.AsksForTap;
        if (data.AsksForTap) _txtText.Bottom = AboveSign;
        SetCharacterName(data.CharacterId);
        if (data.Type == DialogType.TutorialStoryDialog) SetLessonLayout();
        else if (data.UseCompactStoryLayout) SetCompactStoryLayout();
        if (data.ReverseScale) SetReversedTextLayout();
        LoadCharacter(data).Go();
    }

    /// <summary>On a slow machine his words stood there before him.</summary>
    protected override async Task WaitForSpeaker()
    {
        if (Data.CharacterId is null) return;
        var limit = Clock.Real.Now + Clock.Ticks(LongestWait);
        // Only what was drawn once asks for its pixels.
        _panel.Object.Opacity = Unseen;
        await Frames.After(FrameStage.Draw, Lifetime);
        await Frames.Until(() => Figures.Instance.Coming == 0 || Clock.Real.Now > limit, Lifetime);
    }

    // Low on the left, so that what is spoken of stays in sight. Where others stand already it is only a line with the speaker's head.
    private void SetLessonLayout()
    {
        (_txtText.Font, _txtText.Align, _txtCharacterName.Left) = (_txtText.Font with { Size = 40 }, new Align(Data is { UseCompactStoryLayout: true, AsksForTap: false } ? 0.5f : 1, 0.5f), 60);
        if (Data.UseCompactStoryLayout)
        {
            // Left of whatever button stands in the middle of the page.
            var below = Data.AsksForTap ? AboveSign : 18;
            _txtText.Font = _txtText.Font with { Size = 38 };
            var head = Data.CharacterId is null ? LineMargin : Head;
            (_panel.Left, _panel.Bottom, _panel.Width, _panel.Height) = (24, Data.Bottom, Data.LineWidth, 120);
            (_txtText.Left, _txtText.Right, _txtText.Top, _txtText.Bottom) = (head, LineMargin, BelowName, below);
            _panel.Height = Math.Max(120, _txtText.SizeWithin(Data.LineWidth - head - LineMargin).Y + BelowName + below + 4);
            if (Data.Top is { } top) (_panel.Top, _panel.Bottom) = (top, null);
            (_txtGoOn.Right, _txtCharacterName.Left) = (LineMargin, head);
            if (Data.IsFlat) Flatten(head);
            _imgCharacter.Object.Index = int.MaxValue;
            (_imgCharacter.Left, _imgCharacter.Bottom, _imgCharacter.Width, _imgCharacter.Height) = (8, 8, Head - 12, 190);
            (_characterSkeleton.Left, _characterSkeleton.Bottom, _characterSkeleton.Object.Scale) = (52, -103, new Vector2(HeadScale));
            return;
        }
        var width = Break(_txtText, LessonWidth - Hand - Margin);
        (_txtText.Left, _txtText.Right, _txtText.Top, _txtText.Bottom) = (LessonWidth - Margin - width, Margin, BelowName, 58);
        // Three lines need more room than two.
        (_panel.Left, _panel.Bottom, _panel.Width, _panel.Height) = (391, 24, LessonWidth, Math.Max(228, _txtText.SizeWithin(width).Y + BelowName + 58 + 4));
        (_txtGoOn.Right, _txtGoOn.Bottom, _txtCharacterName.Left) = (Margin, 20, 140);
        // His whole face is seen, and his hand wherever it points.
        _imgCharacter.Object.Index = int.MaxValue;
        (_imgCharacter.Left, _imgCharacter.Bottom, _imgCharacter.Width, _imgCharacter.Height) = (-590, -24, 900, 620);
    }

    // In one line, where it fits. Who speaks is seen beside it.
    private void Flatten(float head)
    {
        var words = _txtText.SizeWithin(FlatWidth - head - FlatSide);
        (_txtText.Right, _txtText.Top, _txtText.Bottom, _txtCharacterName.Object.Shown) = (FlatSide, FlatMargin, FlatMargin, false);
        (_panel.Width, _panel.Height, _panel.Bottom) = (words.X + head + FlatSide + 4, Math.Max(FlatHeight, words.Y + 2 * FlatMargin), FlatBottom);
        if (Data.FlatPlace is { } place) (_panel.Left, _panel.Bottom) = (place.X, place.Y);
    }

    private void SetCompactStoryLayout() => _panel.Width = CompactWidth;

    // Whoever stands on the right in the battle speaks from there.
    private void SetReversedTextLayout()
    {
        if (Data.Type == DialogType.TutorialStoryDialog)
        {
            (_panel.Left, _panel.Right) = (null, _panel.Left);
            if (Data.UseCompactStoryLayout) (_txtText.Left, _txtText.Right, _txtGoOn.Right) = (_txtText.Right, _txtText.Left, _txtText.Left);
            else
            {
                (_txtText.Left, _txtText.Right) = (_txtText.Left + Margin - LeftHand, LeftHand);
                _txtGoOn.Right = LeftHand;
            }
        }
        (_imgCharacter.Left, _imgCharacter.Right) = (null, _imgCharacter.Left);
        (_txtCharacterName.Left, _txtCharacterName.Right) = (null, _txtCharacterName.Left);
        (_characterSkeleton.Left, _characterSkeleton.Right) = (null, _characterSkeleton.Left);
        _characterSkeleton.Object.Scale *= new Vector2(-1, 1);
    }

    private void SetCharacterName(string? characterId)
    {
        var name = characterId is null ? "" : CharacterCollection.Instance.GetCharacter(characterId)?.Name ?? DynamicTexts.Instance.GetText($"{characterId}_Name", "");
        _txtCharacterName.Text = name;
        _txtCharacterName.Object.Shown = name.Length > 0;
    }

    // He talks for a while and then listens to himself.
    private async Task LoadCharacter(DialogMessageData data)
    {
        _imgCharacter.Object.Shown = data.CharacterId != null;
        if (data.CharacterId is null) return;
        var figure = _characterSkeleton.Object.Add(new Figure { Character = data.CharacterId, Shadow = false });
        figure.Actor.Attends = true;
        figure.Begin("Talk");
        await Clock.Game.Delay(TalkTime, Lifetime);
        figure.Begin("Idle");
    }
}
