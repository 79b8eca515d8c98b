using System.Numerics;
using Larkspur.Events;
using Larkspur.Utilities;
using Veyra.Core;
using static Veyra.Match3.DirectionUtils;

namespace Veyra.Match3;

/// <summary>A bomb that spirals out from the tapped square and hits 25 squares, one after the other.</summary>
public class SpiralBomb_BoosterArchetype : BoosterArchetype
{
    /// <summary>The bomb's path, in runs of equal steps.</summary>
    static readonly (Int2 Step, int Count)[] Runs =
    [
        (Right, 1), (Down, 1), (Left, 2), (Up, 2), (Right, 3), (Down, 3), (Left, 4), (Up, 4), (Right, 4),
    ];

    /// <summary>Seconds from one square to the next.</summary>
    [Authored] internal float spiralDamageDelay = 0.1f;

    /// <summary>Seconds to the first square, and back at the end.</summary>
    [Authored] internal float moveToStartTime = 0.5f;

    BoosterProp? spiralBomb;

    public override BoosterType BoosterType => BoosterType.SpiralBomb;

    /// <summary>Tells the booster which object on the level's screen is its bomb.</summary>
    public void SetSprialBomb(SceneObject spiralBomb) => this.spiralBomb = new(spiralBomb);

    public override void OnLevelStart() => RequireBomb().Rest("Unactivated", "armed", "ready", "drawing");

    public override Task<bool> ApplyBooster(Int2 position, BoardController boardController, CancellationToken cancellationToken)
    {
        if (spiralBomb is not { IsThere: true } || Stage is null || !boardController.BoardState.Positioning.IsInPlay(position))
            return Task.FromResult(false);
        AnnounceTap();
        ApplySpiralDamage(position, boardController, cancellationToken).Forget();
        AnnounceApplied();
        return Task.FromResult(true);
    }

    /// <summary>Moves the bomb over the board. Meanwhile, the tiles on its path are held in place.</summary>
    public async Task ApplySpiralDamage(Int2 position, BoardController boardController, CancellationToken cancellationToken)
    {
        var bomb = RequireBomb();
        if (Stage is not { } stage) return;
        var board = boardController.BoardState;
        var squares = ListSquares(position);
        HashSet<Tile> held = [];
        BoosterActive = true;
        try
        {
            foreach (var square in squares)
                if (board.Positioning.IsInPlay(square)
                    && board.Tiles[square] is { TileArchetype: { CanFall: true, TakesDamage: true } } tile && held.Add(tile))
                    tile.Hold(TileHold.Frozen);
            bomb.Set(true, "ready");
            await bomb.MoveTo(PlaceOf(position, stage), moveToStartTime, cancellationToken);
            if (!bomb.IsThere) return;
            bomb.Set(true, "drawing");
            await bomb.Animator.WaitUntilAsync(state => state.NameHash == Animator.Hash("Draws"), cancellationToken);

            List<Tile> hit = [];
            for (int i = 0; i < squares.Count; i++)
            {
                if (cancellationToken.IsCancellationRequested || !bomb.IsThere) return;
                if (board.Positioning.IsInPlay(squares[i])) DamageSquare(squares[i], boardController, stage, held, hit);
                if (i < squares.Count - 1) await bomb.MoveTo(PlaceOf(squares[i + 1], stage), spiralDamageDelay, cancellationToken);
            }
            ReleaseAll(held);
            bomb.Set(false, "armed", "ready", "drawing");
            BoardState.InvokeOnGroupTileDamaged(hit, board.Animation.BoardView.AnimationsEnabled);
            await bomb.Return(moveToStartTime, cancellationToken);
        }
        catch (OperationCanceledException)
        {
            // The level has ended.
        }
        finally
        {
            ReleaseAll(held);
            BoosterActive = false;
        }
    }

    static List<Int2> ListSquares(Int2 centre)
    {
        List<Int2> squares = [centre];
        foreach (var (step, count) in Runs) AddRelative(squares, step, count);
        return squares;
    }

    static void AddRelative(List<Int2> squares, Int2 offset, int repeat)
    {
        for (int i = 0; i < repeat; i++) squares.Add(squares[^1] + offset);
    }

    void DamageSquare(Int2 square, BoardController controller, IBoosterStage stage, HashSet<Tile> held, List<Tile> hit)
    {
        var board = controller.BoardState;
        var tile = board.Tiles[square];
        if (tile is not null) hit.Add(tile);
        if (board.Positioning.AnyCellHasTag(square, CellTag.Obstacle) || tile?.TileArchetype.HasTag(TileTag.Obstacle) == true)
            stage.SpawnBombPFX(square);
        // Released only for its own hit, and not while a lock is over it.
        bool isFreed = tile is not null && held.Contains(tile) && !board.Positioning.AnyCellHasTag(square, CellTag.Lock);
        if (isFreed) tile!.Release(TileHold.Frozen);
        try { controller.DamagePosition(square, true, out _); }
        finally
        {
            if (isFreed) tile!.Hold(TileHold.Frozen);
        }
        EventManager.Fire("SpiralBombDamageTileEvent", this);
    }

    static void ReleaseAll(HashSet<Tile> held)
    {
        foreach (var tile in held) tile.Release(TileHold.Frozen);
        held.Clear();
    }

    static Vector3 PlaceOf(Int2 square, IBoosterStage stage) => stage.BoardToLocalPosition(square) + new Vector3(0.5f, 0.5f, 0);

    BoosterProp RequireBomb() =>
        spiralBomb is { IsThere: true } ? spiralBomb : throw new InvalidOperationException("Spiral bomb has not been set on " + Name);
}
