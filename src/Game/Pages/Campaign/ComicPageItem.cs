using System.Numerics;
using Cowbell.Game.Net.Entry;
using SkiaSharp;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>A page of a story. Its panels come one after the other, and then what is said in them.</summary>
public sealed class ComicPageItem : Component
{
    private const double BetweenPanels = 0.4, BeforeSpeech = 0.3, PopTime = 0.26;

    /// <summary>The bubbles were drawn around Persian words; others are longer.</summary>
    private const float SizeOfOtherLanguages = 0.64f, SoundSizeOfOtherLanguages = 0.74f;

    // Of a sound's letters: their outline, and how far they stand out of the paper.
    private const float SoundOutline = 0.15f, DepthX = -0.06f, DepthY = 0.13f;

    private readonly List<(SceneObject Thing, double At)> _parts = [];
    private Box _drawing = null!;
    private Label _txtCaption = null!;

    public bool Played { get; private set; }

    public void SetItemData(ComicPageData page)
    {
        foreach (var (thing, _) in _parts) thing.Destroy();
        _parts.Clear();
        Played = false;
        // Nobody sees an empty sheet below the one that is told.
        Object.Opacity = 0;
        var isMirrored = LocalizationConfig.Instance.Language != Language.Persian;
        var size = isMirrored ? SizeOfOtherLanguages : 1;
        _txtCaption.Text = page.Caption is { } key ? DynamicTexts.Read(key) : "";
        for (var panel = 1; PictureIndex.Default.Has($"{page.Art}/panel-{panel}"); panel++)
        {
            var speeches = page.Speeches.Where(speech => speech.Panel == panel).ToArray();
            // Read from the left, all panels change places. Where several speak, they do so too, and are heard in the right order;
            // all others stay as they were drawn, for whoever sleeps has letters painted over him.
            var stays = isMirrored && speeches.Select(static speech => speech.X).Distinct().Count() < 2;
            var drawing = new Prop { Flip = stays, Art = $"{page.Art}/panel-{panel}", Pivot = new SKPoint(Middle.X, Middle.Y) };
            Add(panel, 0, new SceneObject($"panel-{panel}", _drawing.Object)).Add(drawing);
            var edges = drawing.Sprite!.Frame;
            foreach (var sound in page.Sounds.Where(sound => sound.Panel == panel)) AddSound(sound, stays ? edges.Left + edges.Right - sound.X : sound.X, isMirrored);
            foreach (var speech in speeches)
                Add(panel, BeforeSpeech, new SceneObject("speech", _drawing.Object)).Add(new Label
                {
                    Text = DynamicTexts.Read(speech.Text), Font = new Font(TextFont.Heading, speech.Size * size), LineHeight = 1, Align = new Align(0.5f, 0.5f),
                    X = (stays ? edges.Left + edges.Right - speech.X : speech.X) - Middle.X, Y = speech.Y - Middle.Y,
                });
        }
    }

    private static Vector2 Middle => new(700, 500);

    public void Play()
    {
        Played = true;
        this.Tween(static (item, opacity) => item.Object.Opacity = opacity, 0, 1, PopTime);
        foreach (var (thing, at) in _parts)
        {
            if (thing.Get<Prop>() != null) Sounds.Instance.Play("card-draw", new() { Delay = at });
            this.Tween((_, share) => (thing.Opacity, thing.Scale) = (Math.Min(1, share * 1.5f), new Vector2(0.94f + 0.06f * share)), 0, 1, PopTime, Ease.BackOut).After(at);
        }
    }

    /// <summary>It comes with its picture; its right end is the higher one in every language.</summary>
    private void AddSound(ComicSoundData sound, float x, bool isMirrored)
    {
        var (size, angle) = isMirrored ? (sound.Size * SoundSizeOfOtherLanguages, -sound.Angle) : (sound.Size, sound.Angle);
        var place = Add(sound.Panel, 0, new SceneObject("sound", _drawing.Object));
        (place.Position, place.Angle) = (new Vector2(x, sound.Y) - Middle, angle);
        var ink = Stage.Views.Style.HueOf("plum");
        foreach (var depth in (float[])[1, 0.5f, 0])
            new SceneObject("letters", place).Add(new Label
            {
                Text = DynamicTexts.Read(sound.Text), Font = new Font(TextFont.Heading, size), LineHeight = 1, Align = new Align(0.5f, 0.5f), Outline = SoundOutline,
                X = DepthX * depth * size, Y = DepthY * depth * size, Color = depth > 0 ? ink : new Hue(SKColor.Parse(sound.Color)),
            });
    }

    private SceneObject Add(int panel, double later, SceneObject thing)
    {
        thing.Opacity = 0;
        _parts.Add((thing, (panel - 1) * BetweenPanels + later));
        return thing;
    }
}
