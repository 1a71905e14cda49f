using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Pages.Tower;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>A step for those who come home to grandmother's loom, and from there to the floors of the tower. Wherever he is on that way, it leads him on.</summary>
public abstract class TowerStep : TutorialBase
{
    // Where their words come from.
    private static readonly Vector2 _grandmother = new(-558, 93), _headman = new(-700, 304);

    /// <summary>Whom it is about.</summary>
    [JsonProperty("_characterId")] protected string CharacterId { get; private set; } = "";

    /// <summary>As <see cref="TutorialBase.IsReached"/>, but a page below the one that he sees doesn't count.</summary>
    protected static bool IsAt(int viewName) => Navigation.CurrentViewName == viewName || Navigation.RequestedViewName == viewName;

    protected static Signpost AtLoom(Func<HomePageOld, Button?> control, string? words = null) => At(control, words, mouth: _grandmother);

    protected static Signpost OnFloor(Func<SelectLevelPage, Button?> control, string? words = null) => At(control, words, mouth: _headman);

    /// <summary>Out of a page, through the button above it.</summary>
    protected static Signpost Back<T>() where T : UIView => At<T>(static _ => HudController.Instance.BackButton, dims: false);

    protected Task TellAtLoom(string words) => TellFrom(_grandmother, words);

    protected Task TellOnFloor(string words) => TellFrom(_headman, words);

    protected static CharacterDynamicData? Owned(string id) => UserCharacterCollection.Instance.GetUserCharacterData(id);

    protected static bool StandsInBasket(string id) => SelectLevelPage.Team.Exists(one => one.CharacterId == id);
}
