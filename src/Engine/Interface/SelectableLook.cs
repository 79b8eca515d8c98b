namespace Engine;

/// <summary>How a control shows that it is pointed at, pressed or switched off; several ways go together.</summary>
[Flags]
public enum SelectableLook
{
    None = 0,

    /// <summary>Colours multiply that of its picture.</summary>
    Colors = 1,

    /// <summary>Other sprites take the place of its picture's.</summary>
    Sprites = 2,

    /// <summary>It goes down under the pointer and springs back.</summary>
    Sinks = 4,
}
