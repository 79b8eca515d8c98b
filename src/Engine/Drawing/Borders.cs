namespace Engine;

/// <summary>The margins of a nine-slice picture that keep their size, in the picture's own pixels.</summary>
public readonly record struct Borders(float Left, float Top, float Right, float Bottom)
{
    public bool IsNone => Left == 0 && Top == 0 && Right == 0 && Bottom == 0;
}
