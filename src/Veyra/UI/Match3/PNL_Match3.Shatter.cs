using System.Numerics;
using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

// Gems that are matched or destroyed splinter. One emitter serves all, and moves to wherever something breaks.
partial class PNL_Match3
{
    /// <summary>Larger matches leave a bomb, into which their gems fly whole.</summary>
    const int LargestShatteringMatch = 3;

    [Authored] ParticleSystem? match3GemShatterParticles;

    /// <summary>For each piece that breaks.</summary>
    [Authored] int shatterParticleEmitCount = 10;

    /// <summary>The colours of the gems' splinters; white where there is none.</summary>
    [Authored] Dictionary<TileColour, Color> shatterColours = [];

    void ListenForShatter()
    {
        EventManager.Listen<TileMatchEvent>(OnMatch3TileMatched, this);
        EventManager.Listen<TileDestroyedEvent>(OnMatch3TileDestroyed, this);
    }

    void OnMatch3TileMatched(object _sender, TileMatchEvent _event)
    {
        if (_event.TileCount > LargestShatteringMatch || Match3.BoardUI is not { } board) return;
        foreach (var tile in _event.Tiles)
        {
            if (tile.AnimationType != AnimationType.TileMatched || board.GetTileViewData(tile, false) is not TweenTransform_TileViewData view) continue;
            EmitDelayedPFX(match3GemShatterParticles, new(view.Position, 0), board.ViewLibrary.AnimationSettings.MatchedGemShatterPFXDelay, GetShatterColour(_event.TileColour)).Forget();
        }
    }

    void OnMatch3TileDestroyed(object _sender, TileDestroyedEvent _event)
    {
        if (Match3.BoardUI is not { } board) return;
        if (_event.Tile.TileArchetype is not StandardColour_TileArchetype) return;
        EmitDelayedPFX(match3GemShatterParticles, _event.TilePosition, board.ViewLibrary.AnimationSettings.DestroyGemShatterPFXDelay, GetShatterColour(_event.Colour)).Forget();
    }

    Color GetShatterColour(TileColour? colour) => colour is { } known && shatterColours.TryGetValue(known, out var found) ? found : Color.White;

    /// <param name="delay">In seconds.</param>
    /// <param name="colour">In place of the emitter's own.</param>
    async Task EmitDelayedPFX(ParticleSystem? emitter, Vector3 position, float delay, Color? colour = null)
    {
        if (emitter == null) return;
        await Wait.Seconds(delay);
        if (emitter == null || !emitter.IsActiveAndEnabled || Match3.BoardController is null) return;
        emitter.Transform.Position = position;
        emitter.Emit(shatterParticleEmitCount, colour);
    }
}
