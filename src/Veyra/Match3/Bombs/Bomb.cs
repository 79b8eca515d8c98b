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
public class Bomb_Tile(BombType bombType, ITileArchetype tileArchetype, Int2 position, int health, Match3Level.LevelTile levelTile)
    : TappableTile(tileArchetype, position, health, levelTile), ISelectableTile
{
    public readonly BombType BombType = bombType;

    /// <summary>Has gone off; set once.</summary>
    public bool Exploded;

    /// <summary>What a flight of this bomb would hit on landing, if that affects the choice of its target.</summary>
    public BombDamage.DamageProfile? HomingDamageProfile;

    /// <summary>The target of each flight, by index. Null until the bomb first flies.</summary>
    public List<HomingTarget?>? HomingTargets;

    public override bool CanFall => true;

    public override int LayoutHash => (base.LayoutHash * 31 + (int)BombType) * 31 + (Exploded ? 1 : 0);

    public virtual void OnTileSelected(bool selectionOn, BaseViewData viewData) { }

    protected internal override void OnBoardCopied(BoardCopy copy)
    {
        base.OnBoardCopied(copy);
        HomingTargets = HomingTargets?.ConvertAll(target => target is null ? null : copy.Of(target));
    }
}

/// <summary>Bombs of all kinds. They go off when tapped, swapped or destroyed. Two bombs swapped with each other combine.</summary>
public class Bomb_TileArchetype : TileArchetype<Bomb_Tile>
{
    /// <summary>Creates the bombs for combinations that a bomb of this kind starts.</summary>
    [Authored] internal BombTileFactorySet bombTileFactories;

    /// <summary>Bombs count towards no goal.</summary>
    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contribution = 0;
        goalType = null;
        contributionType = ContributionType.Standard;
        return false;
    }

    /// <summary>
    /// Sets the bomb off, once. Its damage continues on its own; on a board that isn't shown, it is complete when this returns.
    /// </summary>
    /// <param name="other">What it was swapped with.</param>
    public void Explode(Bomb_Tile tile, Tile? other, BoardState boardState)
    {
        if (tile.Exploded) return;
        FireEventWhenMainThread(tile, new BombPrependEvent { EventInvokedByHint = InvokedByHint(boardState) }, boardState);
        tile.Exploded = true;
        boardState.OnBombExploded(tile);
        if (other is Bomb_Tile { Exploded: false } partner)
        {
            partner.Exploded = true;
            boardState.OnBombExploded(partner);
            BombCombos.ApplyBombCombo(tile, partner, bombTileFactories, boardState).Forget();
            return;
        }
        tile.Frozen = true;
        tile.ResetHealth();
        tile.State = TileState.Exploding;
        BombDamage.DamageAffectedTiles(tile, other, boardState).Forget();
    }

    /// <summary>A rainbow bomb swaps only with a coloured gem or another bomb, and not while another is active.</summary>
    protected override bool CanTileSwap(BoardState boardState, Bomb_Tile tile, Tile? other)
    {
        if (tile.Frozen) return false;
        if (tile.BombType != BombType.Rainbow) return base.CanTileSwap(boardState, tile, other);
        if (other is null || boardState.RainbowBombActive) return false;
        return other is StandardColour_Tile { Colour: not TileColour.Wildcard } || other.TileArchetype.HasTag(TileTag.Bomb);
    }

    protected override bool CanTapTile(Bomb_Tile tile) => tile.BombType != BombType.Rainbow && tile.CanSwap && base.CanTapTile(tile);

    protected override string GetTileCode(Bomb_Tile tile) => base.GetTileCode(tile) + tile.BombType switch
    {
        BombType.Homing => "ho",
        BombType.Large => "l",
        BombType.HorizontalRow => "h",
        BombType.VerticalRow => "v",
        _ => "r",
    };

    protected override void OnTileSwapped(Bomb_Tile tile, Tile? other, BoardState boardState) => Explode(tile, other, boardState);

    protected override void OnTileTapped(Bomb_Tile tile, BoardState boardState) => Explode(tile, null, boardState);

    protected override void OnTileDestroyed(Bomb_Tile tile, BoardState boardState) => Explode(tile, null, boardState);
}

/// <summary>Creates bombs of one type.</summary>
public class Bomb_Factory : TileFactory
{
    [Authored] internal BombType bombType;

    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new Bomb_Tile(bombType, TileArchetype, position, StartingHealth, levelTile);
}

/// <summary>The factories of all bombs, for combinations that create bombs.</summary>
public struct BombTileFactorySet
{
    public TileFactory? HomingBombFactory;
    public TileFactory? LargeBombFactory;
    public TileFactory? HorizontalRowBombFactory;
    public TileFactory? VerticalRowBombFactory;
    public TileFactory? RainbowBombFactory;
}
