namespace Engine;

/// <summary>What happens to text that is longer than its rectangle.</summary>
public enum TextOverflow
{
    /// <summary>It is drawn past the rectangle.</summary>
    Overflow,

    /// <summary>Lines that don't fit are left out.</summary>
    Truncate,

    /// <summary>Like <see cref="Truncate"/>, and "…" stands where the text breaks off.</summary>
    Ellipsis,

    /// <summary>One page of lines is shown.</summary>
    Page,
}
