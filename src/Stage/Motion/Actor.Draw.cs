using System.Numerics;
using SkiaSharp;

namespace Cowbell;

// What of it is seen, and drawing it: one call for the whole figure.
public sealed partial class Actor
{
    /// <summary>Of its own size, a picture in somebody's hand is so large in his drawing.</summary>
    public const float SpriteScale = 0.8f;

    private const float FlashTime = 0.16f;
    private static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);

    // One pair of brushes for all figures that a thread draws.
    [ThreadStatic] private static SKPaint? brush, veil;

    private readonly BodyPart[] parts;
    private readonly bool[] wears;
    private readonly bool[] shows;
    private readonly Slot[] slots;
    private readonly SKRect[] sources;
    private readonly SKRotationScaleMatrix[] transforms;
    private SKColor[]? tints;
    private Sheet? loose;
    private Look look;
    private float flash;

    private struct Slot
    {
        public bool Off;
        public string? Choice;
        public Sprite? Sprite;
        public SKColor Tint;
    }

    /// <summary>Its parts as pixels; without them nothing is drawn.</summary>
    public BodyAtlas? Atlas { get; set; }

    /// <summary>What appears in its hand where a motion says `item`: a potion, a gift.</summary>
    public Sprite? Held { get; set; }

    /// <summary>Grey for who is out of the game, ice for who is frozen: he keeps his pose, though his motions and their markers go on.</summary>
    public Look Look
    {
        get => look;
        set
        {
            if (look == value) return;
            // Who thaws gets from his stiff pose into whatever he is doing by now.
            if (look == Look.Frozen)
            {
                pose.CopyTo(before, 0);
                age = 0;
            }
            look = value;
            posed = still = false;
        }
    }

    /// <summary>Lights up for a moment, as when a blow lands.</summary>
    public void Flash() => flash = 1;

    /// <summary>Shows or hides a slot, whatever its motion says. A hidden weapon flies somewhere else.</summary>
    public void Show(string slot, bool visible)
    {
        if (Find(slot) is { } i) slots[i].Off = !visible;
        posed = false;
    }

    /// <summary>Puts another picture in a slot's place; null brings its own back. It hangs by its upper edge from the slot's joint.</summary>
    public void Replace(string slot, Sprite? sprite)
    {
        if (Find(slot) is { } i) slots[i].Sprite = sprite;
        posed = false;
    }

    /// <summary>Chooses one of a slot's own drawings (`weapon`, `rocket`); null is the usual one.</summary>
    public void Choose(string slot, string? drawing)
    {
        if (Find(slot) is { } i) slots[i].Choice = Species.Offers(i, drawing) ? drawing : null;
        posed = false;
    }

    /// <summary>Wears a skin: every slot that has a drawing of that name takes it, the others keep their usual one.</summary>
    public void Wear(string skin)
    {
        foreach (var slot in Species.Slots) Choose(slot, skin);
    }

    /// <summary>A slot as a picture of its own, to be thrown: hide it here, and show that from <see cref="PlaceOf(Bone)"/> on.</summary>
    public LoosePart Loose(string slot) =>
        new(this, [.. Enumerable.Range(0, parts.Length).Where(i => parts[i].Slot == slot && parts[i].Value == 0 && IsChosen(i))]);

    /// <summary>Colours a slot; white leaves it as drawn, and its alpha makes it fade.</summary>
    public void Tint(string slot, SKColor colour)
    {
        if (Find(slot) is { } i) slots[i].Tint = colour;
    }

    /// <summary>Draws it with its shadow on a canvas that is no part of a scene.</summary>
    public void Draw(SKCanvas canvas)
    {
        var m = canvas.TotalMatrix;
        loose ??= new Sheet();
        loose.Canvas = canvas;
        loose.Matrix = new Matrix3x2(m.ScaleX, m.SkewY, m.SkewX, m.ScaleY, m.TransX, m.TransY);
        DrawShadow(loose);
        Draw(loose);
    }

    /// <summary>Draws it where it stands. Nothing is allocated.</summary>
    public void Draw(Sheet sheet)
    {
        Pose();
        var alpha = Math.Clamp(pose[Channel.Alpha], 0, 1) * sheet.Alpha;
        if (Atlas is not { } atlas || alpha == 0 || !sheet.Sees(Bounds)) return;
        var paint = brush ??= new SKPaint();
        paint.ColorFilter = Looks.FilterFor(Look, flash);
        var (canvas, given, above) = (sheet.Canvas, sheet.Alpha, sheet.Matrix);
        var whole = canvas.Save();
        if (alpha < 1)
        {
            // Parts that are clear one by one would shine through each other.
            veil ??= new SKPaint { IsAntialias = true };
            veil.Color = SKColors.White.WithAlpha((byte)(alpha * 255));
            canvas.SaveLayer(Bounds, veil);
        }
        var frame = Frame;
        var matrix = Sheet.ToSkia(frame);
        canvas.Concat(in matrix);
        (sheet.Alpha, sheet.Matrix) = (1, frame * above);
        var from = 0;
        for (var i = 0; i < parts.Length; i++)
        {
            var slot = Species.SlotOf[i];
            if (i > 0 && Species.SlotOf[i - 1] == slot || SpriteIn(slot, parts[i]) is not { } sprite) continue;
            DrawParts(canvas, paint, atlas, from, i);
            DrawSprite(sheet, parts[i].Bone, sprite, paint.ColorFilter);
            from = i;
        }
        DrawParts(canvas, paint, atlas, from, parts.Length);
        canvas.RestoreToCount(whole);
        (sheet.Alpha, sheet.Matrix) = (given, above);
    }

    /// <summary>Its shadow on the ground, below its trunk; a team's shadows are drawn before its figures.</summary>
    public void DrawShadow(Sheet sheet)
    {
        var here = Here;
        var size = here.Scale * Species.Anatomy.Scale;
        var (hip, head) = (PlaceOf(Bone.Hip).X, PlaceOf(Bone.Head).X);
        var near = 1 / (1 + Height / (300 * size));
        veil ??= new SKPaint { IsAntialias = true };
        veil.Color = new SKColor(0x4B, 0x2A, 0x4F, (byte)(61 * sheet.Alpha * Math.Clamp(pose[Channel.Alpha], 0, 1)));
        sheet.Canvas.DrawOval((hip + head) / 2 + (FacesLeft ? 14 : -14) * size, here.Feet.Y, (150 * size + MathF.Abs(head - hip) / 4) * near, 20 * size * near, veil);
    }

    // All slots go into one call; whatever doesn't show is drawn as a clear pixel, so that the arrays never change their length.
    private void DrawParts(SKCanvas canvas, SKPaint paint, BodyAtlas atlas, int from, int to)
    {
        var tinted = false;
        for (var i = 0; i < parts.Length; i++)
        {
            ref readonly var m = ref posture[parts[i].Bone];
            if (i < from || i >= to || !shows[i])
            {
                sources[i] = SKRect.Create(1, 1);
                transforms[i] = new SKRotationScaleMatrix(0.01f, 0, 0, -200);
                continue;
            }
            var corner = Vector2.Transform(atlas.Origins[i], m);
            sources[i] = atlas.Sources[i];
            transforms[i] = new SKRotationScaleMatrix(m.M11 / atlas.Density, m.M12 / atlas.Density, corner.X, corner.Y);
            tinted |= slots[Species.SlotOf[i]].Tint != SKColors.White;
        }
        if (!tinted)
        {
            canvas.DrawAtlas(atlas.Image, sources, transforms, smooth, paint);
            return;
        }
        tints ??= new SKColor[parts.Length];
        for (var i = 0; i < parts.Length; i++) tints[i] = slots[Species.SlotOf[i]].Tint;
        canvas.DrawAtlas(atlas.Image, sources, transforms, tints, SKBlendMode.Modulate, smooth, paint);
    }

    private void DrawSprite(Sheet sheet, Bone bone, Sprite sprite, SKColorFilter? filter)
    {
        var above = sheet.Matrix;
        var matrix = Sheet.ToSkia(posture[bone]);
        var joint = Species.Joint(bone);
        var (width, height) = (sprite.Size.Width * SpriteScale, sprite.Size.Height * SpriteScale);
        sheet.Canvas.Save();
        sheet.Canvas.Concat(in matrix);
        sheet.Matrix = posture[bone] * above;
        sprite.Draw(sheet, SKRect.Create(joint.X - width / 2, joint.Y, width, height), filter);
        sheet.Matrix = above;
        sheet.Canvas.Restore();
    }

    private Sprite? SpriteIn(int slot, BodyPart part)
    {
        if (slots[slot].Off) return null;
        if (part.Feature != Feature.Weapon) return slots[slot].Sprite;
        return guise[Feature.Weapon] switch { Guise.Hidden => null, Guise.Held => Held ?? slots[slot].Sprite, _ => slots[slot].Sprite };
    }

    // Decides which parts are worn and, of those, which are seen.
    private void Dress()
    {
        for (var i = 0; i < parts.Length; i++)
        {
            var part = parts[i];
            ref readonly var slot = ref slots[Species.SlotOf[i]];
            var wanted = guise[part.Feature];
            // Its own rocket may be the thing that a motion takes out.
            if (part.Feature == Feature.Weapon && wanted == Guise.Held && slot.Choice != null && Held == null) wanted = 0;
            wears[i] = !slot.Off && slot.Sprite == null && IsChosen(i);
            shows[i] = wears[i] && part.Value == wanted;
        }
    }

    private bool IsChosen(int part) =>
        slots[Species.SlotOf[part]].Choice is { } choice ? parts[part].Choice == choice : parts[part].Usual;

    private void Fade(float seconds) => flash = Math.Max(0, flash - seconds / FlashTime);

    private bool IsOffInDrawing(int slot) => Array.TrueForAll(parts, part => part.Slot != Species.Slots[slot] || part.Off);

    private int? Find(string slot) => Species.Slots.IndexOf(slot) is var i and >= 0 ? i : null;
}
