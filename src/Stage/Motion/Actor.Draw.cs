using System.Numerics;
using SkiaSharp;

namespace Cowbell;

// What of it is seen, and drawing it: one call for the whole figure.
public sealed partial class Actor
{
    /// <summary>Of its own size, a picture in somebody's hand is so large in his drawing.</summary>
    public const float SpriteScale = 0.8f;

    private const float FlashTime = 0.16f;
    private static readonly SKSamplingOptions _smooth = new(SKFilterMode.Linear);

    // One pair of brushes for all figures that a thread draws.
    [ThreadStatic] private static SKPaint? _brush, _veil;

    private readonly BodyPart[] _parts;
    private readonly bool[] _wears;
    private readonly bool[] _shows;
    private readonly Slot[] _slots;
    private readonly SKRect[] _sources;
    private readonly SKRotationScaleMatrix[] _transforms;
    private readonly Matrix3x2[] _seen = new Matrix3x2[Skeleton.Count + 1];
    private Matrix3x2 _seenFrame;
    private (float X, float Y, float Width, float Height) _seenShadow;
    private Sheet? _sheet;
    private Paper? _paper;
    private float _flash, _shone, _seenLight;
    private Veiled? _faded, _glazed;
    private Action<Sheet>? _drawBody, _drawGlazed;

    private struct Slot
    {
        public bool Off;
        public string? Choice;
        public Sprite? Sprite;
    }

    /// <summary>Its parts as pixels; without them nothing is drawn.</summary>
    public BodyAtlas? Atlas { get; set; }

    /// <summary>The graphics card in which it may keep pictures of itself until <see cref="Release"/>; null where there is none.</summary>
    internal GRContext? Graphics { get; set; }

    /// <summary>What appears in its hand where a motion says `item`: a potion, a gift.</summary>
    public Sprite? Held { get; set; }

    /// <summary>It stays drawn as it was until something of it has moved by more pixels than this.</summary>
    public float Patience { get; set; }

    /// <summary>Gives back what it has in the graphics card; on the drawing thread.</summary>
    internal void Release()
    {
        Atlas = null;
        Forget(ref _faded);
        Forget(ref _glazed);
    }

    /// <summary>Lights up for a moment, as when a blow lands.</summary>
    public void Flash() => _flash = 1;

    /// <summary>Changes all its colours, for somebody who isn't to be recognized yet.</summary>
    public SKColorFilter? Filter { get; set; }

    /// <summary>Another look for all of it, and how far it has taken over: 0 not at all, 1 completely.</summary>
    public Glaze? Glaze { get; set; }

    /// <inheritdoc cref="Glaze"/>
    public float Glazed { get; set; }

    /// <summary>Shows or hides a slot, whatever its motion says. A hidden weapon flies somewhere else.</summary>
    public void Show(string slot, bool visible)
    {
        if (Find(slot) is { } i) _slots[i].Off = !visible;
        _posed = false;
    }

    /// <summary>Puts another picture in a slot's place; null brings its own back. It hangs by its upper edge from the slot's joint.</summary>
    public void Replace(string slot, Sprite? sprite)
    {
        if (Find(slot) is { } i) _slots[i].Sprite = sprite;
        _posed = false;
    }

    /// <summary>Chooses one of a slot's own drawings (`weapon`, `rocket`); null is the usual one.</summary>
    public void Choose(string slot, string? drawing)
    {
        if (Find(slot) is { } i) _slots[i].Choice = Species.Offers(i, drawing) ? drawing : null;
        _posed = false;
    }

    /// <summary>Wears a skin: every slot that has a drawing of that name takes it, the others keep their usual one.</summary>
    public void SetSkin(string skinName)
    {
        foreach (var slot in Species.Slots) Choose(slot, skinName);
    }

    /// <summary>A slot as a picture of its own, to be thrown: hide it here, and show that from <see cref="PlaceOf(Bone)"/> on.</summary>
    public LoosePart Loose(string slot) =>
        new(this, [.. Enumerable.Range(0, _parts.Length).Where(i => _parts[i].Slot == slot && _parts[i].Value == 0 && IsChosen(i))]);

    /// <summary>Draws it with its shadow on a canvas that is no part of a scene.</summary>
    [Kept("Tests compare an animal with its drawing.")]
    public void Draw(SKCanvas canvas)
    {
        (_paper ??= new Paper(canvas)).Use(canvas, null);
        Draw(_paper);
    }

    /// <inheritdoc cref="Draw(SKCanvas)"/>
    public void Draw(Paper paper)
    {
        var m = paper.TotalMatrix;
        _sheet ??= new Sheet();
        _sheet.Canvas = paper;
        _sheet.Matrix = new Matrix3x2(m.ScaleX, m.SkewY, m.SkewX, m.ScaleY, m.TransX, m.TransY);
        DrawShadow(_sheet);
        Draw(_sheet);
    }

    /// <summary>Draws it where it stands. Nothing is allocated.</summary>
    public void Draw(Sheet sheet)
    {
        Settle(sheet);
        var alpha = Math.Clamp(_pose[Channel.Alpha], 0, 1) * sheet.Alpha;
        if (Atlas is null || alpha == 0 || !sheet.Sees(Bounds)) return;
        var glazed = Glaze is null ? 0 : Math.Clamp(Glazed, 0, 1);
        if (glazed < 1) Draw(sheet, alpha * (1 - glazed), null);
        if (glazed > 0) Draw(sheet, alpha * glazed, Glaze);
        // Whoever is whole again needs no picture.
        if (glazed == 1 || glazed == 0 && alpha >= 1) Forget(ref _faded);
        if (glazed == 0) Forget(ref _glazed);
    }

    private void Draw(Sheet sheet, float alpha, Glaze? glaze)
    {
        if (alpha >= 1 && glaze is null)
        {
            DrawBody(sheet);
            return;
        }
        // Parts that are clear one by one would shine through each other.
        _veil ??= new SKPaint { IsAntialias = true };
        _veil.Color = SKColors.White.WithAlpha((byte)(alpha * 255));
        var (canvas, whole) = (sheet.Canvas, sheet.Canvas.Save());
        _veil.ColorFilter = glaze?.Colors;
        canvas.Tell(glaze?.Colors.Handle ?? 0);
        ref var veiled = ref glaze is null ? ref _faded : ref _glazed;
        if (Graphics is null || !(veiled ??= new Veiled()).Draw(sheet, Graphics, Bounds, _veil, glaze is null ? _drawBody ??= DrawBody : _drawGlazed ??= DrawGlazed))
        {
            canvas.SaveLayer(Bounds, _veil);
            _veil.ColorFilter = null;
            if (glaze is null) DrawBody(sheet);
            else DrawGlazed(sheet);
        }
        _veil.ColorFilter = null;
        canvas.RestoreToCount(whole);
        if (glaze != Glaze.Xray) return;
        var matrix = Sheet.ToSkia(_seenFrame);
        canvas.Save();
        canvas.Concat(in matrix);
        DrawBones(canvas);
        canvas.RestoreToCount(whole);
    }

    private void DrawGlazed(Sheet sheet)
    {
        DrawBody(sheet);
        Glaze?.Light(sheet.Canvas, _seenLight);
    }

    private void DrawBody(Sheet sheet)
    {
        var (atlas, paint) = (Atlas!, _brush ??= new SKPaint());
        var (canvas, given, above) = (sheet.Canvas, sheet.Alpha, sheet.Matrix);
        var filter = Filter ?? Tints.Lit(_flash);
        paint.ColorFilter = filter;
        canvas.Tell(filter?.Handle ?? 0);
        var layer = canvas.Save();
        var matrix = Sheet.ToSkia(_seenFrame);
        canvas.Concat(in matrix);
        (sheet.Alpha, sheet.Matrix) = (1, _seenFrame * above);
        var from = 0;
        for (var i = 0; i < _parts.Length; i++)
        {
            var slot = Species.SlotOf[i];
            if (i > 0 && Species.SlotOf[i - 1] == slot || SpriteIn(slot, _parts[i]) is not { } sprite) continue;
            DrawParts(canvas, paint, atlas, from, i);
            DrawSprite(sheet, _parts[i].Bone, sprite, filter);
            from = i;
        }
        DrawParts(canvas, paint, atlas, from, _parts.Length);
        canvas.RestoreToCount(layer);
        (sheet.Alpha, sheet.Matrix) = (given, above);
    }

    /// <summary>Its shadow on the ground, below its trunk; a team's shadows are drawn before its figures.</summary>
    public void DrawShadow(Sheet sheet)
    {
        Settle(sheet);
        _veil ??= new SKPaint { IsAntialias = true };
        _veil.Color = new SKColor(0x4B, 0x2A, 0x4F, (byte)(61 * sheet.Alpha * Math.Clamp(_pose[Channel.Alpha], 0, 1)));
        sheet.Canvas.DrawOval(_seenShadow.X, _seenShadow.Y, _seenShadow.Width, _seenShadow.Height, _veil);
    }

    // Whoever merely breathes moves by less than a pixel in a frame.
    private void Settle(Sheet sheet)
    {
        Pose();
        var frame = Frame;
        if (Patience == 0) _seenLight = _shone;
        if (Patience > 0 && !HasMoved(frame, Patience / sheet.Density)) return;
        for (var bone = 0; bone < _seen.Length; bone++) _seen[bone] = _posture[(Bone)bone];
        _seenFrame = frame;
        var here = Here;
        var size = here.Scale * Species.Anatomy.Scale;
        var (hip, head) = (PlaceOf(Bone.Hip).X, PlaceOf(Bone.Head).X);
        // It stays on the ground and shrinks below who jumps.
        var near = 1 / (1 + Math.Max(0, -_pose[Channel.RootY]) / 300);
        _seenShadow = ((hip + head) / 2 - 14 * size, here.Feet.Y, (150 * size + MathF.Abs(head - hip) / 4) * near, 20 * size * near);
    }

    private bool HasMoved(in Matrix3x2 frame, float least)
    {
        for (var i = 0; i < _parts.Length; i++)
        {
            if (!_shows[i]) continue;
            var bone = _parts[i].Bone;
            var way = _posture[bone] * frame - _seen[(int)bone] * _seenFrame;
            foreach (var corner in _parts[i].Hull)
                if (Vector2.Transform(corner, way).LengthSquared() > least * least) return true;
        }
        return false;
    }

    // All slots go into one call; whatever doesn't show is drawn as a clear pixel, so that the arrays never change their length.
    private void DrawParts(Paper canvas, SKPaint paint, BodyAtlas atlas, int from, int to)
    {
        for (var i = 0; i < _parts.Length; i++)
        {
            ref readonly var m = ref _seen[(int)_parts[i].Bone];
            if (i < from || i >= to || !_shows[i])
            {
                _sources[i] = SKRect.Create(1, 1);
                _transforms[i] = new SKRotationScaleMatrix(0.01f, 0, 0, -200);
                continue;
            }
            var corner = Vector2.Transform(atlas.Origins[i], m);
            _sources[i] = atlas.Sources[i];
            _transforms[i] = new SKRotationScaleMatrix(m.M11 / atlas.Density, m.M12 / atlas.Density, corner.X, corner.Y);
        }
        canvas.DrawAtlas(atlas.Image, _sources, _transforms, null, _smooth, paint);
    }

    private void DrawSprite(Sheet sheet, Bone bone, Sprite sprite, SKColorFilter? filter)
    {
        var above = sheet.Matrix;
        var matrix = Sheet.ToSkia(_seen[(int)bone]);
        var joint = Species.Joint(bone);
        var (width, height) = (sprite.Size.Width * SpriteScale, sprite.Size.Height * SpriteScale);
        sheet.Canvas.Save();
        sheet.Canvas.Concat(in matrix);
        sheet.Matrix = _seen[(int)bone] * above;
        sprite.Draw(sheet, SKRect.Create(joint.X - width / 2, joint.Y, width, height), filter);
        sheet.Matrix = above;
        sheet.Canvas.Restore();
    }

    private Sprite? SpriteIn(int slot, BodyPart part)
    {
        if (_slots[slot].Off) return null;
        if (part.Feature != Feature.Weapon) return _slots[slot].Sprite;
        return _guise[Feature.Weapon] switch { Guise.Hidden => null, Guise.Held => Held ?? _slots[slot].Sprite, _ => _slots[slot].Sprite };
    }

    // Decides which parts are worn and, of those, which are seen.
    private void Dress()
    {
        for (var i = 0; i < _parts.Length; i++)
        {
            var part = _parts[i];
            ref readonly var slot = ref _slots[Species.SlotOf[i]];
            var wanted = _guise[part.Feature];
            // Its own rocket may be the thing that a motion takes out.
            if (part.Feature == Feature.Weapon && wanted == Guise.Held && slot.Choice != null && Held == null) wanted = 0;
            _wears[i] = !slot.Off && slot.Sprite == null && IsChosen(i);
            _shows[i] = _wears[i] && part.Value == wanted;
        }
    }

    private bool IsChosen(int part) =>
        _slots[Species.SlotOf[part]].Choice is { } choice ? _parts[part].Choice == choice : _parts[part].Usual;

    private static void Forget(ref Veiled? picture)
    {
        picture?.Dispose();
        picture = null;
    }

    private void Fade(float seconds) => (_flash, _shone) = (Math.Max(0, _flash - seconds / FlashTime), _shone + seconds);

    private int? Find(string slot) => Species.Slots.IndexOf(slot) is var i and >= 0 ? i : null;
}
