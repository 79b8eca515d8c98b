using Veyra.Events;
using static Veyra.Match3.BombEvents;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

public enum BombType
{
    Homing = 0,
    Large = 1,
    HorizontalRow = 2,
    VerticalRow = 3,
    Rainbow = 4,
}

/// <summary>A bomb of any kind.</summary>
public class Bomb_Tile(BombType _bombType, ITileArchetype _tileArchetype, Int2 _position, int _health, Match3Level.LevelTile _levelTile)
    : TappableTile(_tileArchetype, _position, _health, _levelTile), ISelectableTile
{
    public readonly BombType BombType = _bombType;

    /// <summary>Has gone off; set once.</summary>
    public bool Exploded;

    /// <summary>What a flight of this bomb would hit where it lands, if that matters for the choice of its target.</summary>
    public BombDamage.DamageProfile? HomingDamageProfile;

    /// <summary>The target of each flight by its index. Null until the bomb first flies.</summary>
    public List<HomingTarget?>? HomingTargets;

    public override bool CanFall => true;

    public override int LayoutHash => (base.LayoutHash * 31 + (int)BombType) * 31 + (Exploded ? 1 : 0);

    public virtual void OnTileSelected(bool _selectionOn, BaseViewData _viewData) { }

    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        HomingTargets = HomingTargets?.ConvertAll(target => target is null ? null : _copy.Of(target));
    }
}

/// <summary>The bombs. One goes off when it is tapped, swapped or destroyed; swapped with another, the two combine.</summary>
public class Bomb_TileArchetype : TileArchetype<Bomb_Tile>
{
    /// <summary>Makes the bombs of combinations that a bomb of this kind starts.</summary>
    [Authored] internal BombTileFactorySet bombTileFactories;

    /// <summary>Bombs count for no goal.</summary>
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contribution = 0;
        _goalType = null;
        _contributionType = ContributionType.Standard;
        return false;
    }

    /// <summary>Sets the bomb off, once. Its damage runs on by itself; on a board that nobody sees it is done inside this call.</summary>
    /// <param name="_other">What it was swapped with.</param>
    public void Explode(Bomb_Tile _tile, Tile? _other, BoardState _boardState)
    {
        if (_tile.Exploded) return;
        FireEventWhenMainThread(_tile, new BombPrependEvent { EventInvokedByHint = InvokedByHint(_boardState) }, _boardState);
        _tile.Exploded = true;
        _boardState.OnBombExploded(_tile);
        if (_other is Bomb_Tile { Exploded: false } partner)
        {
            partner.Exploded = true;
            _boardState.OnBombExploded(partner);
            BombCombos.ApplyBombCombo(_tile, partner, bombTileFactories, _boardState).Forget();
            return;
        }
        _tile.Frozen = true;
        _tile.ResetHealth();
        _tile.State = TileState.Exploding;
        BombDamage.DamageAffectedTiles(_tile, _other, _boardState).Forget();
    }

    /// <summary>A rainbow bomb needs a colour or another bomb, and waits while another one is at work.</summary>
    protected override bool CanTileSwap(BoardState _boardState, Bomb_Tile _tile, Tile? _other)
    {
        if (_tile.Frozen) return false;
        if (_tile.BombType != BombType.Rainbow) return base.CanTileSwap(_boardState, _tile, _other);
        if (_other is null || _boardState.RainbowBombActive) return false;
        return _other is StandardColour_Tile { Colour: not TileColour.Wildcard } || _other.TileArchetype.HasTag(TileTag.Bomb);
    }

    protected override bool CanTapTile(Bomb_Tile _tile) => _tile.BombType != BombType.Rainbow && _tile.CanSwap && base.CanTapTile(_tile);

    protected override string GetTileCode(Bomb_Tile _tile) => base.GetTileCode(_tile) + _tile.BombType switch
    {
        BombType.Homing => "ho",
        BombType.Large => "l",
        BombType.HorizontalRow => "h",
        BombType.VerticalRow => "v",
        _ => "r",
    };

    protected override void OnTileSwapped(Bomb_Tile _tile, Tile? _other, BoardState _boardState) => Explode(_tile, _other, _boardState);

    protected override void OnTileTapped(Bomb_Tile _tile, BoardState _boardState) => Explode(_tile, null, _boardState);

    protected override void OnTileDestroyed(Bomb_Tile _tile, BoardState _boardState) => Explode(_tile, null, _boardState);
}

/// <summary>Makes bombs of one type.</summary>
public class Bomb_Factory : TileFactory
{
    [Authored] internal BombType bombType;

    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new Bomb_Tile(bombType, TileArchetype, _position, StartingHealth, _levelTile);
}

/// <summary>The makers of all bombs, for combinations that create some.</summary>
public struct BombTileFactorySet
{
    public TileFactory? HomingBombFactory;
    public TileFactory? LargeBombFactory;
    public TileFactory? HorizontalRowBombFactory;
    public TileFactory? VerticalRowBombFactory;
    public TileFactory? RainbowBombFactory;
}
