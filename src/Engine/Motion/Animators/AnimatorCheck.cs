namespace Engine;

/// <summary>Checks that each template has the objects, fields and operations that its animators name.</summary>
sealed class AnimatorCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var faults = new List<ContentException>();
        foreach (var template in ContentCheck.FindTemplates())
            foreach (var animator in template.GetComponentsInChildren<Animator>(includeInactive: true))
                foreach (var clip in animator.Controller?.Clips ?? [])
                {
                    foreach (var track in clip.Tracks) Try(faults, () => track.Target.Find(animator.Object));
                    foreach (var moment in clip.Events) Try(faults, () => moment.Bind(animator.Object));
                }
        return faults;
    }

    static void Try(List<ContentException> faults, Func<object> find)
    {
        try { find(); }
        catch (ContentException fault) { faults.Add(fault); }
    }
}
