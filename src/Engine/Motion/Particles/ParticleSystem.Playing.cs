using System.Numerics;

namespace Engine;

public sealed partial class ParticleSystem
{
    Particle[] particles = [];
    int count, playedInFrame;
    float time, due;
    Vector3 lastPosition;
    bool isNew;

    /// <summary>True while it emits particles over time, or is about to start.</summary>
    public bool IsPlaying { get; private set; }

    public int ParticleCount => count;

    /// <summary>The live particles, oldest first, to read and change in place until the next step or emission.</summary>
    public Span<Particle> Particles => particles.AsSpan(0, count);

    /// <summary>Restarts its time. Live particles fly on.</summary>
    public void Play(bool withChildren = true)
    {
        if (withChildren) { ForEachBelow(Object, static s => s.Play(withChildren: false)); return; }
        IsPlaying = isNew = true;
        playedInFrame = Clock.Frame;
        time = due = 0;
    }

    /// <summary>Stops emitting over time.</summary>
    /// <param name="clear">Whether to remove the live particles as well.</param>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        if (withChildren) ForEachBelow(Object, clear ? static s => s.Stop(false, true) : static s => s.Stop(false));
        else
        {
            bool wasAlive = IsAliveItself;
            IsPlaying = false;
            if (clear) count = 0;
            if (wasAlive && !IsAliveItself) OnEnd.Invoke();
        }
    }

    /// <summary>Removes the live particles.</summary>
    public void Clear(bool withChildren = true)
    {
        if (withChildren) ForEachBelow(Object, static s => s.Clear(withChildren: false));
        else count = 0;
    }

    /// <summary>Whether there are live particles, or more will be emitted over time.</summary>
    public bool IsAlive(bool withChildren = true) => withChildren ? IsAnyAliveBelow(Object) : IsAliveItself;

    /// <summary>Turns emission over time on or off, here and below.</summary>
    public void SetEmission(bool emits) => ForEachBelow(Object, emits ? static s => s.Emits = true : static s => s.Emits = false);

    /// <summary>Emits particles during this call.</summary>
    /// <param name="color">Replaces <see cref="StartColor"/>.</param>
    public void Emit(int amount, Color? color = null)
    {
        for (int i = 0; i < amount; i++) Add(Origin, color ?? StartColor);
    }

    /// <summary>Triggers a sub-emitter at each live particle.</summary>
    public void TriggerSubEmitter(int index)
    {
        var system = SubEmitters[index].System;
        for (int i = 0; i < count; i++) system.EmitBurstsAt(ToWorld(particles[i].Position));
    }

    bool IsAliveItself => count > 0 || IsPlaying && Emits && (Rate > 0 || HasBurstsAhead);

    bool HasBurstsAhead
    {
        get
        {
            if (Loops) return Bursts.Count > 0;
            foreach (var burst in Bursts)
                if (burst.Time > time || isNew && burst.Time == time) return true;
            return false;
        }
    }

    static bool IsAnyAliveBelow(SceneObject at)
    {
        if (at.GetComponent<ParticleSystem>() is { IsAliveItself: true }) return true;
        for (int i = 0; i < at.Transform.ChildCount; i++)
            if (IsAnyAliveBelow(at.Transform.GetChild(i).Object)) return true;
        return false;
    }

    static void ForEachBelow(SceneObject at, Action<ParticleSystem> action)
    {
        if (at.GetComponent<ParticleSystem>() is { } system) action(system);
        for (int i = 0; i < at.Transform.ChildCount; i++) ForEachBelow(at.Transform.GetChild(i).Object, action);
    }

    void EmitBurstsAt(Vector3 world)
    {
        if (!IsActiveAndEnabled) return;
        var origin = Space == ParticleSpace.World ? world : Transform.InverseTransformPoint(world);
        foreach (var burst in Bursts)
            for (int i = (int)MathF.Round(burst.Count.Draw()); i > 0; i--) Add(origin, StartColor);
    }

    Vector3 Origin => Space == ParticleSpace.World ? Transform.Position : default;

    Vector3 ToWorld(Vector3 position) => Space == ParticleSpace.World ? position : Transform.TransformPoint(position);

    void Add(Vector3 origin, Color color)
    {
        if (count >= MaxParticles) return;
        if (count == particles.Length) Array.Resize(ref particles, Math.Min(Math.Max(16, count * 2), MaxParticles));
        var offset = Vector2.Zero;
        float angle = Direction + Chance.Range(-Spread / 2, Spread / 2);
        if (Shape == ParticleShape.Circle)
        {
            angle = Chance.Range(0f, 360f);
            offset = Along(angle) * ShapeSize.X * MathF.Sqrt(Chance.Value);     // the root spreads them evenly over the disc
        }
        else if (Shape == ParticleShape.Box) offset = ShapeSize * new Vector2(Chance.Value - 0.5f, Chance.Value - 0.5f);
        float turn = 0, scale = 1;
        if (Space == ParticleSpace.World)
        {
            turn = Transform.Rotation;
            scale = Transform.LocalScale.X;
            offset = Vector2.Transform(offset * scale, Matrix3x2.CreateRotation(turn * (MathF.PI / 180)));
        }
        float lifetime = StartLifetime.Draw();
        particles[count++] = new()
        {
            Position = origin + new Vector3(offset, 0),
            Velocity = new(Along(angle + turn) * StartSpeed.Draw() * scale, 0),
            StartLifetime = lifetime,
            RemainingLifetime = lifetime,
            Size = StartSize.Draw() * scale,
            Rotation = StartRotation.Draw() + turn,
            Spin = Spin.Draw(),
            Color = color,
            Frame = StartsOnRandomFrame ? Chance.Range(0, Frames.Count) : 0,
        };
        SetOff(SubEmitterMoment.Birth, particles[count - 1].Position);
    }

    void SetOff(SubEmitterMoment moment, Vector3 position)
    {
        foreach (var sub in SubEmitters)
            if (sub.When == moment && sub.System != null) sub.System.EmitBurstsAt(ToWorld(position));
    }

    static Vector2 Along(float degrees)
    {
        var (y, x) = MathF.SinCos(degrees * (MathF.PI / 180));
        return new(x, y);
    }

    internal void Step()
    {
        if (count == 0 && !IsPlaying) return;
        // If it started in this frame, it wasn't there yet while the frame's time passed.
        float frameSeconds = UpdateMode == AnimationUpdateMode.UnscaledTime ? Clock.UnscaledDeltaTime : Clock.DeltaTime;
        float seconds = playedInFrame == Clock.Frame ? 0 : frameSeconds;
        bool wasAlive = IsAliveItself;
        Move(seconds);
        if (IsPlaying) EmitByTime(seconds);
        if (wasAlive && !IsAliveItself) OnEnd.Invoke();
    }

    void Move(float seconds)
    {
        int before = count, kept = 0;
        float fall = EarthGravity * Gravity * seconds;
        for (int i = 0; i < before; i++)
        {
            ref var particle = ref particles[i];
            particle.RemainingLifetime -= seconds;
            if (particle.RemainingLifetime <= 0) continue;
            particle.Velocity.Y -= fall;
            particle.Position += particle.Velocity * (seconds * (SpeedOverLife?.Evaluate(particle.Age) ?? 1));
            particle.Rotation += particle.Spin * seconds;
        }
        // Reports ends only after all particles have moved, as listeners may emit more.
        bool tellsEnds = OnParticleEnd.HasListeners || SubEmitters.Count > 0;
        for (int i = 0; tellsEnds && i < before && i < count; i++)
        {
            if (particles[i].RemainingLifetime > 0) continue;
            SetOff(SubEmitterMoment.Death, particles[i].Position);
            OnParticleEnd.Invoke();
        }
        for (int i = 0; i < count; i++)
            if (particles[i].RemainingLifetime > 0) particles[kept++] = particles[i];
        count = kept;
    }

    void EmitByTime(float seconds)
    {
        var position = Origin;
        if (isNew) lastPosition = position;
        float from = time;
        time += seconds;
        bool includesStart = isNew, ends = time >= Duration;
        isNew = false;
        if (Emits)
        {
            EmitBursts(from, Math.Min(time, Duration), includesStart);
            due += Rate * (Math.Min(time, Duration) - from);
            int births = (int)due;
            due -= births;
            // Spreads them along the path, so that a moving object leaves an even trail instead of a clump per frame.
            for (int i = 1; i <= births; i++) Add(Vector3.Lerp(lastPosition, position, i / (float)births), StartColor);
        }
        lastPosition = position;
        if (!ends) return;
        if (!Loops || Duration <= 0) { IsPlaying = false; return; }
        time %= Duration;
        if (Emits) EmitBursts(0, time, includesStart: true);
    }

    void EmitBursts(float from, float to, bool includesStart)
    {
        foreach (var burst in Bursts)
            if (burst.Time <= to && (burst.Time > from || includesStart && burst.Time == from)) Emit((int)MathF.Round(burst.Count.Draw()));
    }
}
