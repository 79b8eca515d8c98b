namespace Veyra.Match3;

/// <summary>Makes plain cells, and is the base of most factories of special ones.</summary>
public class Standard_CellFactory : CellFactory, ISizableFactory
{
    [Authored] internal Int2 size = Int2.One;

    /// <summary>Where tiles on the cell fall.</summary>
    [Authored] internal Direction gravity = Direction.Down;

    [Authored] internal int startingHealth = 1;

    public Int2 Size => size;

    public Direction Gravity => gravity;

    public int StartingHealth => startingHealth;

    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new(CellArchetype, _position, size, gravity, startingHealth, _entry);
}
