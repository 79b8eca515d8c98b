using Larkspur.GameFramework;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>
/// Shows all bombs. The board waits for what is awaited here; flights and sparks that are only started go on by themselves, as long
/// as the level lasts.
/// </summary>
public sealed partial class Bomb_TileViewArchetype : SceneObject_TileViewArchetype<Bomb_Tile, SceneObject_TileViewData>
{
    [Authored] SceneObject? homingBomb, largeBomb, horizontalBomb, verticalBomb, rainbowBomb;

    /// <summary>How much each adds to the shaking of the picture, which can't go above 1.</summary>
    [Authored] float bombCameraShake, hugeBombCameraShake, rocketCameraShake, doubleRocketCameraShake, tripleRocketCameraShake, rainbowBombCameraShake;

    SceneObjectRecycler? homingRecycler, largeRecycler, horizontalRecycler, verticalRecycler, rainbowRecycler;

    static Match3EffectsService EffectsService => Service.Get<Match3EffectsService>();

    protected override void OnTileViewInit(Bomb_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileViewInit(_tile, _tileView, _boardController);
        var homing = Require(homingBomb, nameof(homingBomb));
        var large = Require(largeBomb, nameof(largeBomb));
        var horizontal = Require(horizontalBomb, nameof(horizontalBomb));
        var vertical = Require(verticalBomb, nameof(verticalBomb));
        var rainbow = Require(rainbowBomb, nameof(rainbowBomb));
        if (BoardContainer is not { } container) return;
        homingRecycler = new(homing, container);
        largeRecycler = new(large, container);
        horizontalRecycler = new(horizontal, container);
        verticalRecycler = new(vertical, container);
        rainbowRecycler = new(rainbow, container);
    }

    protected override void OnTileCreated(Bomb_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        // A bomb that has left the board may still send for its effects, but isn't seen any more.
        if (_tile.Removed) _tileView.SceneObject.OrNull()?.SetActive(false);
    }

    protected override SceneObject GetSceneObject(Bomb_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        _tileView.Recycled = true;
        return GetBombRecycler(_tile).GetNew();
    }

    protected override void DestroySceneObject(Bomb_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        var recycler = GetBombRecycler(_tile);
        if (_tileView.SceneObject != null && _tileView.AutoDestroy)
        {
            if (_tileView.Recycled) recycler.Release(_tileView.SceneObject);
            else Destroy(_tileView.SceneObject);
        }
        _tileView.SceneObject = null;
    }

    /// <exception cref="InvalidOperationException">There is no such kind of bomb, or no board has one yet.</exception>
    SceneObjectRecycler GetBombRecycler(Bomb_Tile tile) => tile.BombType switch
    {
        BombType.Homing => homingRecycler,
        BombType.Large => largeRecycler,
        BombType.HorizontalRow => horizontalRecycler,
        BombType.VerticalRow => verticalRecycler,
        BombType.Rainbow => rainbowRecycler,
        _ => throw new InvalidOperationException($"Invalid tile bomb type: {tile.BombType}"),
    } ?? throw new InvalidOperationException($"No recycler set for bomb type: {tile.BombType}");

    SceneObject Require(SceneObject? template, string name) => template != null ? template : throw new InvalidOperationException($"No {name} set on {Name}");

    static Animator? AnimatorOf(SceneObject_TileViewData view) => view.SceneObject.OrNull()?.GetComponentInChildren<Animator>(includeInactive: true);
}
