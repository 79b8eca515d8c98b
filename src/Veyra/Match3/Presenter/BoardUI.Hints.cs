using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.Match3;

// If the player hesitates, a hint shows a move: the same one again until the board changes.
partial class BoardUI
{
    float hintTimer;
    AIMove? hint;
    IFTUEService? iFTUEServiceCache;

    /// <summary>The first lesson guides the player by itself.</summary>
    bool fTUEHintsEnabled
    {
        get
        {
            iFTUEServiceCache ??= Service.TryGet<IFTUEService>();
            return iFTUEServiceCache is not { FTUEActive: true } tutorial || tutorial.ActiveFTUE > FTUESectionId.Match3Introduction;
        }
    }

    float HintInterval => boardController.BoardView.AnimationSettings.AIHintTime;

    void BeginHints()
    {
        hint = null;
        hintTimer = restrictedSwapTiles is null ? 0 : HintInterval;     // the lesson's own move is shown at once
    }

    bool IsHintDue()
    {
        if (fTUEHintsEnabled) hintTimer += Clock.DeltaTime;
        if (hintTimer < HintInterval || gameComplete) return false;
        hintTimer = 0;
        return true;
    }

    async Task ShowNextHint(CancellationToken cancel)
    {
        if (flashGravityOccasionally) FlashGravity();
        if (restrictedSwapTiles is { } swap) hint = new(AIMove.MoveType.SwapTiles, swap.TileAStartPosition, swap.TileBStartPosition);
        else if (restrictedTapTile is { } only) hint = new(AIMove.MoveType.TapTile, only.Position);
        hint ??= await FindAIMove(AIMoveSearchType.LargestMatch);
        // The player may have moved or left during the search.
        if (hint is { } move && pendingSwap is null && pendingTap is null && !cancel.IsCancellationRequested) ShowHint(move);
    }

    void ShowHint(AIMove move)
    {
        if (BoardState.Tiles[move.TileA] is not { } hintTile) return;
        var target = move.Type == AIMove.MoveType.SwapTiles ? move.TileB : hintTile.Position;
        if (move.MatchColour is { } colour && (hintTile as IMatchableTile)?.Colour is var own
            && own != colour && own != TileColour.Wildcard)
        {
            // The hint moves the tile that has the colour of the match. A wildcard has any.
            target = move.TileA;
            hintTile = BoardState.Tiles[move.TileB];
        }
        if (hintTile is not null && activeTileViews.TryGetValue(hintTile, out var view)
            && view.ViewData is TweenTransform_TileViewData { LerpAnimationActive: false })
        {
            view.ViewArchetype.OnHint(hintTile, view.ViewData, target, boardController, ViewLibrary.AnimationSettings);
            SetUpOnHintGroupEvent(move, hintTile);
        }
        if (ThreadUtilities.IsEngineMainThread) EventManager.Fire("TileHint", this);
    }

    /// <summary>Highlights the other tiles of the match that the move makes, found by trying it on a copy of the board.</summary>
    void SetUpOnHintGroupEvent(AIMove move, Tile hintTile)
    {
        var copy = boardController.Clone();
        TileMatch? first = null;
        copy.BoardState.Matches.OnMatch += match => first ??= match;
        Match3AI.PerformAIMove(copy, move, 1);
        foreach (var matched in first?.Tiles ?? [])
        {
            if (matched.TileArchetype != hintTile.TileArchetype) continue;
            var (tile, view) = activeTileViews.FirstOrDefault(entry => entry.Key.TileId == matched.TileId);
            if (tile is null)
            {
                EngineLog.Error("Hint group trying to activate on tile view that doesn't exist!");
                continue;
            }
            if (view.ViewData is not SceneObject_TileViewData { SceneObject.IsDestroyed: false }) return;
            if (view.ViewData is not StandardColour_TileViewData gem || gem.ShadowHighlightDisplay == null) continue;
            if (matched is StandardColour_Tile coloured && hintTile is StandardColour_Tile hinted && coloured.Colour != hinted.Colour)
                continue;
            view.ViewArchetype.OnHintGroup(matched.TileId == hintTile.TileId ? hintTile : matched, gem, ViewLibrary.AnimationSettings);
        }
    }

    /// <summary>Searches a copy of the board on another thread.</summary>
    async Task<AIMove?> FindAIMove(AIMoveSearchType searchType)
    {
        match3AI.BoardController = boardController.Clone();
        return await Background.Run(() => match3AI.GetPossibleMove(searchType));
    }

    // The game can play a level by itself.

    /// <summary>How it chooses its moves; null if the player makes them.</summary>
    public AIMoveSearchType? AISimulateStrategy { get; set; }

    /// <summary>Whether it waits for the space key before each move.</summary>
    public bool AIWaitForSpaceKeyDown { get; set; }

    public bool SimulatingWithAI => AISimulateStrategy is not null;

    async Task SimulateAIMove(CancellationToken cancel)
    {
        if (AISimulateStrategy is null) throw new InvalidOperationException("No AI simulation strategy set");
        while (AIWaitForSpaceKeyDown && SimulatingWithAI && !Input.WasPressed(Key.Space)) await Wait.NextFrame(cancel);
        if (AISimulateStrategy is not { } strategy) return;
        var found = await FindAIMove(strategy);
        if (boardController.TurnsRemaining < 1 || cancel.IsCancellationRequested) return;
        if (found is not { } move)
        {
            EngineLog.Error("No AI move possible");
            return;
        }
        if (move.Type == AIMove.MoveType.TapTile) pendingTap = move.TileA;
        else
        {
            var tileA = BoardState.Tiles[move.TileA]
                ?? throw new InvalidOperationException($"Invalid AI move, no tile found at position: int2({move.TileA.X}, {move.TileA.Y})");
            pendingSwap = SwapOf(tileA, move.TileB);
            ShowSwap(pendingSwap);
            await WaitAllAnimationsComplete(cancel);
        }
        AIMoveMade?.Invoke(move);
    }
}
