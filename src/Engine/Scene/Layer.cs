namespace Engine;

/// <summary>Groups of objects that a camera can show or leave out.</summary>
[Flags]
public enum Layer
{
    None = 0,
    Default = 1,
    UI = 2,
    Characters = 4,
    Headshot = 8,
    Debug = 16,
    All = ~0,
}
