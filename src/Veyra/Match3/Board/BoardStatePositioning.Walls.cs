namespace Veyra.Match3;

public sealed partial class BoardStatePositioning
{
    public bool IsWallAtDirection(Int2 _position, Direction _direction) => _direction switch
    {
        Direction.Up => IsWallBelow(_position.X, _position.Y - 1),
        Direction.Down => IsWallBelow(_position.X, _position.Y),
        Direction.Left => IsWallRightOf(_position.X - 1, _position.Y),
        _ => IsWallRightOf(_position.X, _position.Y),
    };

    /// <summary>For two neighbours.</summary>
    public bool IsWallBetweenPositions(Int2 _positionA, Int2 _positionB) => _positionA.X == _positionB.X
        ? IsWallBelow(_positionA.X, _positionA.Y >= _positionB.Y ? _positionA.Y - 1 : _positionA.Y)
        : IsWallRightOf(_positionA.X >= _positionB.X ? _positionA.X - 1 : _positionA.X, _positionA.Y);

    bool IsWallBelow(int x, int y) => IsInsideBoard(x, y) && boardState.HorizontalWalls[x, y];

    bool IsWallRightOf(int x, int y) => IsInsideBoard(x, y) && boardState.VerticalWalls[x, y];
}
