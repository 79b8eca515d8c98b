using System.Globalization;

namespace Veyra.Match3;

/// <summary>A box that every match beside it damages.</summary>
public class Box_TileArchetype : TileArchetype<Tile>
{
    protected override string GetTileCode(Tile _tile) => ItemCode + (_tile.Health == 0 ? "1*" : _tile.Health.ToString(CultureInfo.InvariantCulture));

    protected override void OnTileMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) => _tile.Damage(1, _boardState);

    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => _tile.Health;
}
