using System.Numerics;
using Larkspur.GameFramework;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>Shows a level's boosters at work on its board.</summary>
public sealed class BoosterStageService : IService, IBoosterStage
{
    SceneObject? boosterPanel;

    public bool BoardIsShown => LevelFlow.BoardUI is not null && boosterPanel != null;

    public IStaplerTimings StaplerTimings => LevelFlow.ViewLibrary;

    public SceneObject Panel => boosterPanel.OrNull() ?? throw new InvalidOperationException("No level is on screen");

    static BoardUI Board => LevelFlow.BoardUI!;

    public void SetBoosterPanel(SceneObject panel) => boosterPanel = panel;

    public Vector3 BoardToLocalPosition(Int2 position) => Board.BoardToLocalPosition(position);

    public void SpawnBombPFX(Int2 position) => Effects.SpawnPFX(Match3PFXType.Bomb, position, 0);

    public IWildcardView ShowWildcard(Tile tile, TileColour startColour)
    {
        var data = (SceneObject_TileViewData)Board.GetTileViewData(tile, true)!;
        var archetype = (Wildcard_TileViewArchetype)Board.GetTileViewArchetype(tile)!;
        archetype.SetStartColour(startColour, data);
        return new WildcardView(archetype, data);
    }

    /// <summary>A gem on the board while it is being repainted.</summary>
    sealed class WildcardView(Wildcard_TileViewArchetype archetype, SceneObject_TileViewData data) : IWildcardView
    {
        public Vector2 Position => data.Position;

        public Animator? Animator => data.SceneObject.OrNull()?.GetComponentInChildren<Animator>();

        public Task RunMatchedAnimation(TileColour colour, CancellationToken cancellationToken) =>
            archetype.RunMatchedAnimation(colour, data, cancellationToken);
    }
}
