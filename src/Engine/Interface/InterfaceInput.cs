namespace Engine;

/// <summary>Hands this frame's clicks, drags and typed text to the widgets under them.</summary>
static class InterfaceInput
{
    public static void Step() { }
}
