using System.Numerics;
using Larkspur.GameFramework;

namespace Veyra.Match3;

// Where the boosters of a level are seen at work.
partial class Match3Service : IBoosterStage
{
    SceneObject? boosterPanel;

    public bool BoardIsShown => BoardUI is not null && boosterPanel != null;

    public IStaplerTimings StaplerTimings => ViewLibrary;

    public SceneObject Panel => boosterPanel.OrNull() ?? throw new InvalidOperationException("No level is on screen");

    public void SetBoosterPanel(SceneObject _panel) => boosterPanel = _panel;

    public Vector3 BoardToLocalPosition(Int2 _position) => BoardUI!.BoardToLocalPosition(_position);

    public void SpawnBombPFX(Int2 _position) => Service.Get<Match3EffectsService>().SpawnPFX(Match3PFXType.Bomb, _position, 0);

    public IWildcardView ShowWildcard(Tile _tile, TileColour _startColour)
    {
        var data = (SceneObject_TileViewData)BoardUI!.GetTileViewData(_tile, true)!;
        var archetype = (Wildcard_TileViewArchetype)BoardUI.GetTileViewArchetype(_tile)!;
        archetype.SetStartColour(_startColour, data);
        return new WildcardView(archetype, data);
    }
}
