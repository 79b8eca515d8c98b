using Veyra.Core;

namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>Raised when tiles are replaced outside a move, so that the board is ticked at once.</summary>
    public event Action? OnTickWanted;

    /// <summary>Whether a booster may replace a tile: only ordinary gems that nothing holds in place.</summary>
    /// <param name="ignoreGoals">Whether gems that a goal still needs may be replaced.</param>
    public bool CanReplaceTile(Tile tile, bool ignoreGoals)
    {
        if (BoardState.Moves.PreventShufflePositions.Contains(tile.Position) || !tile.CanSwap || tile.Invincible) return false;
        return (ignoreGoals || !BoardState.TileRequired(tile)) && tile is StandardColour_Tile { Colour: not TileColour.Wildcard };
    }

    /// <summary>Finds a random place for a booster: a gem that it may replace, else an empty plain cell.</summary>
    /// <param name="cellPositionsForBoosters">Places taken so far; the new one is added.</param>
    /// <param name="forcefullyFindPositions">Whether gems that a goal still needs may be replaced.</param>
    public bool AttemptToAddTileToReplacementList(BoosterType type, IDictionary<Int2, BoosterType> cellPositionsForBoosters,
        bool forcefullyFindPositions)
    {
        var gems = BoardState.AllTiles
            .Where(tile => CanReplaceTile(tile, forcefullyFindPositions)
                && (type != BoosterType.Rainbow || HasUsableNeighbour(tile.Position))
                && !cellPositionsForBoosters.ContainsKey(tile.Position))
            .Select(tile => tile.Position).InRandomOrder(BoardState);
        if (gems is not [var chosen, ..])
        {
            var emptySquares = BoardState.AllCells
                .Where(cell => cell.CellArchetype.GetType() == typeof(Standard_CellArchetype)
                    && BoardState.Tiles[cell.Position.XY] is null
                    && !cellPositionsForBoosters.ContainsKey(cell.Position.XY))
                .Select(cell => cell.Position.XY).InRandomOrder(BoardState);
            if (emptySquares is not [var empty, ..]) return false;
            chosen = empty;
        }
        cellPositionsForBoosters.Add(chosen, type);
        return true;
    }

    /// <summary>Places booster tiles as planned. Before the first tick they are simply put there; later they spawn.</summary>
    public void ReplaceTiles(IDictionary<Int2, BoosterType> cellPositionsToReplace, BoosterTileLibrary tileLibrary, bool ignoreGoals)
    {
        foreach (var (position, type) in cellPositionsToReplace)
        {
            var factories = tileLibrary.GetBoosterTileFactory(type);
            if (BoardState.Tiles[position] is { } replaced)
            {
                if (!CanReplaceTile(replaced, ignoreGoals))
                {
                    EngineLog.Error("Trying to replace tile that should not be replaced! ignoring");
                    continue;
                }
                replaced.Remove();
            }
            var tile = factories[BoardState.Random.Index(factories.Count)].CreateTile(position, BoardState, default);
            tile.PreventFallSpawn = true;
            if (BoardState.TickCount == 0)
            {
                BoardState.Tiles[position] = tile;
                continue;
            }
            BoardState.Spawning.SpawnTile(tile);
            BoardState.Tiles[position] = null;
        }
        if (cellPositionsToReplace.Count > 0) OnTickWanted?.Invoke();
    }

    /// <summary>A rainbow bomb needs an adjacent gem to be swapped with.</summary>
    bool HasUsableNeighbour(Int2 position)
    {
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var neighbour = position + step;
            if (BoardState.Tiles.Contains(neighbour) && BoardState.Tiles[neighbour] is StandardColour_Tile gem
                && gem is { Colour: not TileColour.Wildcard, Invincible: false, CanSwap: true })
                return true;
        }
        return false;
    }

    /// <summary>Whether a hit would damage the square's tile or, if it has none, one of its cells.</summary>
    public bool CanDamagePosition(Int2 position)
    {
        if (BoardState.Tiles[position] is { } tile) return tile.TileArchetype.TakesDamage;
        foreach (var cell in BoardState.Cells.At(position))
            if (cell is { CellArchetype.TakesDamage: true }) return true;
        return false;
    }

    /// <summary>Damages the square's tile; without one, or if both are wanted, its cells from the top layer down.</summary>
    public void DamagePosition(Int2 position, bool damageBothTileAndCell, out bool damageSuccessful)
    {
        damageSuccessful = false;
        if (BoardState.Tiles[position] is { } tile)
        {
            damageSuccessful = true;
            DamageTile(tile);
            if (!damageBothTileAndCell) return;
        }
        for (int layer = BoardState.Cells.Layers - 1; layer >= 0; layer--)
        {
            if (BoardState.Cells[position.X, position.Y, layer] is not { CellArchetype.TakesDamage: true } cell) continue;
            damageSuccessful = true;
            DamageCell(cell);
        }
    }

    /// <summary>One hit, and one tick.</summary>
    public void DamageTile(Tile tile)
    {
        tile.Damage(1, BoardState);
        UpdateBoard();
    }

    /// <summary>One hit, and one tick.</summary>
    public void DamageCell(Cell cell)
    {
        cell.Damage(1, BoardState);
        UpdateBoard();
    }
}
