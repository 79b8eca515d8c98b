namespace Engine;

/// <summary>
/// Plays an <see cref="AnimatorController"/> on its object and those below. Disabling it pauses it; deactivating its object
/// resets states, parameters and animated fields, so that a pooled object starts afresh. A clip changes only the fields that it
/// has keys for, and leaves them alone once it has ended.
/// </summary>
public sealed class Animator : Component
{
    AnimatorController? controller;
    AnimationUpdateMode updateMode;

    /// <summary>The controller to play. A new one starts from the beginning.</summary>
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (ReferenceEquals(controller, value)) return;
            Unbind();
            controller = value;
            ResetState();
        }
    }

    /// <summary>Multiplies the speed of every state; 0 freezes the animation.</summary>
    public float Speed { get; set; } = 1;

    public AnimationUpdateMode UpdateMode { get => updateMode; set => updateMode = value; }

    /// <summary>Whether to log parameters and states that the controller doesn't have.</summary>
    public bool LogsWarnings { get; set; } = true;

    /// <summary>Turns a name into a number that is the same in every run.</summary>
    public static int Hash(string name) => TextHash.Of(name);

    protected internal override void Awake() => AnimatorSystem.Add(this);

    protected internal override void OnEnable()
    {
        enabledInFrame = Clock.Frame;
        Bind();
    }

    protected internal override void OnDisable()
    {
        if (Object.ActiveInHierarchy) return;
        RestoreFields();
        ResetState();
    }

    readonly Dictionary<AnimationClip, BoundTrack[]> tracks = [];
    readonly Dictionary<AnimationClip, List<BoundEvent>> events = [];

    BoundTrack[] TracksOf(AnimationClip? clip) => clip != null && tracks.TryGetValue(clip, out var found) ? found : [];

    List<BoundEvent> EventsOf(AnimationClip clip) => events[clip];

    /// <summary>Binds the clips to the objects here. Anything that doesn't match is reported and skipped; the rest plays.</summary>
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

    float[] parameters = [];

    public void SetBool(string name, bool value) => Set(Hash(name), name, value ? 1 : 0);
    public void SetBool(int nameHash, bool value) => Set(nameHash, null, value ? 1 : 0);
    public bool GetBool(string name) => Get(Hash(name), name) != 0;
    public bool GetBool(int nameHash) => Get(nameHash, null) != 0;

    public void SetInteger(string name, int value) => Set(Hash(name), name, value);
    public void SetInteger(int nameHash, int value) => Set(nameHash, null, value);
    public int GetInteger(string name) => (int)Get(Hash(name), name);
    public int GetInteger(int nameHash) => (int)Get(nameHash, null);

    public void SetFloat(string name, float value) => Set(Hash(name), name, value);
    public void SetFloat(int nameHash, float value) => Set(nameHash, null, value);
    public float GetFloat(string name) => Get(Hash(name), name);
    public float GetFloat(int nameHash) => Get(nameHash, null);

    /// <summary>Stays set until a transition has used it.</summary>
    public void SetTrigger(string name) => Set(Hash(name), name, 1);
    public void SetTrigger(int nameHash) => Set(nameHash, null, 1);
    public void ResetTrigger(string name) => Set(Hash(name), name, 0);
    public void ResetTrigger(int nameHash) => Set(nameHash, null, 0);

    void Set(int hash, string? name, float value)
    {
        int at = FindParameter(hash, name);
        if (at >= 0) parameters[at] = value;
    }

    float Get(int hash, string? name)
    {
        int at = FindParameter(hash, name);
        return at >= 0 ? parameters[at] : 0;
    }

    int FindParameter(int hash, string? name)
    {
        if (controller is null) return -1;
        int at = controller.FindParameter(hash);
        if (at < 0) Warn("parameter", hash, name, controller.Parameters.Select(p => p.Name));
        return at;
    }

    void Warn(string kind, int hash, string? name, IEnumerable<string> known)
    {
        if (!LogsWarnings) return;
        string asked = name is null ? $"with the hash {hash}" : $"called {name}";
        EngineLog.Warning(
            $"The animator of \"{Name}\" ({controller!.Name}) has no {kind} {asked}."
            + (name is null ? "" : NearestName.Suggest(name, known)), this);
    }

    int state, enteredStates, enabledInFrame;
    float time, eventsUntil, blendTime, blendLength;
    bool isNew = true, isHolding;

    /// <summary>The current state; all its values are 0 without a controller.</summary>
    public AnimatorStateInfo CurrentState
    {
        get
        {
            if (controller is null) return default;
            var current = controller.States[state];
            var clip = current.Clip;
            return new(current.Hash, Played, clip?.Length ?? 0, current.Speed, clip?.Loops ?? false);
        }
    }

    /// <summary>Enters a state at once.</summary>
    /// <param name="normalisedTime">How much of its clip counts as played; events before that don't run.</param>
    public void Play(string stateName, float normalisedTime = 0) => Play(Hash(stateName), stateName, normalisedTime);

    /// <inheritdoc cref="Play(string, float)"/>
    public void Play(int stateHash, float normalisedTime = 0) => Play(stateHash, null, normalisedTime);

    /// <summary>Calls code at a point in a clip, on this animator only. Times outside the clip are moved to its start or end.</summary>
    /// <exception cref="ArgumentException">The controller has no such clip.</exception>
    public void AddClipEvent(string clipName, float atSeconds, Action callback)
    {
        var clip = controller?.FindClip(clipName)
            ?? throw new ArgumentException($"The animator of \"{Name}\" has no clip called {clipName}.", nameof(clipName));
        Bind();
        Insert(EventsOf(clip), new(Math.Clamp(atSeconds, 0, clip.Length), callback));
    }

    void Play(int hash, string? name, float normalisedTime)
    {
        if (controller is null) return;
        int found = controller.FindState(hash);
        if (found < 0) { Warn("state", hash, name, controller.States.Select(s => s.Name)); return; }
        Enter(found, 0);
        time = eventsUntil = MathF.Max(normalisedTime, 0) * (controller.States[found].Clip?.Length ?? 0);
    }

    float Played
    {
        get
        {
            float length = controller!.States[state].Clip?.Length ?? 0;
            return length > 0 ? time / length : 1 + time;
        }
    }

    void Enter(int next, float blend)
    {
        state = next;
        enteredStates++;
        time = eventsUntil = 0;
        isNew = true;
        isHolding = false;
        blendTime = 0;
        blendLength = blend;
        foreach (var track in TracksOf(controller!.States[next].Clip)) track.BeginBlend();
    }

    /// <summary>Applies changed parameters now instead of at the frame's next step, so that the old state is never drawn.</summary>
    public void Settle()
    {
        if (IsOn) Step(0);
    }

    // If it was enabled in this frame, it wasn't there yet while the frame's time passed.
    internal void Step() => Step(enabledInFrame == Clock.Frame ? 0 : FrameSeconds);

    float FrameSeconds => updateMode == AnimationUpdateMode.UnscaledTime ? Clock.UnscaledDeltaTime : Clock.DeltaTime;

    void Step(float passed)
    {
        if (controller is null) return;
        Bind();
        float speed = Speed * controller.States[state].Speed;
        if (Speed == 0 && !isNew) return;
        Advance(passed * speed, passed);
        if (Speed == 0 || !IsOn || controller is null) return;
        if (FindWayOut() is not { } way) return;
        foreach (var condition in way.Conditions)
            if (condition.IsTrigger) parameters[condition.Parameter] = 0;
        Enter(way.Target, way.Blend);
        Advance(0, 0);
    }

    /// <summary>Advances the animation. Each state lasts at least a frame, as code that waits for one checks once a frame.</summary>
    void Advance(float seconds, float blendSeconds)
    {
        time += seconds;
        blendTime += blendSeconds;
        var clip = controller!.States[state].Clip;
        if (clip is null) { isNew = false; return; }
        int entered = enteredStates;
        Apply(clip);
        RunEvents(clip, entered);
    }

    void Apply(AnimationClip clip)
    {
        if (isHolding) return;
        float at = !clip.Loops ? MathF.Min(time, clip.Length) : clip.Length > 0 ? time % clip.Length : 0;
        float weight = blendTime < blendLength ? blendTime / blendLength : 1;
        foreach (var track in TracksOf(clip)) track.Apply(at, weight);
        isHolding = !clip.Loops && time >= clip.Length && weight >= 1;
    }

    /// <summary>Runs the events between the last step's time and this one's, for every loop of the clip in between.</summary>
    void RunEvents(AnimationClip clip, int entered)
    {
        var all = EventsOf(clip);
        bool includesStart = isNew;
        isNew = false;
        float from = eventsUntil;
        eventsUntil = time;
        if (all.Count == 0) return;
        bool loops = clip.Loops && clip.Length > 0;
        float round = loops ? MathF.Floor(from / clip.Length) * clip.Length : 0;
        do
        {
            for (int i = 0; i < all.Count; i++)
            {
                float at = round + all[i].Time;
                if (at > time || at < from || at == from && !includesStart) continue;
                try { all[i].Run(); }
                catch (Exception error) { EngineLog.Exception(error, this); }
                // If the event entered a state or disabled the animator, the rest of this clip is skipped.
                if (entered != enteredStates || !IsOn) return;
            }
            round += clip.Length;
        }
        while (loops && round <= time);
    }

    AnimatorTransition? FindWayOut()
    {
        float played = Played;
        foreach (var way in controller!.FromAny)
            if ((way.Target != state || way.CanRepeat) && way.IsOpen(parameters, played)) return way;
        foreach (var way in controller.States[state].Transitions)
            if (way.IsOpen(parameters, played)) return way;
        return null;
    }

    void ResetState()
    {
        int count = controller?.Parameters.Count ?? 0;
        if (parameters.Length != count) parameters = new float[count];
        for (int i = 0; i < parameters.Length; i++) parameters[i] = controller!.Parameters[i].StartValue;
        if (controller != null) Enter(controller.Start, 0); else state = 0;
    }
}

/// <summary>Which time an animation follows.</summary>
public enum AnimationUpdateMode { Normal, UnscaledTime }

/// <summary>The progress of an animator.</summary>
/// <param name="NameHash">The state's name as <see cref="Animator.Hash"/> gives it.</param>
/// <param name="NormalisedTime">How often the clip has played: 1 is its end, and it keeps growing. Without a clip it starts at 1.</param>
/// <param name="Length">The clip's length in seconds at normal speed; 0 without one.</param>
/// <param name="Speed">The state's own speed, which is multiplied by the animator's.</param>
public readonly record struct AnimatorStateInfo(int NameHash, float NormalisedTime, float Length, float Speed, bool Loops)
{
    public bool IsName(string name) => NameHash == Animator.Hash(name);
}

/// <summary>Advances all enabled animators, in the order they woke, and runs their clip events.</summary>
static class AnimatorSystem
{
    static readonly FrameList all = new();

    public static void Add(Animator animator) => all.Add(animator, 0);

    public static void Step() => all.Run(static animator => ((Animator)animator).Step(), onlyStarted: false);

    public static void Reset() => all.Clear();
}
