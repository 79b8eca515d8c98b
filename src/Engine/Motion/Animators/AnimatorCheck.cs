namespace Engine;

/// <summary>Checks that each template has the objects, fields and operations that its animators name.</summary>
sealed class AnimatorCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var faults = new List<ContentException>();
        foreach (var place in ContentCatalogue.FindAll(static _ => { }))
        {
            // What can't be loaded has been reported already.
            if (place.Loader.ContentType != typeof(SceneObject) || TryLoad(place) is not { } template) continue;
            foreach (var animator in template.GetComponentsInChildren<Animator>(includeInactive: true))
                foreach (var clip in animator.Controller?.Clips ?? [])
                {
                    foreach (var track in clip.Tracks) Try(faults, () => track.Target.Find(animator.Object));
                    foreach (var moment in clip.Events) Try(faults, () => moment.Bind(animator.Object));
                }
        }
        return faults;
    }

    static SceneObject? TryLoad(ContentPlace place)
    {
        try { return (SceneObject)ContentCatalogue.Load(place); }
        catch (ContentException) { return null; }
    }

    static void Try(List<ContentException> faults, Func<object> find)
    {
        try { find(); }
        catch (ContentException fault) { faults.Add(fault); }
    }
}
