namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>
    /// An independent, invisible copy with the same future, on which hints, look-ahead and rewards are simulated. Its pieces,
    /// sections and goals refer only to each other, never to this board's.
    /// </summary>
    public BoardState Clone() => new(this);

    BoardState(BoardState source)
    {
        IsCopy = true;
        Tiles = source.Tiles.CopyTiles();
        Cells = source.Cells.Empty();
        bool anyBusy = CopyPieces(source);
        HorizontalWalls = source.HorizontalWalls.Copy();
        VerticalWalls = source.VerticalWalls.Copy();
        Goals = Array.ConvertAll(source.Goals, static goal => goal.Clone());
        LevelSections = Array.ConvertAll(source.LevelSections, section => section.Clone(source.Goals, Goals));
        Spawners = Array.ConvertAll(source.Spawners, static spawner => spawner.Clone());
        LevelProperties = source.LevelProperties;
        Positioning = new(this, source.Positioning);
        Moves = new(this, source.Moves);
        Matches = new(this);
        Spawning = new(this) { SpawningEnabled = source.Spawning.SpawningEnabled };
        Animation = new(this, new HiddenBoardView());
        CustomData = source.CustomData.Clone();
        int active = Array.IndexOf(source.LevelSections, source.ActiveSection);
        ActiveSection = active >= 0 ? LevelSections[active] : MakeDefaultSection();
        Seed = source.Seed;
        Random = source.Random;
        SpawnerRandom = source.SpawnerRandom;
        TickCount = source.TickCount;
        lastFluxTick = source.lastFluxTick;
        RegisterArchetypesOnBoard();
        var copy = new BoardCopy(source, this);
        LinkPieces(copy);
        if (anyBusy) EndCopiedAnimations();
        MakeCopiedChanges(copy);
        if (anyBusy) DestroyExploding();
    }

    // Returns whether any piece was copied in mid-action.
    bool CopyPieces(BoardState source)
    {
        bool anyBusy = Tiles.Any(SquareMarks.Busy);
        var cells = source.Cells.Items;
        for (int i = 0; i < cells.Length; i++)
        {
            if (cells[i] is not { } cell) continue;
            Cells.Items[i] = cell.Copy();
            anyBusy |= cell.Animating;
        }
        return anyBusy;
    }

    void LinkPieces(BoardCopy copy)
    {
        // First, because bombs in flight look for their targets here.
        foreach (var target in copy.Source.MarkedHomingPositions)
            MarkedHomingPositions.Add(target.TargetTile is null ? target : new(target.TargetPos, copy.Of(target.TargetTile)));
        foreach (var tile in Tiles.Items) tile?.OnBoardCopied(copy);
        foreach (var cell in Cells.Items) cell?.OnBoardCopied(copy);
    }

    // Animations still playing on the source are over here. Their consequences come last, when the copy is complete.
    void EndCopiedAnimations()
    {
        foreach (var tile in Tiles.Items) tile?.EndCopiedAnimation(this);
        foreach (var cell in Cells.Items) cell?.EndCopiedAnimation();
    }

    // Explosions that are still spreading aren't copied. Tiles waiting for their end are destroyed at once.
    void DestroyExploding()
    {
        foreach (var tile in Tiles.Items)
            if (tile is { State: TileState.Exploding }) tile.DestroyTile(this);
    }
}

/// <summary>Maps the pieces of a board to those of its copy.</summary>
public readonly struct BoardCopy(BoardState source, BoardState copy)
{
    public BoardState Source { get; } = source;
    public BoardState Copy { get; } = copy;

    /// <summary>The copy of a tile; null when the tile is no longer on the source board.</summary>
    public Tile? Of(Tile? tile)
    {
        if (tile is null) return null;
        if (Source.Tiles.Contains(tile.Position) && Source.Tiles[tile.Position] == tile) return Copy.Tiles[tile.Position];
        int index = Array.IndexOf(Source.Tiles.Items, tile);
        return index < 0 ? null : Copy.Tiles.Items[index];
    }

    /// <summary>The copy of a tile that may have left its board, while something that it started is still going on.</summary>
    public T OfDeparted<T>(T tile) where T : Tile
    {
        if (Of(tile) is T copied) return copied;
        var departed = (T)tile.Copy();
        departed.OnBoardCopied(this);
        return departed;
    }

    /// <summary>The copy of a cell; null when the cell is no longer on the source board.</summary>
    public Cell? Of(Cell? cell)
    {
        if (cell is null) return null;
        int index = Array.IndexOf(Source.Cells.Items, cell);
        return index < 0 ? null : Copy.Cells.Items[index];
    }

    /// <summary>The copied board's own entry for a reserved target.</summary>
    public HomingTarget Of(HomingTarget reserved)
    {
        int index = Source.MarkedHomingPositions.FindIndex(target => ReferenceEquals(target, reserved));
        return index < 0 ? reserved : Copy.MarkedHomingPositions[index];
    }
}
