using System.Numerics;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>Who acts now, at the right end, and who acts next.</summary>
public sealed class TurnBarPanel : Component
{
    private const float ItemWidth = 78, ItemSpace = 11, RightMostItemSpace = 26, Width = 880;

    /// <summary>Nine are seen, and while the order changes some come before others have gone.</summary>
    private const int MostFaces = 15;

    private readonly Stack<TurnBarItem> _spare = [];
    private List<TurnBarEntry> _items = [];
    private GameplayView? _view;

    private readonly record struct TurnBarEntry(long TurnId, CharacterId CharacterId, TurnBarItem Item);

    /// <summary>Everybody on the bar, who acts now first.</summary>
    public IEnumerable<CharacterId> Turns => _items.Select(static entry => entry.CharacterId);

    public void Initialize(GameplayView view)
    {
        _view = view;
        // Made in the middle of a battle, they would be felt.
        for (var i = 0; i < MostFaces; i++)
        {
            var item = Stage.Views.Make<TurnBarItem>(Object);
            item.Object.Shown = false;
            _spare.Push(item);
        }
    }

    /// <summary>Shows another order: who has acted leaves, who was there before moves up, who is new comes from the left.</summary>
    public void SetTurns(TurnsChange change)
    {
        var turns = change.Turns ?? [];
        var before = _items;
        if (before.Count > 0 && turns.Length > 0)
        {
            PutAway(before[0].Item, isOver: true).Go();
            before.RemoveAt(0);
        }

        const float step = ItemWidth + ItemSpace;
        var gap = turns.Length >= 2 ? RightMostItemSpace : 0;
        _items = new List<TurnBarEntry>(turns.Length);
        for (var i = 0; i < turns.Length; i++)
        {
            var turn = turns[i];
            var known = IndexOf(turn.TurnId, before);
            var item = known >= 0 ? before[known].Item : MakeItem(turn.TurnId);
            if (known >= 0) before.RemoveAt(known);
            _items.Add(new TurnBarEntry(turn.TurnId, turn.CharacterId, item));
            if (_view?.GetCharacter(turn.CharacterId) is not { } character) continue;
            var isAimedAt = turns[0].PlayerId == _view.PlayerId && !_view.IsAutoPlay(_view.PlayerId) && turn.CharacterId == change.TargetedCharacterId;
            item.SetData(character, turn.PlayerId == _view.PlayerId, isCurrent: i == 0, isAimedAt);
            var x = (step * (turns.Length - 1) + gap) / 2 - step * i - (i > 0 ? gap : 0);
            item.MoveTo(new Vector2(x, 0), isNew: known < 0, entryX: -Width / 2 - step);
        }
        foreach (var left in before) PutAway(left.Item, isOver: false).Go();
    }

    /// <summary>Whose turn it was has played; who comes next isn't shown yet.</summary>
    public void EndTurn()
    {
        if (_items.Count > 0) _items[0].Item.SetActing(false);
    }

    /// <summary>Somebody acts before his turn has come: until the next one begins his face is the large and golden one. Whoever isn't there yet has the place of whose turn it was.</summary>
    public void SetActing(CharacterId characterId)
    {
        if (_items.Count == 0 || _view is null) return;
        if (!_items.Exists(entry => entry.CharacterId == characterId)) _items[0] = _items[0] with { CharacterId = characterId };
        if (_view.GetCharacter(_items[0].CharacterId) is { } first) _items[0].Item.SetFace(first, first.OwnerId == _view.PlayerId);
        var found = false;
        foreach (var (_, owner, item) in _items)
        {
            var acts = !found && owner == characterId;
            item.SetActing(acts);
            found |= acts;
        }
    }

    /// <summary>Marks whom the player aims at.</summary>
    public void SetTarget(CharacterId characterId)
    {
        foreach (var entry in _items) entry.Item.SetTarget(entry.CharacterId == characterId);
    }

    /// <summary>Marks everybody whom a card hits.</summary>
    public void SetMeant(List<GameplayCharacter> meant)
    {
        foreach (var entry in _items)
        {
            var isMeant = false;
            foreach (var one in meant) isMeant |= one.CharacterId == entry.CharacterId;
            entry.Item.SetTarget(isMeant);
        }
    }

    private static int IndexOf(long turnId, List<TurnBarEntry> entries)
    {
        for (var i = 0; i < entries.Count; i++)
            if (entries[i].TurnId == turnId) return i;
        return -1;
    }

    // With every turn one face leaves and one comes: it is the same item.
    private TurnBarItem MakeItem(long turnId)
    {
        if (!_spare.TryPop(out var item)) item = Stage.Views.Make<TurnBarItem>(Object);
        item.Object.Name = $"Turn_{turnId}";
        item.Object.Shown = true;
        return item;
    }

    private async Task PutAway(TurnBarItem item, bool isOver)
    {
        await (isOver ? item.RemoveCurrent() : item.Remove());
        item.Object.Shown = false;
        _spare.Push(item);
    }
}
