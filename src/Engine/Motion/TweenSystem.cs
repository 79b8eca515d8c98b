namespace Engine;

/// <summary>Advances all running tweens.</summary>
static class TweenSystem
{
    public static void Step() { }

    public static void Reset() { }
}
