namespace Engine;

/// <summary>
/// A component that changes how its object and all below it are painted within a canvas: it dims, clips or masks them.
/// </summary>
public interface IPaintScope
{
    /// <summary>Runs before anything of the object is painted, in the object's space.</summary>
    /// <returns>False leaves out the object and all below it; then <see cref="EndPaint"/> isn't called.</returns>
    bool BeginPaint(Painter painter);

    /// <summary>Runs after the last object below was painted, and undoes what <see cref="BeginPaint"/> began.</summary>
    void EndPaint(Painter painter);
}
