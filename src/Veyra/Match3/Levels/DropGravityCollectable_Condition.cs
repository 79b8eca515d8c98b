namespace Veyra.Match3;

/// <summary>Holds once enough collectables have dropped to the section's last row, or onto others that lie there.</summary>
public sealed class DropGravityCollectable_Condition : SectionProgressionCondition
{
    [Authored] internal int dropCount;

    public override int SettingsHash => dropCount;

    public override void OnLevelStart(BoardController _boardController) { }

    public override void OnActivated(BoardController _boardController) { }

    public override bool CanProgress(BoardController _boardController)
    {
        var board = _boardController.BoardState;
        int lastRow = Math.Clamp(board.ActiveSection.Position.Y + BoardState.SectionSize.Y - 1, 0, board.Tiles.Height);
        int dropped = 0;
        foreach (var tile in board.Tiles.Items)
            if (IsCollectable(tile) && HasDropped(board, tile!.Position, lastRow)) dropped++;
        return dropped >= dropCount;
    }

    /// <summary>Lets the collectables through to the next section: the first piece in the way of each is destroyed.</summary>
    public override void OnDeactivated(BoardController _boardController)
    {
        var board = _boardController.BoardState;
        var corner = board.ActiveSection.Position;
        int width = board.Tiles.Width, height = board.Tiles.Height;
        // The section without its first and last column and its first row.
        var min = new Int2(Math.Clamp(corner.X + 1, 0, width), Math.Clamp(corner.Y + 1, 0, height));
        var max = new Int2(Math.Clamp(corner.X + BoardState.SectionSize.X - 2, 0, width), Math.Clamp(corner.Y + BoardState.SectionSize.Y - 1, 0, height));
        for (int i = 0; i < board.Tiles.Items.Length; i++)
        {
            if (board.Tiles.Items[i] is not { } tile || !IsCollectable(tile)) continue;
            if (board.Tiles.Contains(tile.Position) && MatchAnalyzer.IsInsideBounds(tile.Position, min, max)) ClearWayBelow(board, tile.Position);
        }
    }

    public override void SerializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData)
    {
        base.SerializeBinary(_stream, _serializeData);
        _stream.WriteInt32(dropCount);
    }

    public override void DeserializeBinary(MemoryStream _stream, Match3Level.BinarySerializeData _serializeData) => dropCount = _stream.ReadInt32();

    // Down the column until the last row is passed. A row off the board counts as past it.
    static bool HasDropped(BoardState board, Int2 position, int lastRow)
    {
        if (position.Y == lastRow) return true;
        for (int y = position.Y + 1; y <= lastRow && y < board.Tiles.Height; y++)
            if (!IsCollectable(board.Tiles[position.X, y])) return false;
        return true;
    }

    static void ClearWayBelow(BoardState board, Int2 position)
    {
        for (int y = position.Y + 1; y < board.Tiles.Height; y++)
        {
            if (board.Tiles[position.X, y] is not { } tile || tile.State == TileState.Destroyed || IsCollectable(tile)) continue;
            tile.DestroyTile(board);
            return;
        }
    }

    static bool IsCollectable(Tile? tile) => tile?.TileArchetype.HasTag(TileTag.GravityCollectable) == true;
}
