namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Flies straight on, one square a step, and hits what it passes, until it leaves the section or something stops it.</summary>
    internal sealed class Rocket
    {
        /// <summary>Tiles that stood in its way when it was fired and haven't been hit yet. Those that fall out of its way don't escape.</summary>
        public readonly List<Tile> MarkDamageTiles = [];

        /// <summary>In the order in which it hit them, each once.</summary>
        public readonly List<Tile> DamagedTiles = [];

        /// <summary>Where it began. Whatever drops onto that square while it flies is hit too.</summary>
        public readonly Int2 LastPosition;

        public readonly Int2 BombTilePosition;
        public readonly Int2 TravelDirection;
        public readonly BoardState BoardState;
        public Int2 Position;

        /// <summary>A cell that it lays along its way.</summary>
        public Cell? SpreadableCell;

        public bool Active = true;

        /// <summary>The first step hits the square on which it begins.</summary>
        public bool IsFirstTile = true;

        /// <summary>Cells don't spread across a hole in the board.</summary>
        public bool CanStillSpread = true;

        public Rocket(BoardState _boardState, Int2 _position, Int2 _travelDirection, Int2 _bombTilePosition, Cell? _spreadableCell)
        {
            BoardState = _boardState;
            LastPosition = Position = _position;
            TravelDirection = _travelDirection;
            BombTilePosition = _bombTilePosition;
            SpreadableCell = _spreadableCell;
            for (var place = _position; _boardState.Positioning.IsInPlay(place); place += _travelDirection)
                if (_boardState.Tiles[place] is { } tile) MarkDamageTiles.Add(tile);
        }

        /// <summary>One step. False when it had stopped before, or has left the section.</summary>
        public bool DamageNext()
        {
            if (!Active) return false;
            if (!IsFirstTile) Position += TravelDirection;
            if (!BoardState.Positioning.IsInPlay(Position)) return Active = false;
            if (BoardState.Positioning.CellExistsAtPosition(Position)) DamagePosition();
            else
            {
                SpreadableCell = null;
                CanStillSpread = false;
            }
            IsFirstTile = false;
            return true;
        }

        public bool IsBehind(Int2 _position) => TravelDirection switch
        {
            { X: < 0 } => _position.X > Position.X,
            { X: > 0 } => _position.X < Position.X,
            { Y: < 0 } => _position.Y > Position.Y,
            _ => _position.Y < Position.Y,
        };

        void DamagePosition()
        {
            var hit = BoardState.Damage(Position, 1, BombTilePosition);
            if (hit is not null) CountHit(hit);
            for (int i = 0; i < MarkDamageTiles.Count;)
            {
                if (IsBehind(MarkDamageTiles[i].Position)) DamageTile(MarkDamageTiles[i]);
                else i++;
            }
            if (BoardState.Positioning.IsInsideBoard(LastPosition) && BoardState.Tiles[LastPosition] is { } arrived && !DamagedTiles.Contains(arrived))
                DamageTile(arrived);
            if (CanStillSpread) Spread();
            Active = PropogateDamage(hit);
        }

        void Spread()
        {
            if (SpreadableCell is null) SpreadableCell = FindSpreadable(Position, BoardState);
            else if (!SpawnSpreadable(SpreadableCell, Position, BoardState)) SpreadableCell = null;
        }

        void DamageTile(Tile tile)
        {
            tile.Damage(1, BoardState, BombTilePosition);
            CountHit(tile);
        }

        void CountHit(Tile tile)
        {
            MarkDamageTiles.Remove(tile);
            if (!DamagedTiles.Contains(tile)) DamagedTiles.Add(tile);
        }
    }
}
