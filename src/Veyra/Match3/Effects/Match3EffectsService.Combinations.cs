using Larkspur.Widgets;

namespace Veyra.Match3;

// Two bombs that become one, and what a rainbow bomb does to the pieces that it chooses.
partial class Match3EffectsService
{
    /// <summary>How long the last sparks of a marker fly on, in seconds.</summary>
    const float MarkerFadeTime = 1;

    public async Task SpawnBoosterCombine(Bomb_Tile _tileA, SceneObject_TileViewData _tileAView, Bomb_Tile _tileB, SceneObject_TileViewData _tileBView, CancellationToken _cancel)
    {
        var recycler = boosterCombineRecycler ?? throw new InvalidOperationException("boosterCombineRecycler is null");
        var effect = recycler.GetNew();
        var combination = effect.GetComponent<BoosterCombineEffect>() ?? throw new InvalidOperationException($"{effect.Name} is missing BoosterCombineEffect component");
        await combination.PlayBoosterCombine(_tileA, _tileAView, _tileB, _tileBView, _cancel);
        recycler.Release(effect);
    }

    /// <summary>Marks a piece that is about to change.</summary>
    /// <param name="_time">In seconds.</param>
    public async Task ShowRainbowReplaceMarker(Int2 _position, float _time, CancellationToken _cancel)
    {
        if (Board is not { } board || rainbowReplaceRecycler is null) return;
        var marker = Burst(rainbowReplaceRecycler);
        try
        {
            marker.LocalPosition = board.BoardToLocalPosition(_position);
            var light = marker.Object.GetComponentInChildren<ParticleSystem>();
            light?.SetEmission(true);
            await Wait.Seconds(_time, _cancel);
            if (marker.Object == null) return;
            light?.SetEmission(false);
            await Wait.Seconds(MarkerFadeTime, _cancel);
        }
        finally { rainbowReplaceRecycler.Release(marker.Object); }
    }

    public void ShowRainbowTargetLine(Int2 _position, Int2 _targetPosition, CancellationToken _cancel)
    {
        if (rainbowTargetLineRecycler is not null) ShowTargetLine(_position, _targetPosition, rainbowTargetLineRecycler, 0, _cancel).Forget();
    }

    /// <summary>Draws a line of light from one square to another.</summary>
    /// <param name="_delayBeforeDestroy">Seconds for which it stays.</param>
    public async Task ShowTargetLine(Int2 _position, Int2 _targetPosition, SceneObjectRecycler _targetLineRecycler, float _delayBeforeDestroy, CancellationToken _cancel)
    {
        if (Board is not { } board) return;
        var line = _targetLineRecycler.GetNew();
        var trail = line.GetComponentInChildren<TrailRenderer>();
        line.Transform.LocalPosition = board.BoardToLocalPosition(_position);
        trail?.Clear();
        try
        {
            await Wait.NextFrame(_cancel);      // so that the trail begins here
            float seconds = ViewLibrary.AnimationSettings.RainbowComboReplaceTime * 2;
            await new TweenSequence()
                .Append(line.Transform.TweenPosition(board.BoardToLocalPosition(_targetPosition), seconds))
                .AppendInterval(_delayBeforeDestroy).Wait(_cancel);
        }
        catch (OperationCanceledException) { }      // the level has ended
        ReleaseAfter(line, trail?.PointLifetime ?? 0, _targetLineRecycler, _cancel).Forget();
    }

    /// <summary>Lets a trail fade before its object goes back to the pool.</summary>
    static async Task ReleaseAfter(SceneObject thing, float seconds, SceneObjectRecycler recycler, CancellationToken cancel)
    {
        try { await Wait.Seconds(seconds, cancel); }
        catch (OperationCanceledException) { }      // the level has ended
        recycler.Release(thing);
    }
}
