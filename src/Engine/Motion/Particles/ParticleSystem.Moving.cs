using System.Numerics;

namespace Engine;

public sealed partial class ParticleSystem
{
    internal void Step()
    {
        if (count == 0 && !IsPlaying) return;
        // What began in this frame was not there yet while the frame's time passed.
        float seconds = playedInFrame == Clock.Frame ? 0 : UpdateMode == AnimationUpdateMode.UnscaledTime ? Clock.UnscaledDeltaTime : Clock.DeltaTime;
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
        // Ends are told once all have moved, as listeners may give birth to others.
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
            // A moving object leaves an even trail, not one heap for each frame.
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
