namespace Veyra.Match3;

/// <summary>The renderer that it inherits lights the cell up.</summary>
public class StandardCell_CellViewData : SpriteRenderer_CellViewData
{
    /// <summary>Shows where tiles fall.</summary>
    public SpriteRenderer? GravityOverlay;
}
