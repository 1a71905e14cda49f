/*
 * Fills one card for an animal, a shard of an animal, or any other prize. SetCharacter and SetItem
 * both go through Show, which resets the card, and then turn on what their kind needs. They return
 * false when the animal isn't found, and the egg pop-up then destroys the card. Fan is called
 * afterwards, once the number of remaining cards is known.
 */
using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>A card that comes out of an egg: an animal with its strength, or a thing and how much of it.</summary>
public sealed class EggChestItem : Component
{
    private const string Shard = "_Shard";

    private Box _card = null!, _art = null!;
    private SceneObject _statusLayouts = null!, _shardPanel = null!;
    private Image _imgCharacter = null!, _imgCurrency = null!, _imgShard = null!;
    private Label _txtName = null!, _txtCount = null!, _txtHealth = null!, _txtDamage = null!;

    public RewardRevealItem Reveal => _card.Object.Get<RewardRevealItem>()!;

    /// <returns>False where there is no such animal.</returns>
    public bool SetCharacter(string id)
    {
        if (Find(id) is not { } character) return false;
        Show("saffron", character.Name, character: character.BustArtLoader);
        // Has to follow Show, which hides the strength and the count.
        _statusLayouts.Shown = true;
        _txtHealth.Text = character.BaseStats.Health.ToString(CultureInfo.InvariantCulture);
        _txtDamage.Text = character.BaseStats.Damage.ToString(CultureInfo.InvariantCulture);
        return true;
    }

    /// <inheritdoc cref="SetCharacter"/>
    public bool SetItem(BankItem prize)
    {
        var name = DynamicTexts.GetText<BankItem>(prize.Id, "$_Title");
        if (prize.Id.EndsWith(Shard, StringComparison.Ordinal))
        {
            // The id without its ending names the animal: X_Shard looks up X.
            if (Find(prize.Id[..^Shard.Length]) is not { } character) return false;
            Show("turquoise", name, shard: character.HeadArtLoader);
        }
        else
        {
            Show(GameItemView.ToneOf(prize.Id), name);
            _imgCurrency.ShowPicture(prize.Id);
        }
        _txtCount.Object.Shown = true;
        // Whole numbers with invariant separators, so 1500 reads x1,500 in any language.
        _txtCount.Text = string.Create(CultureInfo.InvariantCulture, $"x{prize.Value:N0}");
        return true;
    }

    /// <summary>Holds it as a hand holds cards.</summary>
    public void Fan(int place, int count)
    {
        // Distance from the middle of the hand. With 4 cards, place 0 gives -1.5, hence an angle
        // of 3.9 and an offset of 20.25; place 3 mirrors the angle with the same offset. A single
        // card gives 0 and stays straight.
        var away = place - (count - 1) / 2f;
        Object.Angle = away * -2.6f;
        Object.Position = new(0, away * away * 9);
    }

    private static CharacterData? Find(string id)
    {
        var character = CharacterCollection.Instance.GetCharacter(id);
        if (character is null) LogManager.LogError("Cant Find Character with id: " + id);
        return character;
    }

    private void Show(string tone, string name, ArtName? character = null, ArtName? shard = null)
    {
        _card.Tone = Stage.Views.Style.Tones[tone];
        _art.Tone = Stage.Views.Style.Tones[character is null ? tone : "lilac"];
        _txtName.Text = name;
        // All three pictures and both panels are set each time, so nothing remains from an earlier
        // prize; callers switch their own parts on after this.
        _txtCount.Object.Shown = false;
        (_imgCharacter.Art, _imgShard.Art, _imgCurrency.Art) = (character, shard, null);
        (_shardPanel.Shown, _statusLayouts.Shown) = (shard is not null, false);
    }
}
