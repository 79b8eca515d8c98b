namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>What one look at all tiles has found. Whatever a tick needn't do then, it leaves out.</summary>
    struct TileSurvey
    {
        /// <summary>Nothing falls, leaves or animates.</summary>
        public bool AllAtRest;

        /// <summary>Some square with a cell holds no tile.</summary>
        public bool AnyEmpty;

        /// <summary>The hooks that at least one tile has made its own.</summary>
        public PieceHooks Hooks;
    }

    // A tile that some rule has moved in the grid without telling it is put right here, and reported.
    TileSurvey SurveyTiles()
    {
        var survey = new TileSurvey { AllAtRest = true };
        var tiles = Tiles.Items;
        int i = 0;
        for (int x = 0; x < Tiles.Width; x++)
        {
            for (int y = 0; y < Tiles.Height; y++, i++)
            {
                if (tiles[i] is not { } tile)
                {
                    survey.AnyEmpty |= Cells.HasHeldCell[i];
                    continue;
                }
                survey.AllAtRest &= tile.State == TileState.AtRest && tile.AnimationType == AnimationType.None;
                survey.Hooks |= tile.Hooks;
                if ((tile.Position.X != x || tile.Position.Y != y) && tile.Size == Int2.One) RepairTilePosition(tile, new(x, y));
            }
        }
        return survey;
    }

    void RepairTilePosition(Tile tile, Int2 place)
    {
        EngineLog.Error($"Tile {tile.TileArchetype.Name} at array position ({place.X}, {place.Y}) was incorrectly marked with position {tile.Position}, attempting to repair");
        if (Tiles.Contains(tile.Position) && Tiles[tile.Position] == tile) Tiles[tile.Position] = null;
        tile.Position = place;
    }
}
