namespace Engine;

/// <summary>How an image fills its rectangle.</summary>
public enum ImageKind
{
    /// <summary>Sliced where the sprite has borders, else stretched.</summary>
    Auto,

    Stretched,

    /// <summary>The sprite's borders keep their size.</summary>
    Sliced,

    /// <summary>Repeated at its own size.</summary>
    Tiled,

    /// <summary>Uncovered up to an amount, along a line or around a circle.</summary>
    Filled,
}
