using SkiaSharp;

namespace Cowbell;

/// <summary>Something that can be shown: a baked <see cref="Picture"/>, or a <see cref="Cowbell.Texture"/> from outside.</summary>
public abstract class Sprite : IDisposable
{
    /// <summary>Its own size in units, known before anything is loaded.</summary>
    public SKSize Size => Frame.Size;

    /// <summary>The rectangle that it fills in its drawing.</summary>
    public abstract SKRect Frame { get; }

    /// <summary>The point in its drawing around which it turns and grows.</summary>
    public abstract SKPoint Origin { get; }

    /// <summary>False once it has been given back; nothing is drawn any more.</summary>
    public bool Alive { get; private set; } = true;

    /// <summary>Its pixels.</summary>
    public abstract Texture Texture { get; }

    /// <summary>The same for another user, who shows it in a size of his own and gives it back himself.</summary>
    public abstract Sprite Another();

    /// <summary>Draws it so that its size fills a rectangle. Opacity comes from the sheet, colours change through a <see cref="Tints"/> filter.</summary>
    public abstract void Draw(Sheet sheet, SKRect target, SKColorFilter? filter = null, bool flip = false);

    /// <summary>Gives it back; nobody else's is touched.</summary>
    public void Dispose()
    {
        if (!Alive)
            return;
        Alive = false;
        Release();
        GC.SuppressFinalize(this);
    }

    protected abstract void Release();
}
