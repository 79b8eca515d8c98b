using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>The coloured gems.</summary>
public sealed class StandardColour_TileViewArchetype : Sprite_TileViewArchetype<StandardColour_Tile, StandardColour_TileViewData>
{
    [Authored] Sprite? redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite;
    [Authored] Sprite? redShadowSprite, greenShadowSprite, blueShadowSprite, yellowShadowSprite, pinkShadowSprite, purpleShadowSprite, orangeShadowSprite, wildcardShadowSprite;

    protected override void SetUpRecycler() =>
        spriteSceneObjectRecycler = new SceneObjectRecycler(RequireBoardUI().ViewLibrary.ColourGemTemplate, BoardContainer ?? throw new InvalidOperationException("Board container is null"));

    protected override void OnTileCreated(StandardColour_Tile _tile, StandardColour_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        var highlight = GetSprite(_tile, _tileView, _boardController);
        var shadow = GetShadowSprite(_tile);
        if (highlight == null || shadow == null) throw new InvalidOperationException("couldn't find shadow sprite or highlight sprite for color gem");
        if (_tileView.SceneObject == null) return;
        var display = _tileView.SceneObject.GetComponent<TileViewShadowHighlightDisplay>() ?? throw new InvalidOperationException("Shadow highlighter null");
        _tileView.ShadowHighlightDisplay = display;
        display.UpdateRendererImages(shadow, highlight);
        _tileView.SortingGroup = display.SortingGroup;
        (display.SortingGroup.SortingLayer, display.SortingGroup.SortingOrder) = (sortingLayer, orderInLayer);
        display.SetOriginalSortingOrder();
        _tileView.SpriteRenderer = display.NormalRenderer;
    }

    protected override Sprite? GetSprite(StandardColour_Tile _tile, StandardColour_TileViewData _tileView, BoardController _boardController) => _tile.Colour switch
    {
        TileColour.Red => redSprite,
        TileColour.Green => greenSprite,
        TileColour.Blue => blueSprite,
        TileColour.Yellow => yellowSprite,
        TileColour.Pink => pinkSprite,
        TileColour.Purple => purpleSprite,
        TileColour.Orange => orangeSprite,
        TileColour.Wildcard => wildcardSprite,
        _ => throw new InvalidOperationException($"Invalid tile colour: {_tile.Colour}"),
    };

    protected override Color GetColour(StandardColour_Tile _tile, StandardColour_TileViewData _tileView, BoardController _boardController) => Color.White;

    Sprite? GetShadowSprite(StandardColour_Tile tile) => tile.Colour switch
    {
        TileColour.Red => redShadowSprite,
        TileColour.Green => greenShadowSprite,
        TileColour.Blue => blueShadowSprite,
        TileColour.Yellow => yellowShadowSprite,
        TileColour.Pink => pinkShadowSprite,
        TileColour.Purple => purpleShadowSprite,
        TileColour.Orange => orangeShadowSprite,
        TileColour.Wildcard => wildcardShadowSprite,
        _ => throw new InvalidOperationException($"Invalid tile colour: {tile.Colour}"),
    };
}
