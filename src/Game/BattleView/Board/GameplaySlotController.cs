using System.Numerics;

namespace Cowbell.Game.BattleView.Board;

/// <summary>The ground of a battle: the painted place, and seven slots for each side.</summary>
public sealed class GameplaySlotController : Component
{
    private const string UsualPlace = "village-yard";

    // Feet on the screen and size there, own side. The first stands nearest to the enemy, the others behind him in a zigzag: so
    // nobody's bars lie on another's face or cross-hairs. The last two fill gaps. The back row is drawn first and a little smaller.
    // Behind the last ones is room for the longest tail.
    private static readonly (float X, float Y, float Scale, int Layer)[] _places =
    [
        (788, 628, 0.60f, 20), (598, 546, 0.58f, 10), (446, 798, 0.62f, 30), (332, 546, 0.58f, 10),
        (192, 798, 0.62f, 30), (674, 760, 0.61f, 30), (180, 546, 0.58f, 10),
    ];

    /// <summary>Of the room that a wide window has on each side, so much comes between the teams, and so much between the first and the last of one.</summary>
    private const float Apart = 0.13f, Spread = 0.77f;

    private readonly List<CharacterSlot> _characterSlots = [];
    private Location? _place;

    /// <summary>The place in which the battle is fought.</summary>
    public LocationData Location { get; private set; } = null!;

    /// <summary>How the camera stands while they fight.</summary>
    public CameraPlace FightView => Location.Battle!;

    /// <summary>Between these, in units of the place, the window shows it.</summary>
    public (float Left, float Right) InSight => (Object.FromScreen(Vector2.Zero).X, Object.FromScreen(new Vector2(Stage.Screen.Width, 0)).X);

    /// <summary>Between the foremost of both teams, before the feet of whoever strikes there.</summary>
    public Vector2 Middle => new Vector2(960, 770) / FightView.Zoom + new Vector2(FightView.Left, FightView.Top);

    /// <summary>The slot of a number and side; null where the board has none.</summary>
    public CharacterSlot? GetCharacterSlot(int slotId, bool isPlayer)
    {
        foreach (var slot in _characterSlots)
            if (slot.Id == slotId && slot.IsPlayerSlot == isPlayer) return slot;
        return null;
    }

    /// <summary>All slots of a side.</summary>
    public IEnumerable<CharacterSlot> SlotsOf(bool isPlayer) => _characterSlots.Where(slot => slot.IsPlayerSlot == isPlayer);

    /// <summary>Goes to a place. One that nobody knows, or where nobody fights, becomes the village's yard.</summary>
    public void SetLocation(string? locationId)
    {
        Location = LocationData.All.FirstOrDefault(place => place.Name == locationId && place.Battle != null) ?? LocationData.Find(UsualPlace);
        _place?.Object.Destroy();
        _place = new SceneObject("place", Object) { Index = 0 }.Add(new Location { Place = Location, Still = FightView.Zoom, Front = new DrawOrder((int)BattleLayer.Front) });
        PutDown();
    }

    /// <summary>How fast things behind the fighters move.</summary>
    public void SetBackgroundPace(float pace)
    {
        if (_place != null) _place.Pace = pace;
    }

    /// <summary>Somebody has fallen: all behind the fighters lights up in his side's colour.</summary>
    public async Task LightUp(bool isPlayer)
    {
        if (_place is { } place) await place.LightUp((isPlayer ? Stage.Views.Style.Tones["pomegranate"].Light : TextColors.Cream).WithAlpha(140), 0.5, 0.15f, Ease.Line);
    }

    protected override void Created()
    {
        for (var id = 1; id <= _places.Length; id++)
        {
            _characterSlots.Add(Make(id, isPlayer: true));
            _characterSlots.Add(Make(id, isPlayer: false));
        }
    }

    protected override void Enabled() => Stage.Screen.Changed += PutDown;

    protected override void Disabled() => Stage.Screen.Changed -= PutDown;

    private CharacterSlot Make(int id, bool isPlayer)
    {
        var (_, _, scale, layer) = _places[id - 1];
        return new SceneObject($"{(isPlayer ? "player" : "opponent")}-{id}", Object)
            .Add(new CharacterSlot { Id = id, IsPlayerSlot = isPlayer, CharacterLayer = layer, FighterScale = scale });
    }

    private void PutDown()
    {
        if (_place is null) return;
        var width = Stage.Screen.Width / Canvas.ScaleOf(Stage.Screen);
        foreach (var slot in _characterSlots) PutDown(slot, (Math.Clamp(width, Canvas.UsualWidth, Canvas.WidestWidth) - Canvas.UsualWidth) / 2);
    }

    private void PutDown(CharacterSlot slot, float room)
    {
        var (x, y, scale, _) = _places[slot.Id - 1];
        var view = FightView;
        // Most of it before the first rows: there are often only those.
        var ahead = (x - _places[^1].X) / (_places[0].X - _places[^1].X);
        x -= room * (Apart + Spread * (1 - ahead * ahead));
        slot.Object.Scale = new Vector2(scale / view.Zoom);
        slot.Object.Position = new Vector2(slot.IsPlayerSlot ? x : 1920 - x, y) / view.Zoom + new Vector2(view.Left, view.Top);
        // Beyond the edge of the widest screen, however far away the camera stands.
        var beyond = slot.IsPlayerSlot ? -300 : Location.Width + 300;
        slot.OutPosTrans.Position = new Vector2((beyond - slot.Object.Position.X) / slot.Object.Scale.X, 0);
    }
}
