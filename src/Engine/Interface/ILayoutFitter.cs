namespace Engine;

/// <summary>A component that sets the size of its own rectangle, before anything below it is placed.</summary>
public interface ILayoutFitter
{
    /// <param name="axis">0 across, 1 up; widths are settled when heights are asked for.</param>
    void FitSelf(int axis);

    /// <summary>The size that it will give its rectangle; null when it leaves that axis alone.</summary>
    float? FittedSize(int axis);
}
