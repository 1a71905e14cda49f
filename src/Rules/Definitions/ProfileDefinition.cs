/*
 * Holds the rules for player names and for the frames around portraits, as two definitions that
 * are reached through the shared Catalogue. The initial values stand wherever the loaded data
 * leaves a member out. A frame carries its id, artwork and price, while its name and description
 * are looked up from the id at each read.
 */
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Definitions;

/// <summary>Names, and what renaming costs.</summary>
public sealed class ProfileDefinition : DefinitionObject
{
    public static ProfileDefinition Instance => Catalogue.Instance.ProfileDefinition;

    public override string ObjectName => "profile_definition";

    public BankItem RenamePrice { get; set; } = new(BankItemId.PowerCore, 200);
    /// <summary>In letters as a reader counts them.</summary>
    public int MaxNameLength { get; set; } = 12;
    public int TutorialLevel { get; set; } = 6;
    public string TutorialCharacterId { get; set; } = "Dog";
    public string PrivacyPolicyURL { get; set; } = "";
    public string TermsOfServiceURL { get; set; } = "";

    /// <summary>What no name may hold.</summary>
    public List<string> BlockedTerms { get; set; } = [];
}

/// <summary>The frames around a player's portrait.</summary>
public sealed class AvatarAssetCollection : DefinitionObject
{
    public static AvatarAssetCollection Instance => Catalogue.Instance.AvatarAssetCollection;

    public override string ObjectName => "avatar_asset_collection";

    public int RequiredGearTier { get; set; } = 5;
    public string? DefaultImage { get; set; }
    public string? DefaultFrame { get; set; }
    public List<AvatarAssetData> Frames { get; set; } = [];

    /// <summary>
    /// An empty id ends the search before it starts, so a frame whose own Id was left empty can't
    /// be found. Of two frames with one id, the first wins.
    /// </summary>
    public AvatarAssetData? FindFrame(string? id) => string.IsNullOrEmpty(id) ? null : Frames.Find(frame => frame.Id == id);
}

/// <summary>One frame.</summary>
public sealed class AvatarAssetData
{
    private const string Suffix = "_frame";

    public string Id { get; set; } = "";
    public ImageAsset? Artwork { get; set; }
    public bool CanBuy { get; set; }
    public BankItem[] Cost { get; set; } = [];

    /// <summary>
    /// A plain string, not an interpolated one: GetText receives the dollar sign as written.
    /// </summary>
    public string Name => DynamicTexts.GetText<AvatarAssetData>(Id, "$_Title");
    public string Description => DynamicTexts.GetText<AvatarAssetData>(Id, "$_Desc");

    /// <summary>
    /// Looks only at the form, not at whether such a frame exists. Something must precede the
    /// suffix: "gold_frame" passes, "_frame" and null don't. Case counts.
    /// </summary>
    public static bool IsFrameId(string? value) => value?.Length > Suffix.Length && value.EndsWith(Suffix, StringComparison.Ordinal);
}
