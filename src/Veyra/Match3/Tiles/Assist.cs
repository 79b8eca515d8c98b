using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>Fills up with adjacent matches, then strikes three squares to help the player.</summary>
public sealed class Assist_Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, Match3Level.LevelTile levelTile)
    : Tile(archetype, position, health, size, levelTile)
{
    /// <summary>Keeps counting while the tile fires, which happens only once.</summary>
    public int FillAmount;

    public override int LayoutHash => base.LayoutHash * 31 + FillAmount;
}

/// <summary>Assist tiles: the third adjacent match or hit makes one strike up to three squares for the player, then disappear.</summary>
public class Assist_TileArchetype : ReactingTileArchetype<Assist_Tile>
{
    const int RequiredFillAmount = 3;

    protected override void React(Assist_Tile tile, BoardState boardState)
    {
        if (tile.Frozen) return;
        tile.RunAnimation(new(AnimationType.AssistTileIncremented, tile), null, boardState);
        if (boardState.IsWatched) EventManager.Fire("AssistGoalCollected", this);
        if (++tile.FillAmount != RequiredFillAmount) return;

        var targets = ChooseTargets(tile, boardState).ConvertAll(position => new HomingTarget(position, boardState.Tiles[position]));
        boardState.MarkedHomingPositions.AddRange(targets);
        boardState.MakeAfter(new(AnimationType.AssistTileTrigger, tile), new AssistFiring(tile, targets));
    }

    // Every choice uses the board's random stream. The draws and their order are part of the rules.

    /// <summary>The most squares that it strikes.</summary>
    const int DestroyTileCount = 3;

    /// <summary>Squares that a goal needs, else any tiles, else any cells. A square may come twice.</summary>
    static List<Int2> ChooseTargets(Assist_Tile tile, BoardState boardState)
    {
        var targets = new List<Int2>(DestroyTileCount);
        AddGoalPositions(targets, boardState);
        if (targets.Count < DestroyTileCount)
            AddRandom(targets, boardState.AllTiles.Select(other => (other.Position, IsTarget: other != tile)), boardState);
        if (targets.Count < DestroyTileCount)
            AddRandom(
                targets, boardState.AllCells.Select(cell => (cell.Position.XY, IsTarget: cell.Position.XY != tile.Position)), boardState);
        return targets;
    }

    static void AddGoalPositions(List<Int2> targets, BoardState boardState)
    {
        IEnumerable<Goal> goals = boardState.LevelProperties.PrioritiseGoals
            ? boardState.Goals
            : boardState.Goals.InRandomOrder(boardState);
        foreach (var goal in goals)
        {
            var positions = goal.GetGoalPositions(boardState).Select(info => info.position).Where(boardState.Positioning.IsInPlay);
            foreach (var position in positions.InRandomOrder(boardState))
            {
                if (boardState.HomingPositionReserved(position)) continue;
                targets.Add(position);
                if (targets.Count == DestroyTileCount) return;
            }
        }
    }

    static void AddRandom(List<Int2> targets, IEnumerable<(Int2 Position, bool IsTarget)> candidates, BoardState boardState)
    {
        foreach (var (position, isTarget) in candidates.InRandomOrder(boardState))
        {
            if (!isTarget || !boardState.Positioning.IsInPlay(position)) continue;
            targets.Add(position);
            if (targets.Count == DestroyTileCount) return;
        }
    }
}

public class Assist_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new Assist_Tile(TileArchetype, position, StartingHealth, Size, levelTile);
}

/// <summary>The end of an assist tile: launches its strikes, then destroys it.</summary>
/// <param name="targets">Reserved on the board, one for each strike.</param>
sealed class AssistFiring(Assist_Tile tile, List<HomingTarget> targets) : PendingChange
{
    public override void Make(BoardState boardState)
    {
        foreach (var target in targets)
            boardState.MakeAfter(new(AnimationType.AssistTileTarget, tile, null, target.TargetPos),
                new AssistStrike(target, AssistStrike.Hold(target, boardState)));
        tile.DestroyTile(boardState);
        tile.AnnounceCleared(boardState);
    }

    public override PendingChange CopyFor(BoardCopy copy) =>
        new AssistFiring(copy.OfDeparted(tile), targets.ConvertAll(target => copy.Of(target)));
}

/// <summary>Hits one target of an assist tile.</summary>
/// <param name="held">The tile there, which is held until the strike.</param>
sealed class AssistStrike(HomingTarget target, Tile? held) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Unmatchable;

    public static Tile? Hold(HomingTarget target, BoardState boardState)
    {
        var tile = boardState.Tiles[target.TargetPos];
        tile?.Hold(Waiting);
        return tile;
    }

    public override void Make(BoardState boardState)
    {
        held?.Release(Waiting);
        try { boardState.Damage(target.TargetPos, 1); }
        finally { boardState.ReleaseHomingTarget(target); }
    }

    public override PendingChange CopyFor(BoardCopy copy) => new AssistStrike(copy.Of(target), copy.Of(held));
}
