namespace Veyra.Match3;

/// <summary>Lanterns have the colour of their group. The first child of their template is the light.</summary>
public sealed class Lantern_TileViewArchetype : Template_TileViewArchetype<Lantern_Tile, SceneObject_TileViewData>
{
    /// <summary>By the number of the group.</summary>
    [Authored] List<Sprite> lanternGroupSprites = [];

    /// <summary>Which colour each group gives to its picture and its light.</summary>
    [Authored] List<Color> groupColours = [];

    readonly InkedSprites inked = new();

    protected override void OnTileCreated(Lantern_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        if (_tileView.SceneObject is not { } shown) return;
        shown.GetComponent<SpriteRenderer>()!.Sprite = SpriteOf(_tile);
        var light = LightOf(shown);
        if (light.GetComponent<SpriteRenderer>() is { Sprite: { } lit } picture)
            picture.Sprite = inked.Get(lit, groupColours, _tile.LanternGroup);
        light.SetActive(_tile.LanternActive);
    }

    protected override void OnTileUpdate(Lantern_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileUpdate(_tile, _tileView, _boardController);
        if (_tileView.SceneObject == null) return;
        var light = LightOf(_tileView.SceneObject);
        if (light.ActiveSelf == _tile.LanternActive) return;
        light.SetActive(_tile.LanternActive);
        ShowHit(_tileView);
    }

    protected override void OnTileDestroyed(Lantern_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileDestroyed(_tile, _tileView, _boardController);
        // At the end of a level all lanterns go, and none is collected.
        var cancel = _boardController.BoardCancelTokenSource.Token;
        if (!cancel.IsCancellationRequested)
            SpawnGoalIconFlyout(
                SpriteOf(_tile), Flat(RequireBoardUI().BoardToLocalPosition(_tile.Position)), _tile, _boardController, cancel);
    }

    protected override void OnUnloaded() => inked.Drop();

    Sprite SpriteOf(Lantern_Tile tile) => tile.LanternGroup < lanternGroupSprites.Count
        ? inked.Get(lanternGroupSprites[tile.LanternGroup], groupColours, tile.LanternGroup)
        : throw new InvalidOperationException(
            $"Tile lantern group is {tile.LanternGroup} but there are only {lanternGroupSprites.Count} lantern sprite entries on {Name}");

    SceneObject LightOf(SceneObject shown) => shown.Transform.ChildCount > 0
        ? shown.Transform.GetChild(0).Object
        : throw new InvalidOperationException($"The template of {Name} lacks its first child, the light.");
}
