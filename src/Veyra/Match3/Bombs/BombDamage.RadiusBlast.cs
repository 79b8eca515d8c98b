namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>One round blast. Which squares it reaches is settled before it does any damage.</summary>
    sealed class RadiusBlast
    {
        readonly Int2 centre;
        readonly BoardState boardState;
        Cell? spreadableCell;

        /// <summary>The squares by their distance from the centre, rounded up.</summary>
        readonly List<Int2>[] rings;

        /// <summary>Every tile on a line from the centre, whether or not it stays there until its ring is hit.</summary>
        readonly List<Tile> markedTiles = [];

        readonly HashSet<Int2> spreadPositions = [];

        public RadiusBlast(Int2 centre, int radius, BoardState boardState, Cell? spreadableCell)
        {
            this.centre = centre;
            this.boardState = boardState;
            this.spreadableCell = spreadableCell;
            rings = new List<Int2>[Math.Max(0, radius + 1)];
            var reached = new Grid<bool>(boardState.Tiles.Width, boardState.Tiles.Height);
            for (int i = 0; i < rings.Length; i++)
            {
                rings[i] = [];
                foreach (var position in boardState.AllPositions)
                {
                    if (reached[position] || DistanceBetween(position, centre) > i || !boardState.Positioning.IsInPlay(position)) continue;
                    reached[position] = true;
                    bool isShielded = MarkTiles(position);
                    MarkSpreading(position);
                    if (!isShielded) rings[i].Add(position);
                }
            }
        }

        public async Task Run()
        {
            var left = new List<Tile>(markedTiles);
            for (int i = 0; i < rings.Length; i++)
            {
                if (rings[i].Count == 0) continue;
                foreach (var position in rings[i])
                {
                    if (boardState.Damage(position, 1, centre) is { } tile) left.Remove(tile);
                    Spread(position);
                }
                if (i < rings.Length - 1) await boardState.Animation.WaitDelay(boardState.Animation.BoardView.AnimationSettings.RadiusBombSpreadSpeed);
                else DamageMovedTiles(left);
            }
            ReportGroup(markedTiles, boardState);
        }

        /// <summary>Marks the tiles on the way to a square. True when one before it stops the damage.</summary>
        bool MarkTiles(Int2 position)
        {
            foreach (var point in PositionUtilities.GetPointsOnLine(centre, position))
            {
                if (!boardState.Positioning.IsInsideBoard(point) || boardState.Tiles[point] is not { } tile) continue;
                if (!markedTiles.Contains(tile)) markedTiles.Add(tile);
                if (!PropogateDamage(tile)) return point != position;
            }
            return false;
        }

        /// <summary>Marks the squares on the way over which a cell may spread, from where the first such cell lies.</summary>
        void MarkSpreading(Int2 position)
        {
            bool spreading = spreadableCell is not null;
            foreach (var point in PositionUtilities.GetPointsOnLine(centre, position))
            {
                if (!boardState.Positioning.CellCanAcceptTile(point)) spreading = false;
                else if (spreading) spreadPositions.Add(point);
                else if (FindSpreadable(point, boardState) is { } found)
                {
                    spreadableCell = found;
                    spreading = true;
                }
            }
        }

        /// <summary>Tiles that have left their square before their ring was hit don't escape.</summary>
        void DamageMovedTiles(List<Tile> tiles)
        {
            foreach (var tile in tiles)
            {
                tile.Damage(1, boardState, centre);
                Spread(tile.Position);
            }
        }

        void Spread(Int2 position)
        {
            if (spreadableCell is { } cell && spreadPositions.Contains(position)) SpawnSpreadable(cell, position, boardState);
        }
    }
}
