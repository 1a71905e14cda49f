/*
 * Turns a clip into samples that are added onto the mixer's output, block by block. Start sets the
 * state for a new sound; Play then cuts each block into pieces at the frames where the delay, the
 * fade or the countdown to a stop runs out. Add renders one such piece, copying samples or drawing
 * a curve between them, and moves the place on by the pitch. End clears the clip, and by that
 * SoundMixer.Play finds the voice idle and may start it again.
 */
namespace Cowbell;

/// <summary>Plays one clip at a time; used again and again. Everything in it belongs to whoever holds the mixer's lock.</summary>
internal sealed class SoundVoice
{
    private SoundBus _bus = null!;
    private Ramp _fade;
    /// <summary>
    /// Both count output frames down, whatever the pitch. _stopIn is above 0 only while a stop is
    /// pending.
    /// </summary>
    private int _wait, _stopIn;
    private double _stopFade;
    /// <summary>
    /// In frames of the clip, with a fraction when the pitch isn't 1.
    /// </summary>
    private double _place;
    /// <summary>
    /// The gains that the last block ended with, from which the next one glides on.
    /// </summary>
    private float _left, _right;
    private bool _fresh;

    /// <summary>Null while it is idle.</summary>
    public SoundClip? Clip { get; private set; }

    /// <summary>Counts up whenever a sound ends, so that old handles know that theirs is over.</summary>
    public int Turn { get; private set; }

    public float Volume { get; set; }

    public float Pitch { get; set; }

    /// <summary>−1 left, 1 right.</summary>
    public float Pan { get; set; }

    /// <summary>What distance leaves of the volume.</summary>
    public float Nearness { get; set; }

    public bool Loop { get; set; }

    public bool HasBegun => _wait == 0;

    /// <summary>Seconds into the clip.</summary>
    public double Place => _place / SoundClip.Rate;

    public void Start(SoundClip clip, SoundBus on, in SoundOptions options)
    {
        _bus = on;
        _wait = (int)(options.Delay * SoundClip.Rate);
        _stopIn = -1;
        Volume = options.Volume ?? 1;
        Pan = options.Pan;
        // Low is enough: Sounds.Play has already drawn one pitch and set both ends to it.
        Pitch = options.Pitch?.Low ?? 1;
        Nearness = 1;
        _fade = new Ramp(0);
        _fade.To(1, options.FadeIn ?? (clip.Loops ? 0.1 : 0));
        Load(clip, options.From);
        Loop = options.Loop ?? clip.Loops;
    }

    /// <summary>Puts another clip in place of the one that plays.</summary>
    public void Load(SoundClip clip, double from)
    {
        Clip = clip;
        // Rounded to a whole frame, since AddPlain can't start between two. A start beyond the end
        // wraps: second 12 of a 10 s clip is second 2.
        _place = Math.Round(from * SoundClip.Rate) % clip.Frames;
        _fresh = true;
    }

    public void Stop(double seconds, double after)
    {
        _stopIn = (int)(after * SoundClip.Rate);
        _stopFade = seconds;
        if (_stopIn == 0) BeginToStop();
    }

    /// <summary>Adds the next frames to the output; with an empty one, only time passes.</summary>
    public void Play(Span<float> output, int frames)
    {
        var (fullLeft, fullRight) = Gains();
        // A new clip takes its gains at once instead of gliding from those of the sound before.
        // This holds through the delay, as the flag falls only when a piece is added.
        if (_fresh) (_left, _right) = (fullLeft, fullRight);
        var (fromLeft, fromRight) = (_left, _right);
        for (var at = 0; at < frames && Clip != null;)
        {
            var count = frames - at;
            // No piece may run past an event. With 100 frames to wait, a block of 256 becomes 100
            // unheard frames and a piece of 156.
            if (_stopIn > 0) count = Math.Min(count, _stopIn);
            if (_wait > 0) count = Math.Min(count, _wait);
            else if (_fade.Left > 0) count = Math.Min(count, _fade.Left);

            if (_wait > 0) _wait -= count;
            else
            {
                // Volume and pan glide over the block, so that no change of theirs clicks.
                var level = _fade.Value;
                _fade.Advance(count);
                var (before, after) = ((float)at / frames, (float)(at + count) / frames);
                Add(output.IsEmpty ? output : output.Slice(2 * at, 2 * count), count,
                    level * (fromLeft + (fullLeft - fromLeft) * before), _fade.Value * (fromLeft + (fullLeft - fromLeft) * after),
                    level * (fromRight + (fullRight - fromRight) * before), _fade.Value * (fromRight + (fullRight - fromRight) * after));
                _fresh = false;
            }
            at += count;
            if (_stopIn > 0 && (_stopIn -= count) == 0) BeginToStop();
            if (_fade is { Left: 0, Target: 0 }) End();
        }
        (_left, _right) = (fullLeft, fullRight);
    }

    private void BeginToStop()
    {
        _fade.To(0, _stopFade);
        // While the delay still runs there is nothing to fade, so the sound ends without being
        // heard.
        if (_fade.Left == 0 || _wait > 0) End();
    }

    private void End()
    {
        Clip = null;
        Turn++;
    }

    private (float Left, float Right) Gains()
    {
        // The root of 2 makes up for the pan: in the middle sine and cosine are both 0.707, which
        // gives 1 on each side. Far right gives 0 and 1.41.
        var gain = _bus.Gain * Volume * Nearness / short.MaxValue * MathF.Sqrt(2);
        var (sin, cos) = MathF.SinCos((Math.Clamp(Pan, -1, 1) + 1) * MathF.PI / 4);
        return (gain * cos, gain * sin);
    }

    private void Add(Span<float> output, int count, float leftFrom, float leftTo, float rightFrom, float rightTo)
    {
        var clip = Clip!;
        var end = _place + (double)count * Pitch;
        if (!output.IsEmpty && (leftFrom != 0 || leftTo != 0 || rightFrom != 0 || rightTo != 0))
        {
            // With the neighbours of the first and the last one.
            clip.Prepare((int)_place - 1, (int)(end - _place) + 5);
            var (stepLeft, stepRight) = ((leftTo - leftFrom) / count, (rightTo - rightFrom) / count);
            if (Pitch == 1 && _place == Math.Floor(_place)) AddPlain(clip, output, leftFrom, stepLeft, rightFrom, stepRight);
            else AddBent(clip, output, leftFrom, stepLeft, rightFrom, stepRight);
        }
        _place = end;
        if (_place < clip.Frames) return;
        // A remainder, not one subtraction, because a long skip may pass the end several times.
        if (Loop) _place %= clip.Frames;
        else End();
    }

    private void AddPlain(SoundClip clip, Span<float> output, float left, float stepLeft, float right, float stepRight)
    {
        var frame = (int)_place;
        for (var i = 0; i < output.Length; i += 2, frame++)
        {
            // The end may fall inside a piece: a loop goes on at frame 0, anything else leaves the
            // rest untouched.
            if (frame == clip.Frames)
            {
                if (!Loop) return;
                frame = 0;
            }
            output[i] += left * clip[frame].Left;
            output[i + 1] += right * clip[frame].Right;
            left += stepLeft;
            right += stepRight;
        }
    }

    private void AddBent(SoundClip clip, Span<float> output, float left, float stepLeft, float right, float stepRight)
    {
        var at = _place;
        for (var i = 0; i < output.Length; i += 2, at += Pitch)
        {
            var frame = (int)at;
            var x = (float)(at - frame);
            var (l0, r0) = Sample(clip, frame - 1);
            var (l1, r1) = Sample(clip, frame);
            var (l2, r2) = Sample(clip, frame + 1);
            var (l3, r3) = Sample(clip, frame + 2);
            output[i] += left * Between(l0, l1, l2, l3, x);
            output[i + 1] += right * Between(r0, r1, r2, r3, x);
            left += stepLeft;
            right += stepRight;
        }
    }

    private (short Left, short Right) Sample(SoundClip clip, int frame)
    {
        // As an unsigned number −1 is huge, so one comparison catches both ends. In a loop of 1000
        // frames −1 becomes 999 and 1001 becomes 1; otherwise silence lies outside.
        if ((uint)frame >= (uint)clip.Frames)
        {
            if (!Loop) return default;
            frame = (frame + clip.Frames) % clip.Frames;
        }
        return clip[frame];
    }

    // A smooth curve through four neighbours; a straight line would dull bells and glass.
    private static float Between(float p0, float p1, float p2, float p3, float x) =>
        p1 + x / 2 * (p2 - p0 + x * (2 * p0 - 5 * p1 + 4 * p2 - p3 + x * (3 * (p1 - p2) + p3 - p0)));
}
