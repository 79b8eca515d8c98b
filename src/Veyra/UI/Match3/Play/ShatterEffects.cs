using System.Numerics;
using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Debris for whatever breaks on the board. There is one emitter for each material, which moves to where it is needed.</summary>
public sealed class ShatterEffects : Component
{
    /// <summary>Larger matches leave a bomb, into which their gems fly whole.</summary>
    const int LargestShatteringMatch = 3;

    [Authored] ParticleSystem? match3GemShatterParticles, match3BlockerShatterParticles, match3BrownShatterParticles;
    [Authored] ParticleSystem? match3GreyShatterParticles, match3PaperShatterParticles, match3GlassShatterParticles;
    [Authored] ParticleSystem? match3PinkShatterParticles, match3HandbagShatterParticles;

    /// <summary>How many particles each broken piece throws.</summary>
    [Authored] int shatterParticleEmitCount = 10;

    /// <summary>The colours of the gems' splinters; white where there is none.</summary>
    [Authored] Dictionary<TileColour, Color> shatterColours = [];

    static float DestroyDelay => LevelFlow.ViewLibrary.AnimationSettings.DestroyGemShatterPFXDelay;

    protected override void Awake()
    {
        EventManager.Listen<TileMatchEvent>(OnMatch3TileMatched, this);
        EventManager.Listen<TileDestroyedEvent>(OnMatch3TileDestroyed, this);
        EventManager.Listen<CellDestroyedEvent>(OnMatch3CellDestroyed, this);
    }

    void OnMatch3TileMatched(object sender, TileMatchEvent e)
    {
        if (e.TileCount > LargestShatteringMatch || LevelFlow.BoardUI is not { } board) return;
        foreach (var tile in e.Tiles)
        {
            if (tile.AnimationType != AnimationType.TileMatched) continue;
            if (board.GetTileViewData(tile, false) is not TweenTransform_TileViewData view) continue;
            float delay = board.ViewLibrary.AnimationSettings.MatchedGemShatterPFXDelay;
            EmitDelayedPFX(match3GemShatterParticles, new(view.Position, 0), delay, GetShatterColour(e.TileColour)).Forget();
        }
    }

    void OnMatch3TileDestroyed(object sender, TileDestroyedEvent e)
    {
        if (LevelFlow.BoardUI is null) return;
        Color? colour = e.Tile switch
        {
            StandardColour_Tile and not TurnBomb_Tile => GetShatterColour(e.Colour),
            ColouredBox_Tile box => GetShatterColour(box.BoxColour),
            _ => null,
        };
        EmitDelayedPFX(FindDebris(e.Tile), e.TilePosition, DestroyDelay, colour).Forget();
    }

    void OnMatch3CellDestroyed(object sender, CellDestroyedEvent e)
    {
        if (LevelFlow.BoardUI is null) return;
        EmitDelayedPFX(FindDebris(e.Cell), e.Position, DestroyDelay).Forget();
    }

    ParticleSystem? FindDebris(Tile tile) => tile.TileArchetype switch
    {
        StandardColour_TileArchetype or ColouredBox_TileArchetype => match3GemShatterParticles,
        GravityCollectible_TileArchetype => match3PaperShatterParticles,
        Box_TileArchetype crate when crate.GetItemCode(tile).StartsWith('d') => match3BrownShatterParticles,
        ElectricWall_TileArchetype => match3BrownShatterParticles,
        Box_TileArchetype box when box.GetItemCode(tile).StartsWith('b') => match3BlockerShatterParticles,
        Box_TileArchetype or Chain_TileArchetype or TurnCase_TileArchetype or Assist_TileArchetype
            or MixingPot_TileArchetype or TurnBomb_TileArchetype => match3GreyShatterParticles,
        _ => null,
    };

    ParticleSystem? FindDebris(Cell cell) => cell.CellArchetype switch
    {
        HiddenCollectable_CellArchetype => match3HandbagShatterParticles,
        Carpet_CellArchetype => match3PinkShatterParticles,
        Lock_CellArchetype => match3BrownShatterParticles,
        Ice_CellArchetype => match3GlassShatterParticles,
        _ => null,
    };

    Color GetShatterColour(TileColour? colour) =>
        colour is { } known && shatterColours.TryGetValue(known, out var found) ? found : Color.White;

    /// <param name="delay">In seconds.</param>
    /// <param name="colour">Replaces the emitter's own.</param>
    async Task EmitDelayedPFX(ParticleSystem? emitter, Vector3 position, float delay, Color? colour = null)
    {
        if (emitter == null) return;
        await Wait.Seconds(delay);
        if (emitter == null || !emitter.IsActiveAndEnabled || LevelFlow.BoardController is null) return;
        emitter.Transform.Position = position;
        emitter.Emit(shatterParticleEmitCount, colour);
    }
}
