namespace Engine;

/// <summary>What a camera does with the picture of those before it.</summary>
public enum CameraClear
{
    /// <summary>Covers it with its background colour.</summary>
    Color,

    /// <summary>Keeps it and draws above.</summary>
    Depth,
}
