namespace Cowbell.Game.App.Kit;

/// <summary>Gives a label of a template one of the texts that can be changed while the game is out. Without such a text it keeps its own.</summary>
public sealed class DynamicTextLabel : Component
{
    public string Key { get; set; } = "";

    protected override void Enabled()
    {
        if (DynamicTexts.Instance.IsValidKey(Key)) Object.Get<Label>()!.Text = DynamicTexts.Read(Key);
    }
}
