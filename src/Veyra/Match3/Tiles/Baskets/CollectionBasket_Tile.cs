namespace Veyra.Match3;

/// <summary>Holds collectables that matches beside it take out one by one.</summary>
public sealed class CollectionBasket_Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, int _collectableCount, Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile)
{
    public int CollectablesRemaining = _collectableCount;

    public override int LayoutHash => base.LayoutHash * 31 + CollectablesRemaining;

    /// <summary>Whether a square lies at one of the basket's sides.</summary>
    public bool IsBeside(Int2 _position)
    {
        // How far the square lies outside the basket, which reaches to the right and upwards.
        int across = Math.Max(Position.X - _position.X, _position.X - (Position.X + Size.X - 1));
        int down = Math.Max(Position.Y - Size.Y + 1 - _position.Y, _position.Y - Position.Y);
        return Math.Max(across, 0) + Math.Max(down, 0) == 1;
    }
}
