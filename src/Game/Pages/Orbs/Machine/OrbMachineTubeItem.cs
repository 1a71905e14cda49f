using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>A glass tube that shows, one after the other, what one of an orb's prizes may be.</summary>
public sealed class OrbMachineTubeItem : Component
{
    // Percent of its group up to which a thing counts as rare.
    private const float RareChance = 10;
    private const string RareShards = "OrbGroup_RareShards";
    private const float Alpha = 0.85f, PunchScale = 0.25f, Depth = 56;
    private const double FadeDuration = 0.2, PunchDuration = 0.45;

    private readonly List<(BankItem Item, OrbPillarItem Group)> _rewards = [];
    private readonly List<int> _order = [];
    private GameItemView _gameItem = null!;
    private Sequence? _sequence, _punch;
    private int _index = -1;

    /// <param name="pillar">One of the prizes that an orb gives together; the tube stays empty without one.</param>
    public void SetItemData(OrbPillarData? pillar)
    {
        _rewards.Clear();
        foreach (var group in pillar?.Items ?? [])
            foreach (var reward in group?.PossibleRewards ?? []) _rewards.Add((reward, group!));
        _order.Clear();
        _index = -1;
        _sequence?.Stop();
        Object.Opacity = _rewards.Count > 0 ? Alpha : 0;
        if (_rewards.Count > 0) ShowItem();
    }

    /// <summary>Whether a thing is worth more fuss than others that come out of this tube: it seldom does, or its group says so.</summary>
    public bool IsRare(string item)
    {
        foreach (var (known, group) in _rewards)
            if (known.Id == item) return IsRare(group);
        return false;
    }

    /// <summary>It floats on what is in the tube, and is gone with it.</summary>
    /// <param name="level">1 for a full tube.</param>
    internal void Float(float level)
    {
        Object.Position = new Vector2(0, Depth * (1 - level));
        _gameItem.Object.Opacity = Math.Clamp(level * 3 - 0.4f, 0, 1);
    }

    public void ShowNext()
    {
        if (_rewards.Count == 0 || !Active) return;
        _sequence?.Stop();
        _sequence = new Sequence(this).FadeTo(0, FadeDuration, Object, 0).Mark(FadeDuration, SwapItem).FadeTo(FadeDuration, FadeDuration, Object, Alpha);
        _sequence.Play();
    }

    protected override void Disabled()
    {
        _sequence?.Stop();
        if (_rewards.Count > 0) Object.Opacity = Alpha;
    }

    private void ShowItem()
    {
        _index = NextIndex();
        // How much of it there is can't be read behind glass.
        _gameItem.SetItemData(new BankItem(_rewards[_index].Item.Id, 0));
    }

    private void SwapItem()
    {
        ShowItem();
        _punch?.End();
        _punch = new Sequence(this).PunchScale(0, PunchDuration, _gameItem.Object, new Vector2(PunchScale), vibrato: 6, elasticity: 0.8f);
        _punch.Play();
        AudioManager.TryGetInstance?.Play(AudioType.OrbTubeBubble);
        if (!IsRare(_rewards[_index].Group)) return;
        Effect.Play("orb-glint", Object, Vector2.Zero);
        AudioManager.TryGetInstance?.Play(AudioType.OrbRewardAppear);
    }

    private static bool IsRare(OrbPillarItem group) => group.Chance <= RareChance || group.DescKey == RareShards;

    private int NextIndex()
    {
        if (_order.Count == 0) Shuffle();
        var next = _order[^1];
        _order.RemoveAt(_order.Count - 1);
        return next;
    }

    /// <summary>Each thing comes once before any comes again, and none twice in a row.</summary>
    private void Shuffle()
    {
        _order.AddRange(Enumerable.Range(0, _rewards.Count));
        for (var i = _order.Count - 1; i > 0; i--) Swap(i, Stage.Dice.Next(i + 1));
        if (_order.Count > 1 && _order[^1] == _index) Swap(_order.Count - 1, 0);

        void Swap(int a, int b) => (_order[a], _order[b]) = (_order[b], _order[a]);
    }
}
