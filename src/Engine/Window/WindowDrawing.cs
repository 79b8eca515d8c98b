namespace Engine;

/// <summary>What draws a window's frames.</summary>
public enum WindowDrawing
{
    /// <summary>The graphics card, or the processor where there is none.</summary>
    Best,
    OpenGl,
    Software,
}
