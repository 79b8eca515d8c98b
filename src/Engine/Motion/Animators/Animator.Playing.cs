namespace Engine;

public sealed partial class Animator
{
    int state, enteredStates, enabledInFrame;
    float time, eventsUntil, blendTime, blendLength;
    bool isNew = true, isHolding;

    /// <summary>The present state; its values are all 0 without a controller.</summary>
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

    public bool HasState(int stateHash) => controller?.FindState(stateHash) >= 0;

    /// <summary>Runs code at a time of a clip, on this animator only. Times beyond the clip's ends count as the ends.</summary>
    /// <exception cref="ArgumentException">The controller has no such clip.</exception>
    public void AddClipEvent(string clipName, float atSeconds, Action callback)
    {
        var clip = controller?.FindClip(clipName) ?? throw new ArgumentException($"The animator of \"{Name}\" has no clip called {clipName}.", nameof(clipName));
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

    /// <summary>Follows changed parameters now, not at the frame's next step: nothing is seen as it was before them.</summary>
    public void Settle()
    {
        if (IsOn) Step(0);
    }

    // What was switched on in this frame was not there yet while the frame's time passed.
    internal void Step() => Step(enabledInFrame == Clock.Frame ? 0 : updateMode == AnimationUpdateMode.UnscaledTime ? Clock.UnscaledDeltaTime : Clock.DeltaTime);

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

    /// <summary>Plays on. Each state is seen for a frame at least, as others wait for it by looking once a frame.</summary>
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

    /// <summary>Runs the events between the last step's time and this one's, in every round of a loop that was passed.</summary>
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
                // The event may have led elsewhere: then the rest of this clip is past.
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
        parameters = controller is null ? [] : parameters.Length == controller.Parameters.Count ? parameters : new float[controller.Parameters.Count];
        for (int i = 0; i < parameters.Length; i++) parameters[i] = controller!.Parameters[i].StartValue;
        if (controller != null) Enter(controller.Start, 0); else state = 0;
    }
}
