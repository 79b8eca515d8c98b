namespace Engine;

/// <summary>
/// Everything that a camera can see. Cameras draw by sorting layer, then order, then depth (far things first), then place
/// in the tree; below a canvas only the place in the tree counts.
/// </summary>
public abstract class Visual : Component
{
    /// <summary>Multiplies whatever is drawn.</summary>
    public Color Color = Color.White;

    public SortingLayer SortingLayer = SortingLayer.Default;

    /// <summary>Within the layer; higher numbers cover lower ones.</summary>
    public int SortingOrder;

    /// <summary>A shader in place of plain drawing; shared with whoever uses the same one.</summary>
    public Material? Material;

    public MaskInteraction MaskInteraction;

    /// <summary>Draws itself in its own space: units of the object, y upwards, its pivot at (0, 0).</summary>
    protected internal abstract void Paint(Painter painter);

    /// <summary>True where it paints all that lies below it itself, in tree order, as a canvas does.</summary>
    protected internal virtual bool PaintsTree => false;

    /// <summary>Where it draws, in its own space; null when that isn't known, and then it is never left out.</summary>
    public virtual Rectangle? LocalBounds => null;

    /// <summary>Where it draws, as an upright rectangle of the world.</summary>
    public Rectangle? WorldBounds => LocalBounds?.Transform(Transform.LocalToWorld);
}
