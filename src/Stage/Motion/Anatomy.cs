using System.IO.Compression;
using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>What a character's drawing says about its body: joints, soles, places and pictures. Baked from its file, read by the game.</summary>
public sealed record Anatomy
{
    private const int Format = 1;

    public required string Name { get; init; }

    /// <summary>Small animals are drawn large and shown smaller.</summary>
    public float Scale { get; init; } = 1;

    /// <summary>The weapon hangs straight down, whatever the hand does.</summary>
    public bool WeaponHangs { get; init; }

    /// <summary>By bone, in units of the drawing; 0 on the ground, y down.</summary>
    public required Vector2[] Joints { get; init; }

    public Sole SoleNear { get; init; }
    public Sole SoleFar { get; init; }

    public required IReadOnlyList<Anchor> Anchors { get; init; }

    /// <summary>In drawing order.</summary>
    public required IReadOnlyList<BodyPart> Parts { get; init; }

    /// <summary>The two ends of a foot's lowest edge, about which it tilts.</summary>
    public readonly record struct Sole(Vector2 Back, Vector2 Front);

    /// <summary>A named place that moves with a bone: where shots leave, where blows land.</summary>
    public sealed record Anchor(string Name, Bone Bone, Vector2 Place);

    [Kept("The baker is compiled with this file, and writes.")]
    public void Write(Stream stream)
    {
        using var to = new BinaryWriter(new DeflateStream(stream, CompressionLevel.Optimal, leaveOpen: true));
        to.Write(Format);
        to.Write(Name);
        to.Write(Scale);
        to.Write(WeaponHangs);
        foreach (var joint in Joints) Write(to, joint);
        foreach (var end in new[] { SoleNear.Back, SoleNear.Front, SoleFar.Back, SoleFar.Front }) Write(to, end);
        to.Write(Anchors.Count);
        foreach (var anchor in Anchors)
        {
            to.Write(anchor.Name);
            to.Write((byte)anchor.Bone);
            Write(to, anchor.Place);
        }
        to.Write(Parts.Count);
        foreach (var part in Parts)
        {
            to.Write(part.Slot);
            to.Write((byte)part.Bone);
            to.Write((byte)part.Feature);
            to.Write(part.Value);
            to.Write(part.Choice);
            to.Write(part.Usual);
            to.Write(part.Off);
            Write(to, part.Bounds);
            to.Write(part.Hull.Length);
            foreach (var corner in part.Hull) Write(to, corner);
            to.Write(part.Picture.Length);
            to.Write(part.Picture);
        }
    }

    public static Anatomy Read(Stream stream)
    {
        using var from = new BinaryReader(new DeflateStream(stream, CompressionMode.Decompress, leaveOpen: true));
        if (from.ReadInt32() is var format && format != Format)
            throw new InvalidDataException($"Expected a character baked in format {Format}, found {format}; build src/Bake again.");
        return new Anatomy
        {
            Name = from.ReadString(),
            Scale = from.ReadSingle(),
            WeaponHangs = from.ReadBoolean(),
            Joints = ReadPoints(from, (int)Bone.Root + 1),
            SoleNear = new Sole(ReadPoint(from), ReadPoint(from)),
            SoleFar = new Sole(ReadPoint(from), ReadPoint(from)),
            Anchors = ReadAll(from, () => new Anchor(from.ReadString(), (Bone)from.ReadByte(), ReadPoint(from))),
            Parts = ReadAll(from, () => new BodyPart(
                from.ReadString(), (Bone)from.ReadByte(), (Feature)from.ReadByte(), from.ReadByte(), from.ReadString(), from.ReadBoolean(), from.ReadBoolean(),
                ReadRect(from), ReadPoints(from, from.ReadInt32()), from.ReadBytes(from.ReadInt32()))),
        };
    }

    private static void Write(BinaryWriter to, Vector2 point)
    {
        to.Write(point.X);
        to.Write(point.Y);
    }

    private static void Write(BinaryWriter to, SKRect rect)
    {
        Write(to, new Vector2(rect.Left, rect.Top));
        Write(to, new Vector2(rect.Right, rect.Bottom));
    }

    private static Vector2 ReadPoint(BinaryReader from) => new(from.ReadSingle(), from.ReadSingle());

    private static SKRect ReadRect(BinaryReader from) => new(from.ReadSingle(), from.ReadSingle(), from.ReadSingle(), from.ReadSingle());

    private static Vector2[] ReadPoints(BinaryReader from, int count) => [.. Enumerable.Range(0, count).Select(_ => ReadPoint(from))];

    private static T[] ReadAll<T>(BinaryReader from, Func<T> read) => [.. Enumerable.Range(0, from.ReadInt32()).Select(_ => read())];
}

/// <summary>
/// One picture of a body. It shows while its feature has its value, and where its slot (`weapon`) has several drawings (`rocket`), only the chosen one;
/// with none chosen, the usual ones. `Off`: not to be seen until the game asks for it.
/// </summary>
public sealed record BodyPart(
    string Slot, Bone Bone, Feature Feature, byte Value, string Choice, bool Usual, bool Off, SKRect Bounds, Vector2[] Hull, byte[] Picture);
