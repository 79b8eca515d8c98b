namespace Engine;

/// <summary>
/// Everything that a camera can see. Cameras draw by sorting layer, then order, then depth (far things first), then place
/// in the tree; below a canvas only the place in the tree counts.
/// </summary>
public abstract class Visual : Component
{
    static readonly List<Visual> seen = [];

    int lastSeen;
    string? reported;

    /// <summary>Multiplies whatever is drawn.</summary>
    public Color Color = Color.White;

    /// <summary>How a control of the interface shows its state on this part of it; multiplies the colour. Of text it dims all.</summary>
    internal Color StateTint = Color.White;

    public SortingLayer SortingLayer = SortingLayer.Default;

    /// <summary>Within the layer; higher numbers cover lower ones.</summary>
    public int SortingOrder;

    /// <summary>A shader in place of plain drawing; shared with whoever uses the same one.</summary>
    public Material? Material;

    public MaskInteraction MaskInteraction;

    /// <summary>Whether a camera of the screen showed it in the last frame.</summary>
    public bool IsVisible { get; private set; }

    /// <summary>Draws itself in its own space: units of the object, y upwards, its pivot at (0, 0).</summary>
    protected internal abstract void Paint(Painter painter);

    /// <summary>True where it paints all that lies below it itself, in tree order, as a canvas does.</summary>
    protected internal virtual bool PaintsTree => false;

    /// <summary>Where it draws, in its own space; null when that isn't known, and then it is never left out.</summary>
    public virtual Rectangle? LocalBounds => null;

    /// <summary>Where it draws, as an upright rectangle of the world.</summary>
    public Rectangle? WorldBounds => LocalBounds?.Transform(Transform.LocalToWorld);

    /// <summary>Runs when a camera of the screen begins to show it.</summary>
    protected virtual void OnBecameVisible() { }

    /// <summary>Runs when no camera of the screen shows it any more.</summary>
    protected virtual void OnBecameInvisible() { }

    /// <summary>A visual that can't be painted fails in every frame, but is reported once.</summary>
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

    /// <summary>Tells those that were left out of this frame. Runs after it was drawn.</summary>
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
/// Draws everything below its object as one piece: others cover all of it or none, and orders within it count only there.
/// </summary>
public sealed class SortingGroup : Component
{
    public SortingLayer SortingLayer = SortingLayer.Default;

    public int SortingOrder;

    internal readonly DrawList Members = new();
}

/// <summary>What lies over what within one camera: later layers cover earlier ones, whatever their orders.</summary>
public enum SortingLayer { Background, Default, Characters, UI, PFX, Overlay }
