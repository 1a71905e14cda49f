using Cowbell.Game.App.Audio;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Services.ABTests;

/// <summary>Shows an object to one group only.</summary>
public sealed class SceneObjectTest : ABTest<Bool>
{
    public bool A { set => Add(new(ABTestGroup.A, false, value)); }

    public bool B { set => Add(new(ABTestGroup.B, false, value)); }

    protected override void ExecuteTask(Bool data) => Object.Shown = data.Value;
}

/// <summary>Another picture for one group.</summary>
public sealed class ImageTest : ABTest<ImageTest.Choice>
{
    public ArtName A { set => Add(new(ABTestGroup.A, false, new Choice(value))); }

    public ArtName B { set => Add(new(ABTestGroup.B, false, new Choice(value))); }

    protected override void ExecuteTask(Choice data) => Object.Get<Image>()!.Art = data.Art;

    public sealed record Choice(ArtName Art);
}

/// <summary>Another sound for one group.</summary>
public sealed class AudioSourceTest : ABTest<AudioSourceTest.Choice>
{
    public SoundName A { set => Add(new(ABTestGroup.A, false, new Choice(value))); }

    public SoundName B { set => Add(new(ABTestGroup.B, false, new Choice(value))); }

    protected override void ExecuteTask(Choice data) => Object.Get<PlayAmbientAudio>()!.Sound = data.Sound;

    public sealed record Choice(SoundName Sound);
}

/// <summary>Yes or no, where no value at all is something else.</summary>
public sealed record Bool(bool Value)
{
    public static implicit operator Bool(bool value) => new(value);
}
