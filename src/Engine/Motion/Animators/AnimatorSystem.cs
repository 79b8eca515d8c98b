namespace Engine;

/// <summary>Advances all animators that are on, in the order in which they were switched on, and runs their clip events.</summary>
static class AnimatorSystem
{
    static readonly List<Animator?> active = [];

    public static void Add(Animator animator) => active.Add(animator);

    public static void Remove(Animator animator)
    {
        int at = active.IndexOf(animator);
        if (at >= 0) active[at] = null;     // a step may be under way: the gap closes after it
    }

    public static void Step()
    {
        int count = active.Count;
        for (int i = 0; i < count; i++)
            if (active[i] is { } animator) ComponentLife.Guard(animator, static a => ((Animator)a).Step());
        active.RemoveAll(static a => a is null);
    }

    public static void Reset() => active.Clear();
}
