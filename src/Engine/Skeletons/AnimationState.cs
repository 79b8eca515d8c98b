namespace Engine;

/// <summary>What a skeleton is playing, on numbered tracks. Higher tracks override the bones and switches that they animate.</summary>
public sealed class AnimationState
{
    sealed class Track(SkeletonRig rig)
    {
        public TrackEntry? Entry;

        /// <summary>The track's pose when its entry began.</summary>
        public readonly SkeletonPose From = new(rig);

        /// <summary>Switch values that last for the whole entry.</summary>
        public readonly string?[] Lasting = new string?[rig.SwitchNames.Length];
    }

    /// <summary>How far into a mix the switches change, so that a hand takes its new shape while it moves.</summary>
    const float SwitchShare = 0.3f;

    readonly SkeletonData data;
    readonly List<Track> tracks = [];
    readonly SkeletonPose ofTrack;

    internal AnimationState(SkeletonData data) => (this.data, ofTrack) = (data, new(data.Rig));

    /// <summary>How many seconds a new animation takes to blend in, unless its entry says otherwise.</summary>
    public float DefaultMix { get; set; } = 0.25f;

    /// <summary>The skeleton's own time, by which it breathes and blinks.</summary>
    public double Clock { get; set; }

    /// <summary>Includes every track that was ever used.</summary>
    public int TrackCount => tracks.Count;

    /// <summary>False until the first update, so that a skeleton appears in its pose without blending.</summary>
    internal bool Eases { get; set; }

    /// <summary>Null for a track that plays nothing.</summary>
    public TrackEntry? GetCurrent(int track) => track < tracks.Count ? tracks[track].Entry : null;

    /// <exception cref="ArgumentException">The skeleton has no such animation.</exception>
    public TrackEntry SetAnimation(int track, string name, bool loop)
    {
        var motion = data.FindAnimation(name) ?? throw new ArgumentException(
            $"{data.Name} has no animation \"{name}\".{NearestName.Suggest(name, data.AnimationNames)}", nameof(name));
        return Begin(track, new(motion, loop) { MixDuration = DefaultMix });
    }

    /// <summary>Fades a track out.</summary>
    public TrackEntry SetEmptyAnimation(int track, float mixDuration) => Begin(track, new(null, false) { MixDuration = mixDuration });

    /// <summary>Advances time, and reports the animations that reach their end.</summary>
    public void Update(float seconds)
    {
        Clock += seconds;
        foreach (var track in tracks) track.Entry?.Advance(seconds, Eases);
        Eases = true;
        // By index, as listeners may add tracks.
        for (int i = 0; i < tracks.Count; i++) tracks[i].Entry?.TellEnd();
    }

    internal void Apply(SkeletonPose pose)
    {
        pose.Clear();
        foreach (var track in tracks)
        {
            Sample(track);
            pose.Overlay(ofTrack);
        }
    }

    TrackEntry Begin(int index, TrackEntry entry)
    {
        while (tracks.Count <= index) tracks.Add(new(data.Rig));
        var track = tracks[index];
        Sample(track);
        track.From.CopyFrom(ofTrack);
        if (entry.Animation is { } motion) motion.Hold(track.Lasting);
        else Array.Clear(track.Lasting);
        return track.Entry = entry;
    }

    void Sample(Track track)
    {
        ofTrack.Clear();
        if (track.Entry is not { } entry) return;
        track.Lasting.CopyTo(ofTrack.Switches, 0);
        entry.Animation?.Apply(ofTrack, entry.AnimationTime, Clock);
        if (!Eases || entry.MixTime >= entry.MixDuration) return;
        float share = entry.MixTime / entry.MixDuration;
        ofTrack.EaseFrom(track.From, share * share * (3 - 2 * share));
        if (share < SwitchShare) track.From.Switches.CopyTo(ofTrack.Switches, 0);
    }
}

/// <summary>One animation on a track.</summary>
public sealed class TrackEntry
{
    double time;
    int roundsTold;

    internal TrackEntry(SkeletonMotion? animation, bool loop) => (Animation, Loop) = (animation, loop);

    /// <summary>Raised each time the animation reaches its end, at most once a frame.</summary>
    public event Action<TrackEntry>? Complete;

    /// <summary>Null while the track fades out.</summary>
    public SkeletonMotion? Animation { get; }

    public bool Loop { get; }

    /// <summary>How many seconds it takes to blend in from what the track showed before.</summary>
    public float MixDuration { get; set; }

    /// <summary>How many of these have passed.</summary>
    public float MixTime { get; set; }

    /// <summary>Seconds into the animation. One that doesn't loop stays at its end.</summary>
    public float AnimationTime => (float)(Loop && Duration > 0 ? time % Duration : Math.Min(time, Duration));

    float Duration => Animation?.Duration ?? 0;

    internal void Advance(float seconds, bool eases)
    {
        time += seconds;
        MixTime = eases ? Math.Min(MixTime + seconds, MixDuration) : MixDuration;
    }

    internal void TellEnd()
    {
        int rounds = Loop && Duration > 0 ? (int)(time / Duration) : time >= Duration ? 1 : 0;
        if (rounds <= roundsTold) return;
        roundsTold = rounds;
        Complete?.Invoke(this);
    }
}

/// <summary>Each bone's offset from its rest pose, and the values of the switches.</summary>
sealed class SkeletonPose(SkeletonRig rig)
{
    public const int Turn = 0, X = 1, Y = 2, Tall = 3, Long = 4;
    const int Channels = 5;

    readonly float[] values = new float[rig.Bones.Count * Channels];

    /// <summary>For each bone, how much this pose affects it. The values are already multiplied by that.</summary>
    public readonly float[] Weights = new float[rig.Bones.Count];

    /// <summary>Null where the pose sets nothing.</summary>
    public readonly string?[] Switches = new string?[rig.SwitchNames.Length];

    public Span<float> Of(int bone) => values.AsSpan(bone * Channels, Channels);

    public void Clear()
    {
        Array.Clear(values);
        Array.Clear(Weights);
        Array.Clear(Switches);
    }

    public void CopyFrom(SkeletonPose other)
    {
        other.values.CopyTo(values, 0);
        other.Weights.CopyTo(Weights, 0);
        other.Switches.CopyTo(Switches, 0);
    }

    /// <summary>Blends the bones from another pose (0) to this one (1).</summary>
    public void EaseFrom(SkeletonPose other, float share)
    {
        for (int i = 0; i < values.Length; i++) values[i] = float.Lerp(other.values[i], values[i], share);
        for (int i = 0; i < Weights.Length; i++) Weights[i] = float.Lerp(other.Weights[i], Weights[i], share);
    }

    public void Overlay(SkeletonPose above)
    {
        for (int i = 0; i < values.Length; i++) values[i] = values[i] * (1 - above.Weights[i / Channels]) + above.values[i];
        for (int i = 0; i < Switches.Length; i++) Switches[i] = above.Switches[i] ?? Switches[i];
    }
}
