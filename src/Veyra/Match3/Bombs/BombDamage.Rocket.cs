using Larkspur.Events;
using Larkspur.GameFramework;
using static Veyra.Match3.DirectionUtils;

namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Flies in a straight line, one square per step, and hits all it passes until it leaves the section or is stopped.</summary>
    internal sealed class Rocket
    {
        /// <summary>
        /// Tiles that were in its path when it was fired and haven't been hit yet. They are hit even if they fall out of the way.
        /// </summary>
        public readonly List<Tile> MarkDamageTiles = [];

        /// <summary>Each tile once, in the order in which they were hit.</summary>
        public readonly List<Tile> DamagedTiles = [];

        /// <summary>Its starting square. Whatever drops onto it during the flight is hit too.</summary>
        public readonly Int2 LastPosition;

        public readonly Int2 BombTilePosition;
        public readonly Int2 TravelDirection;
        public readonly BoardState BoardState;
        public Int2 Position;

        /// <summary>The cell that it spreads along its path.</summary>
        public Cell? SpreadableCell;

        public bool Active = true;

        /// <summary>The first step hits the starting square.</summary>
        public bool IsFirstTile = true;

        /// <summary>Cells don't spread across a hole in the board.</summary>
        public bool CanStillSpread = true;

        public Rocket(BoardState boardState, Int2 position, Int2 travelDirection, Int2 bombTilePosition, Cell? spreadableCell)
        {
            BoardState = boardState;
            LastPosition = Position = position;
            TravelDirection = travelDirection;
            BombTilePosition = bombTilePosition;
            SpreadableCell = spreadableCell;
            for (var place = position; boardState.Positioning.IsInPlay(place); place += travelDirection)
                if (boardState.Tiles[place] is { } tile) MarkDamageTiles.Add(tile);
        }

        /// <summary>Moves one step. False if it had stopped before, or has left the section.</summary>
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

        public bool IsBehind(Int2 position) => TravelDirection switch
        {
            { X: < 0 } => position.X > Position.X,
            { X: > 0 } => position.X < Position.X,
            { Y: < 0 } => position.Y > Position.Y,
            _ => position.Y < Position.Y,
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
            if (BoardState.Positioning.IsInsideBoard(LastPosition) && BoardState.Tiles[LastPosition] is { } arrived
                && !DamagedTiles.Contains(arrived))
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

    /// <summary>Two rockets clear a row.</summary>
    public static Task DamageHorizontalRowTiles(Int2 bombTilePos, BoardState boardState, Cell? spreadableCell) =>
        DamageLine(bombTilePos, Left, Right, boardState, spreadableCell);

    /// <summary>Two rockets clear a column.</summary>
    public static Task DamageVerticalRowTiles(Int2 bombTilePos, BoardState boardState, Cell? spreadableCell) =>
        DamageLine(bombTilePos, Up, Down, boardState, spreadableCell);

    /// <summary>Four rockets clear a row and a column.</summary>
    public static async Task DamageBothRowTiles(Int2 bombTilePos, BoardState boardState)
    {
        AnnounceRockets(boardState, boardState);
        boardState.Damage(bombTilePos, 1, bombTilePos);
        var cell = FindSpreadable(bombTilePos, boardState);
        Rocket[] rockets = [Fire(Left), Fire(Right), Fire(Up), Fire(Down)];
        await WaitForNextSquare(boardState);
        await Fly(rockets, boardState);
        InvokeCascadeGemGainEvent(rockets, boardState);

        Rocket Fire(Int2 direction) => new(boardState, bombTilePos + direction, direction, bombTilePos, cell);
    }

    /// <summary>Twelve rockets clear three rows, and then three columns.</summary>
    public static async Task DamageTripleRowTiles(Bomb_Tile bombTile, BoardState boardState)
    {
        AnnounceRockets(bombTile, boardState);
        var centre = bombTile.Position;
        boardState.Damage(centre, 1, centre);
        var centreCell = FindSpreadable(centre, boardState);
        bool goesDown = PropogateDamage(boardState.Damage(centre + Down, 1, centre));
        bool goesUp = PropogateDamage(boardState.Damage(centre + Up, 1, centre));
        var upCell = SpreadTo(centre + Up);
        var downCell = SpreadTo(centre + Down);

        Rocket[] rows =
        [
            Fire(Left, Left, centreCell),
            Fire(Left + Up, Left, upCell ?? centreCell),
            Fire(Left + Down, Left, downCell ?? centreCell),
            Fire(Right, Right, centreCell),
            Fire(Right + Up, Right, upCell ?? centreCell),
            Fire(Right + Down, Right, downCell ?? centreCell),
        ];
        Rocket[] up = [Fire(Up, Up, upCell), Fire(Left + Up, Up, centreCell), Fire(Right + Up, Up, centreCell)];
        Rocket[] down = [Fire(Down, Down, downCell), Fire(Left + Down, Down, centreCell), Fire(Right + Down, Down, centreCell)];
        await WaitForNextSquare(boardState);
        down[0].Active = goesDown;
        up[0].Active = goesUp;
        await Fly(rows, boardState);
        await boardState.Animation.WaitDelay(boardState.Animation.BoardView.AnimationSettings.LargeBombComboRowDelay);
        await Fly([.. down, .. up], boardState);
        InvokeCascadeGemGainEvent([.. rows, .. up, .. down], boardState);

        Rocket Fire(Int2 start, Int2 direction, Cell? cell) => new(boardState, centre + start, direction, centre, cell);

        Cell? SpreadTo(Int2 position)
        {
            if (centreCell is null) return FindSpreadable(position, boardState);
            return SpawnSpreadable(centreCell, position, boardState) ? centreCell : null;
        }
    }

    /// <summary>Reports everything that rockets have hit as one group, for the live event that counts it.</summary>
    internal static void InvokeCascadeGemGainEvent(Rocket[] rockets, BoardState boardState)
    {
        if (!boardState.Animation.BoardView.AnimationsEnabled || Service.TryGet<ICascadeEvent>() is not { IsEventActive: true }) return;
        List<Tile> hit = [.. rockets.SelectMany(rocket => rocket.DamagedTiles)];
        if (hit.Count > 0) ReportGroup(hit, boardState);
    }

    static async Task DamageLine(Int2 position, Int2 back, Int2 forth, BoardState boardState, Cell? spreadableCell)
    {
        AnnounceRockets(boardState, boardState);
        Rocket[] rockets =
        [
            new(boardState, position + back, back, position, spreadableCell),
            new(boardState, position + forth, forth, position, spreadableCell),
        ];
        boardState.Damage(position, 1, position);
        await WaitForNextSquare(boardState);
        if (spreadableCell is null && FindSpreadable(position, boardState) is { } found)
            foreach (var rocket in rockets) rocket.SpreadableCell = found;
        await Fly(rockets, boardState);
        InvokeCascadeGemGainEvent(rockets, boardState);
    }

    /// <summary>Moves rockets in step until all have stopped.</summary>
    static async Task Fly(Rocket[] rockets, BoardState boardState)
    {
        while (true)
        {
            bool anyFlew = false;
            foreach (var rocket in rockets) anyFlew |= rocket.DamageNext();
            if (!anyFlew) return;
            await WaitForNextSquare(boardState);
        }
    }

    static Task WaitForNextSquare(BoardState boardState) =>
        boardState.Animation.WaitDelay(boardState.Animation.BoardView.AnimationSettings.RowBombDamageSpreadSpeed);

    static void AnnounceRockets(object sender, BoardState boardState)
    {
        if (boardState.IsWatched) EventManager.Fire("RocketRunning", sender);
    }
}
