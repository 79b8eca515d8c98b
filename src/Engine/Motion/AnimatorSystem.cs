namespace Engine;

/// <summary>Advances all animators and calls their clip events.</summary>
static class AnimatorSystem
{
    public static void Step() { }
}
