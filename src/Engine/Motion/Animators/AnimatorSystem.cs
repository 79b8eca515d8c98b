namespace Engine;

/// <summary>Advances all animators that are on, in the order in which they woke, and runs their clip events.</summary>
static class AnimatorSystem
{
    static readonly FrameList all = new();

    public static void Add(Animator animator) => all.Add(animator, 0);

    public static void Step() => all.Run(static animator => ((Animator)animator).Step(), onlyStarted: false);

    public static void Reset() => all.Clear();
}
