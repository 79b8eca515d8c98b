using System.Numerics;
using Larkspur.Utilities;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>The coloured gems.</summary>
public sealed class StandardColour_TileViewArchetype : Sprite_TileViewArchetype<StandardColour_Tile, StandardColour_TileViewData>
{
    [Authored] Sprite? redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite;
    [Authored] Sprite? redShadowSprite, greenShadowSprite, blueShadowSprite, yellowShadowSprite;
    [Authored] Sprite? pinkShadowSprite, purpleShadowSprite, orangeShadowSprite, wildcardShadowSprite;

    protected override void SetUpRecycler() =>
        spriteSceneObjectRecycler = new SceneObjectRecycler(RequireBoardUI().ViewLibrary.ColourGemTemplate,
            BoardContainer ?? throw new InvalidOperationException("Board container is null"));

    protected override void OnTileCreated(StandardColour_Tile tile, StandardColour_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        var highlight = GetSprite(tile, tileView, boardController);
        var shadow = GetShadowSprite(tile);
        if (highlight == null || shadow == null)
            throw new InvalidOperationException("couldn't find shadow sprite or highlight sprite for color gem");
        if (tileView.SceneObject == null) return;
        var display = tileView.SceneObject.GetComponent<TileViewShadowHighlightDisplay>()
            ?? throw new InvalidOperationException("Shadow highlighter null");
        tileView.ShadowHighlightDisplay = display;
        display.UpdateRendererImages(shadow, highlight);
        tileView.SortingGroup = display.SortingGroup;
        (display.SortingGroup.SortingLayer, display.SortingGroup.SortingOrder) = (sortingLayer, orderInLayer);
        display.SetOriginalSortingOrder();
        tileView.SpriteRenderer = display.NormalRenderer;
    }

    protected override Sprite? GetSprite(StandardColour_Tile tile, StandardColour_TileViewData tileView,
        BoardController boardController) => tile.Colour switch
    {
        TileColour.Red => redSprite,
        TileColour.Green => greenSprite,
        TileColour.Blue => blueSprite,
        TileColour.Yellow => yellowSprite,
        TileColour.Pink => pinkSprite,
        TileColour.Purple => purpleSprite,
        TileColour.Orange => orangeSprite,
        TileColour.Wildcard => wildcardSprite,
        _ => throw new InvalidOperationException($"Invalid tile colour: {tile.Colour}"),
    };

    protected override Color GetColour(StandardColour_Tile tile, StandardColour_TileViewData tileView,
        BoardController boardController) =>
        Color.White;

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

public class StandardColour_TileViewData : SpriteRenderer_TileViewData
{
    public SortingGroup? SortingGroup;
    public TileViewShadowHighlightDisplay? ShadowHighlightDisplay;

    public override void ShowSelected(bool selectionOn)
    {
        if (ShadowHighlightDisplay != null) ShadowHighlightDisplay.SetHeld(selectionOn);
    }
}

/// <summary>A gem with its shadow, and two highlight layers for selections and hints. The template sets their maximum alpha.</summary>
public sealed class TileViewShadowHighlightDisplay : BaseBehaviour
{
    /// <summary>A gem that the player holds grows a little.</summary>
    const float HeldScale = 1.08f, SecondsToPickUp = 0.09f;

    [Authored] SpriteRenderer normalRenderer = null!;
    [Authored] SpriteRenderer shadowRenderer = null!;
    [Authored] SpriteRenderer softHighlightRenderer = null!;
    [Authored] SpriteRenderer highlightRenderer = null!;
    [Authored] SortingGroup sortingGroup = null!;

    /// <summary>The parent of all pictures.</summary>
    [Authored] SceneObject body = null!;

    float softHighlightRendererOriginalAlpha, highlightRendererOriginalAlpha;
    int origSortingOrder;
    Tween pickUp;

    public SpriteRenderer NormalRenderer => normalRenderer;

    public SortingGroup SortingGroup => sortingGroup;

    protected override void Awake()
    {
        softHighlightRendererOriginalAlpha = softHighlightRenderer.Color.a;
        highlightRendererOriginalAlpha = highlightRenderer.Color.a;
        shadowRenderer.Object.SetActive(true);
        SetOriginalSortingOrder();
        SetHighlightActive(false);
    }

    protected override void OnDisable()
    {
        SetHighlightActive(false);
        pickUp.Kill();
        body.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Shows whether the player holds the gem.</summary>
    public void SetHeld(bool isHeld)
    {
        SetHighlightAmount(isHeld ? 1 : 0);
        pickUp.Kill();
        pickUp = body.Transform.TweenScale(isHeld ? HeldScale : 1, SecondsToPickUp).WithEase(Ease.OutQuad).WithOwner(this);
    }

    public void UpdateRendererImages(Sprite? shadow, Sprite? highlight)
    {
        shadowRenderer.Sprite = shadow;
        highlightRenderer.Sprite = highlight;
    }

    public void SetOriginalSortingOrder() => origSortingOrder = sortingGroup.SortingOrder;

    /// <summary>A highlighted gem is drawn above its neighbours.</summary>
    public void SetHighlightActive(bool active)
    {
        highlightRenderer.Object.SetActive(active);
        softHighlightRenderer.Object.SetActive(active);
        sortingGroup.SortingOrder = origSortingOrder + (active ? 1 : 0);
    }

    /// <param name="amount">From 0, which is off, to 1.</param>
    public void SetHighlightAmount(float amount)
    {
        SetHighlightActive(amount > 0);
        softHighlightRenderer.SetAlpha(softHighlightRendererOriginalAlpha * amount);
        highlightRenderer.SetAlpha(highlightRendererOriginalAlpha * amount);
    }
}
