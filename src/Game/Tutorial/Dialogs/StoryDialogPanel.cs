using System.Numerics;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A line of the story: the speaker himself, his name and what he says, across the lower edge of the screen.</summary>
public sealed class StoryDialogPanel : DialogPanel
{
    private const double TalkTime = 2;
    private const float CompactWidth = 1040;

    private Box _panel = null!;
    private Box _imgCharacter = null!;
    private Box _characterSkeleton = null!;
    private Label _txtCharacterName = null!;
    private Label _txtText = null!;

    protected override Element Bubble => _panel;

    public override void SetUp(DialogMessageData data)
    {
        base.SetUp(data);
        _txtText.Text = data.Message;
        SetCharacterName(data.CharacterId);
        if (data.UseCompactStoryLayout) SetCompactStoryLayout();
        if (data.ReverseScale) SetReversedTextLayout();
        LoadCharacter(data).Go();
    }

    private void SetCompactStoryLayout() => _panel.Width = CompactWidth;

    // Whoever stands on the right in the battle speaks from there.
    private void SetReversedTextLayout()
    {
        (_imgCharacter.Left, _imgCharacter.Right) = (null, _imgCharacter.Left);
        (_txtCharacterName.Left, _txtCharacterName.Right) = (null, _txtCharacterName.Left);
        _characterSkeleton.Object.Scale = new Vector2(-1, 1);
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
        figure.Begin("Talk");
        await Clock.Game.Delay(TalkTime, Lifetime);
        figure.Begin("Idle");
    }
}
