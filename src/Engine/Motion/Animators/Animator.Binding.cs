namespace Engine;

public sealed partial class Animator
{
    readonly Dictionary<AnimationClip, BoundTrack[]> tracks = [];
    readonly Dictionary<AnimationClip, List<BoundEvent>> events = [];

    BoundTrack[] TracksOf(AnimationClip? clip) => clip != null && tracks.TryGetValue(clip, out var found) ? found : [];

    List<BoundEvent> EventsOf(AnimationClip clip) => events[clip];

    /// <summary>Ties the clips to the objects here. What doesn't fit is reported and left out; the rest plays.</summary>
    void Bind()
    {
        if (controller is null || events.Count > 0) return;
        foreach (var clip in controller.Clips)
        {
            var bound = new List<BoundTrack>(clip.Tracks.Length);
            foreach (var track in clip.Tracks) Try(() => bound.Add(track.Bind(Object)));
            tracks[clip] = [.. bound];
            events[clip] = [];
            foreach (var moment in clip.Events) Try(() =>
            {
                var call = moment.Bind(Object);
                events[clip].Add(new(moment.Time, () => call.Invoke()));
            });
        }
    }

    void Try(Action binding)
    {
        try { binding(); }
        catch (ContentException error) { EngineLog.Exception(error, this); }
    }

    void Unbind()
    {
        RestoreFields();
        tracks.Clear();
        events.Clear();
    }

    void RestoreFields()
    {
        foreach (var bound in tracks.Values)
            foreach (var track in bound) track.Restore();
    }

    static void Insert(List<BoundEvent> events, BoundEvent moment)
    {
        int at = events.Count;
        while (at > 0 && events[at - 1].Time > moment.Time) at--;
        events.Insert(at, moment);
    }
}
