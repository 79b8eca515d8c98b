using System.Numerics;

namespace Veyra.Match3;

// Hints move a tile by frames. Nobody waits for them, and every other movement ends them.
partial class TweenTransform_TileViewArchetype<TileType, TileViewType>
{
    /// <summary>How far a tile leans towards the square that it should go to.</summary>
    const float HintDistance = 0.5f;

    /// <summary>How large a tile grows that should be tapped.</summary>
    const float HintScale = 1.6f;

    public override void OnTileHint(TileType _tile, TileViewType _tileView, Int2 _hintMovePosition, BoardController _boardController, AnimationSettings _settings)
    {
        RequireBoardUI();
        var cancel = _tileView.GetLerpToken();
        if (_hintMovePosition == _tile.Position) PulseAsync(_tileView, _settings, cancel).Forget();
        else NudgeAsync(_tileView, LocalPosition(_hintMovePosition), _settings, cancel).Forget();
    }

    public override void OnTileHintGroup(TileType _tile, StandardColour_TileViewData _tileView, AnimationSettings _settings)
    {
        if (_tileView.ShadowHighlightDisplay != null) DisplayHighlightAnimation(_tile, _tileView, _settings, _tileView.GetLerpToken()).Forget();
    }

    static async Task NudgeAsync(TileViewType tileView, Vector2 target, AnimationSettings settings, CancellationToken cancel)
    {
        var start = tileView.Position;
        var way = target - start;
        if (way != Vector2.Zero) way = Vector2.Normalize(way) * HintDistance;
        await PlayHint(tileView, settings, cancel, amount => tileView.Position = start + way * Math.Clamp(amount, 0, 1));
    }

    static async Task PulseAsync(TileViewType tileView, AnimationSettings settings, CancellationToken cancel)
    {
        await PlayHint(tileView, settings, cancel, amount => tileView.Scale = new(1 + (HintScale - 1) * Math.Clamp(amount, 0, 1)));
        // Also when it was cut short, unless the tile is vanishing.
        if (!tileView.Destroyed) tileView.Scale = Vector2.One;
    }

    static async Task PlayHint(TileViewType tileView, AnimationSettings settings, CancellationToken cancel, Action<float> show)
    {
        tileView.LerpAnimationActive = true;
        for (float timer = 0; timer < settings.AIHintAnimationTime && !cancel.IsCancellationRequested; timer += Clock.DeltaTime)
        {
            show(settings.HintAnimationCurve.Evaluate(timer / settings.AIHintAnimationTime));
            await Wait.NextFrame();
        }
        tileView.LerpAnimationActive = false;
    }

    /// <summary>Lights a tile of the hinted match up. The one that the player holds stays as it is, and lit at the end.</summary>
    async Task DisplayHighlightAnimation(TileType tile, StandardColour_TileViewData tileView, AnimationSettings settings, CancellationToken cancel)
    {
        var display = tileView.ShadowHighlightDisplay
            ?? throw new InvalidOperationException($"{tile.TileId} is missing its shadow highlight display. All standard colour tiles should have one.");
        float progress = 0;
        tileView.LerpAnimationActive = true;
        for (float timer = 0; timer < settings.AIHintAnimationTime && !cancel.IsCancellationRequested;)
        {
            bool isSelected = IsSelected(tile);
            if (!isSelected && display != null) display.SetHighlightAmount(settings.HintAnimationCurve.Evaluate(progress));
            await Wait.NextFrame();
            timer += Clock.DeltaTime;
            if (!isSelected) progress = Math.Clamp(timer / settings.AIHintAnimationTime, 0, 1);
        }
        tileView.LerpAnimationActive = false;
        if (display == null) return;
        if (IsSelected(tile)) display.SetHighlightAmount(1);
        else display.SetHighlightActive(false);
    }

    bool IsSelected(TileType tile) => BoardUI is { } board && (board.TouchDownCell ?? board.SelectedCell) == tile.Position;
}
