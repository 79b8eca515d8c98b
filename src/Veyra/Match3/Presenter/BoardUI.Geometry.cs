using System.Numerics;

namespace Veyra.Match3;

// On the board, y counts rows from the top. In the container a cell is one unit wide and y goes up.
partial class BoardUI
{
    public Vector3 BoardToLocalPosition(Int2 _position) => new(_position.X, -_position.Y, 0);

    public Vector3 BoardToLocalPosition(Int3 _position) => BoardToLocalPosition(_position.XY);

    public Vector3 BoardToWorldPosition(Int2 _position) => IsContainerGone ? Vector3.Zero : BoardContainer.TransformPoint(BoardToLocalPosition(_position));

    public Int2 LocalPositionToBoard(Vector3 _point) => new((int)MathF.Round(_point.X), -(int)MathF.Round(_point.Y));

    public Int2 WorldPositionToBoard(Vector3 _point) => IsContainerGone ? Int2.Zero : LocalPositionToBoard(BoardContainer.InverseTransformPoint(_point));

    /// <summary>Puts a mask wherever tiles fall in from outside the board.</summary>
    void RegenerateSpriteMasks()
    {
        effectsService.ReleaseAllSpriteMasks(false);
        foreach (var cell in activeCellViews.Keys)
        {
            if (cell.Position.Z != 0) continue;
            var entry = BoardState.Positioning.GetNegativeTileFallDownPosition(cell.Position.XY);
            if (!BoardState.Positioning.CellExistsAtPosition(entry)) effectsService.SpawnFallTileSpriteMask(BoardToLocalPosition(entry));
        }
    }
}
