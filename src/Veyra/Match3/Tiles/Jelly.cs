namespace Veyra.Match3;

/// <summary>A blocker that spreads after every move in which no jelly was destroyed.</summary>
public class Jelly_TileArchetype : TileArchetype<Tile>
{
    /// <summary>Creates the jelly that appears by spreading.</summary>
    [Authored] internal TileFactory? jellyTileFactory;

    public override void OnBoardSpawned(BoardState boardState) => boardState.CustomData.SetInt(CustomDataType.JellyLastDestroyedTurn, -1);

    /// <remarks>All kinds of jelly on a board share the counters, so two kinds count every turn twice.</remarks>
    public override void OnBoardRestAfterMove(BoardState boardState)
    {
        int turn = boardState.CustomData.GetInt(CustomDataType.JellyTurnCount, 0);
        if (boardState.CustomData.GetInt(CustomDataType.JellyLastDestroyedTurn, 0) < turn) SpawnNewJellyTile(boardState);
        boardState.CustomData.SetInt(CustomDataType.JellyTurnCount, turn + 1);
    }

    protected override void OnTileMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) =>
        tile.Damage(1, boardState);

    protected override void OnTileDestroyed(Tile tile, BoardState boardState)
    {
        int turn = boardState.CustomData.GetInt(CustomDataType.JellyTurnCount, 0);
        boardState.CustomData.SetInt(CustomDataType.JellyLastDestroyedTurn, turn);
    }

    void SpawnNewJellyTile(BoardState boardState)
    {
        var factory = jellyTileFactory.OrNull() ?? throw new InvalidOperationException($"{Name} has no jellyTileFactory to spread with.");
        // A square next to two jellies is listed twice, which makes it twice as likely.
        var places = new List<Int2>();
        foreach (var tile in boardState.Tiles.Items)
        {
            if (tile is not { State: TileState.AtRest, TileArchetype: Jelly_TileArchetype }) continue;
            foreach (var step in DirectionUtils.DirectionVectors)
                if (CanGrowTo(tile.Position + step, boardState)) places.Add(tile.Position + step);
        }
        if (places.Count == 0) return;
        var place = places[boardState.Random.Index(places.Count)];
        boardState.Tiles[place]?.Remove();
        boardState.Spawning.SpawnTile(factory.CreateTile(place, boardState, default));
    }

    static bool CanGrowTo(Int2 position, BoardState boardState) =>
        boardState.Positioning.IsInPlay(position)
        && boardState.Positioning.CellCanAcceptTile(position)
        && (boardState.Tiles[position] is not { } tile
            || (tile is StandardColour_Tile { CanSwap: true, Invincible: false } && !TileRequiredForGoal(tile, boardState)));

    static bool TileRequiredForGoal(Tile tile, BoardState boardState) => boardState.TileRequired(tile);
}
