namespace Veyra.Match3;

public class StandardColour_TileViewData : SpriteRenderer_TileViewData
{
    public SortingGroup? SortingGroup;
    public TileViewShadowHighlightDisplay? ShadowHighlightDisplay;

    public override void ShowSelected(bool _selectionOn)
    {
        if (ShadowHighlightDisplay != null) ShadowHighlightDisplay.SetHeld(_selectionOn);
    }
}
