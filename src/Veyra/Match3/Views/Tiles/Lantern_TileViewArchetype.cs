namespace Veyra.Match3;

/// <summary>Lanterns have the colour of their group. The first child of their template is the light.</summary>
public sealed class Lantern_TileViewArchetype : Template_TileViewArchetype<Lantern_Tile, SceneObject_TileViewData>
{
    /// <summary>By group number.</summary>
    [Authored] List<Sprite> lanternGroupSprites = [];

    /// <summary>Each group's colour, for its picture and its light.</summary>
    [Authored] List<Color> groupColours = [];

    readonly InkedSprites inked = new();

    protected override void OnTileCreated(Lantern_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (tileView.SceneObject is not { } shown) return;
        shown.GetComponent<SpriteRenderer>()!.Sprite = SpriteOf(tile);
        var light = LightOf(shown);
        if (light.GetComponent<SpriteRenderer>() is { Sprite: { } lit } picture)
            picture.Sprite = inked.Get(lit, groupColours, tile.LanternGroup);
        light.SetActive(tile.LanternActive);
    }

    protected override void OnTileUpdate(Lantern_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileUpdate(tile, tileView, boardController);
        if (tileView.SceneObject == null) return;
        var light = LightOf(tileView.SceneObject);
        if (light.ActiveSelf == tile.LanternActive) return;
        light.SetActive(tile.LanternActive);
        ShowHit(tileView);
    }

    protected override void OnTileDestroyed(Lantern_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileDestroyed(tile, tileView, boardController);
        // When a level ends, all lanterns are removed without being collected.
        var cancel = boardController.BoardCancelTokenSource.Token;
        if (!cancel.IsCancellationRequested)
            SpawnGoalIconFlyout(SpriteOf(tile), Flat(RequireBoardUI().BoardToLocalPosition(tile.Position)), tile, boardController, cancel);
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
