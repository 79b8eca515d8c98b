namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>Several gems were hit together on a board that somebody watches. Shared by all boards.</summary>
    public static event Action<IReadOnlyList<Tile>>? OnGemGroupDamaged;

    public event Action<Tile>? TileDestroyed;
    public event Action<Tile>? TileDamaged;
    public event Action<Int2>? PositionDamaged;
    public event Action<Cell>? CellDestroyed;
    public event Action<Cell>? CellDamaged;
    public event Action<Bomb_Tile>? BombExploded;

    /// <summary>A piece has given the player more turns.</summary>
    public event Action<int>? OnTurnCountAltered;

    /// <summary>Hits the tile and every cell of a square in play.</summary>
    /// <param name="_damageSource">The square from which the hit came.</param>
    /// <returns>The tile that stood there, if any.</returns>
    public Tile? Damage(Int2 _position, int _amount, Int2? _damageSource = null)
    {
        if (!Positioning.IsInPlay(_position)) return null;
        var tile = Tiles[_position];
        tile?.Damage(_amount, this, _damageSource);
        for (int layer = 0; layer < Cells.Layers; layer++) Cells[_position.X, _position.Y, layer]?.Damage(_amount, this);
        PositionDamaged?.Invoke(_position);
        return tile;
    }

    public void OnTileDamaged(Tile _tile) => TileDamaged?.Invoke(_tile);

    public void OnCellDamaged(Cell _cell) => CellDamaged?.Invoke(_cell);

    public void OnBombExploded(Bomb_Tile _bomb) => BombExploded?.Invoke(_bomb);

    /// <summary>Counts a collected tile for every goal that is enabled.</summary>
    public void CollectGoalTile(Tile _tile)
    {
        foreach (var goal in Goals)
            if (goal.Enabled) goal.CollectTile(_tile);
    }

    /// <inheritdoc cref="CollectGoalTile"/>
    public void CollectGoalCell(Cell _cell)
    {
        foreach (var goal in Goals)
            if (goal.Enabled) goal.CollectCell(_cell);
    }

    public void AddTurns(int _turnCount) => OnTurnCountAltered?.Invoke(_turnCount);

    /// <param name="_animationsEnabled">Whether the board's view shows anything; copies stay silent.</param>
    public static void InvokeOnGroupTileDamaged(IReadOnlyList<Tile> _tilesDamaged, bool _animationsEnabled)
    {
        if (_animationsEnabled) OnGemGroupDamaged?.Invoke(_tilesDamaged);
    }

    public static void OnMatchGemGroupDamaged(TileMatch _tileMatch) => OnGemGroupDamaged?.Invoke(_tileMatch.Tiles);
}
