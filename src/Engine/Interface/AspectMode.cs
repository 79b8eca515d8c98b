namespace Engine;

/// <summary>
/// How a rectangle keeps its shape: its height follows its width or the other way round, or it fits into or covers its parent.
/// </summary>
public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, CoverParent }
