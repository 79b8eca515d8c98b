namespace Engine;

/// <summary>Turns what the devices reported since the last frame into this frame's pointer, touches and keys.</summary>
static class InputSystem
{
    public static void Step() { }
}
