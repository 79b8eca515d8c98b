namespace Engine;

/// <summary>Draws what the cameras see, where there is something to draw to.</summary>
static class Display
{
    public static void Draw() { }
}
