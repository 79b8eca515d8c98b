namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>The kinds whose hooks for the whole board run, in the order in which they came.</summary>
    readonly List<ICellTileArchetype> uniqueArchetypesOnBoard = [];

    public void RegisterArchetypeOnBoard(ICellTileArchetype _archetype)
    {
        // Few kinds lie on a board, and neighbours are often of one kind.
        for (int i = uniqueArchetypesOnBoard.Count - 1; i >= 0; i--)
            if (ReferenceEquals(uniqueArchetypesOnBoard[i], _archetype)) return;
        uniqueArchetypesOnBoard.Add(_archetype);
    }

    internal void RegisterArchetypesOnBoard()
    {
        uniqueArchetypesOnBoard.Clear();
        ICellTileArchetype? last = null;
        foreach (var tile in Tiles.Items)
            if (tile is not null && tile.TileArchetype != last) RegisterArchetypeOnBoard(last = tile.TileArchetype);
        foreach (var cell in Cells.Items)
            if (cell is not null && cell.CellArchetype != last) RegisterArchetypeOnBoard(last = cell.CellArchetype);
    }
}
