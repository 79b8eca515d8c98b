namespace Engine;

/// <summary>
/// Anything that a camera can see. Cameras draw by sorting layer, then order, then depth (farthest first), then position in the tree;
/// below a canvas, only the position in the tree counts.
/// </summary>
public abstract class Visual : Component
{
    static readonly List<Visual> seen = [];

    int lastSeen;
    string? reported;

    /// <summary>Multiplies whatever is drawn.</summary>
    public Color Color = Color.White;

    /// <summary>The tint with which a control shows its state on this part of it. On text, only its opacity counts.</summary>
    internal Color StateTint = Color.White;

    public SortingLayer SortingLayer = SortingLayer.Default;

    /// <summary>Within the layer; higher numbers cover lower ones.</summary>
    public int SortingOrder;

    /// <summary>A shader to use instead of plain drawing; shared with every visual that has the same one.</summary>
    public Material? Material;

    public MaskInteraction MaskInteraction;

    /// <summary>Whether a camera showed it on screen in the last frame.</summary>
    public bool IsVisible { get; private set; }

    /// <summary>Draws the visual in its own space: the object's units, y pointing up, its pivot at (0, 0).</summary>
    protected internal abstract void Paint(Painter painter);

    /// <summary>True if it paints everything below it itself, in tree order, as a canvas does.</summary>
    protected internal virtual bool PaintsTree => false;

    /// <summary>The bounds of what it draws, in its own space; null if unknown, in which case it is never culled.</summary>
    public virtual Rectangle? LocalBounds => null;

    /// <summary>The bounds of what it draws, as an axis-aligned rectangle in the world.</summary>
    public Rectangle? WorldBounds => LocalBounds?.Transform(Transform.LocalToWorld);

    /// <summary>Called when a camera starts showing it on screen.</summary>
    protected virtual void OnBecameVisible() { }

    /// <summary>Called when no camera shows it on screen any more.</summary>
    protected virtual void OnBecameInvisible() { }

    /// <summary>A visual that can't be painted fails in every frame, but is reported only once.</summary>
    internal void ReportFailure(Exception error)
    {
        if (error.Message == reported) return;
        reported = error.Message;
        EngineLog.Exception(error, this);
    }

    internal void MarkSeen()
    {
        if (!IsVisible)
        {
            IsVisible = true;
            seen.Add(this);
            OnBecameVisible();
        }
        lastSeen = Rasters.Frame;
    }

    /// <summary>Notifies the visuals that weren't drawn in this frame. Called after drawing it.</summary>
    internal static void TellUnseen()
    {
        int kept = 0;
        for (int i = 0; i < seen.Count; i++)
        {
            var visual = seen[i];
            if (visual.lastSeen == Rasters.Frame) { seen[kept++] = visual; continue; }
            visual.IsVisible = false;
            if (!visual.IsDestroyed) visual.OnBecameInvisible();
        }
        seen.RemoveRange(kept, seen.Count - kept);
    }
}

/// <summary>
/// Draws everything below its object as a unit: other visuals cover all of it or nothing, and sorting orders inside it apply only there.
/// </summary>
public sealed class SortingGroup : Component
{
    public SortingLayer SortingLayer = SortingLayer.Default;

    public int SortingOrder;

    internal readonly DrawList Members = new();
}

/// <summary>The stacking within one camera: later layers cover earlier ones, whatever their sorting orders.</summary>
public enum SortingLayer { Background, Default, Characters, UI, PFX, Overlay }
