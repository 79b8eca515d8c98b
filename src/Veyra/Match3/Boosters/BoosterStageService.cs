using System.Numerics;
using Larkspur.GameFramework;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>Lets the boosters of a level be seen at work on its board.</summary>
public sealed class BoosterStageService : IService, IBoosterStage
{
    SceneObject? boosterPanel;

    public bool BoardIsShown => LevelFlow.BoardUI is not null && boosterPanel != null;

    public IStaplerTimings StaplerTimings => LevelFlow.ViewLibrary;

    public SceneObject Panel => boosterPanel.OrNull() ?? throw new InvalidOperationException("No level is on screen");

    static BoardUI Board => LevelFlow.BoardUI!;

    public void SetBoosterPanel(SceneObject _panel) => boosterPanel = _panel;

    public Vector3 BoardToLocalPosition(Int2 _position) => Board.BoardToLocalPosition(_position);

    public void SpawnBombPFX(Int2 _position) => Effects.SpawnPFX(Match3PFXType.Bomb, _position, 0);

    public IWildcardView ShowWildcard(Tile _tile, TileColour _startColour)
    {
        var data = (SceneObject_TileViewData)Board.GetTileViewData(_tile, true)!;
        var archetype = (Wildcard_TileViewArchetype)Board.GetTileViewArchetype(_tile)!;
        archetype.SetStartColour(_startColour, data);
        return new WildcardView(archetype, data);
    }

    /// <summary>A gem on the board while it is being repainted.</summary>
    sealed class WildcardView(Wildcard_TileViewArchetype _archetype, SceneObject_TileViewData _data) : IWildcardView
    {
        public Vector2 Position => _data.Position;

        public Animator? Animator => _data.SceneObject.OrNull()?.GetComponentInChildren<Animator>();

        public Task RunMatchedAnimation(TileColour _colour, CancellationToken _cancellationToken) =>
            _archetype.RunMatchedAnimation(_colour, _data, _cancellationToken);
    }
}
