namespace Engine;

/// <summary>
/// A component that knows how large its rectangle would like to be: text, pictures, groups. When that changes, it calls
/// <see cref="Layouts.Request"/>.
/// </summary>
public interface ILayoutElement
{
    /// <param name="axis">0 across, 1 up. Widths are settled before heights, so text can answer the height for its width.</param>
    LayoutWish GetWish(int axis);

    /// <summary>Of several components on one object, the highest that has a wish counts.</summary>
    int LayoutPriority => 0;
}
