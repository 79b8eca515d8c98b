using System.Numerics;

namespace Engine;

/// <summary>
/// Emits small, short-lived pictures: sparks, coins, smoke. Deactivating its object clears it. Sizes and speeds are in units of the space
/// in which the particles live; in world space they are multiplied by the object's scale.
/// </summary>
public sealed partial class ParticleSystem : Visual
{
    /// <summary>The acceleration at <see cref="Gravity"/> 1, in units per second squared.</summary>
    const float EarthGravity = 9.81f;

    /// <summary>How many seconds it emits; with <see cref="Loops"/> it then starts over.</summary>
    public float Duration = 1;

    public bool Loops;

    public bool PlaysOnEnable = true;

    /// <summary>False stops emission over time; <see cref="Emit"/> always works.</summary>
    public bool Emits = true;

    /// <summary>Particles per second.</summary>
    public float Rate;

    public List<ParticleBurst> Bursts = [];

    public int MaxParticles = 1000;

    public ParticleSpace Space;

    public AnimationUpdateMode UpdateMode;

    public ParticleShape Shape;

    /// <summary>Width and height of a box; a circle takes its radius from the first.</summary>
    public Vector2 ShapeSize = Vector2.One;

    /// <summary>
    /// The direction in which particles fly unless the shape decides it, in degrees counter-clockwise from the right, and the
    /// whole angle over which they spread.
    /// </summary>
    public float Direction = 90, Spread;

    public NumberRange StartLifetime = 1, StartSpeed = 1, StartSize = 1, StartRotation, Spin;

    public Color StartColor = Color.White;

    /// <summary>How strongly particles fall; negative lets them rise.</summary>
    public float Gravity;

    /// <summary>Multipliers for size, speed and opacity over a life from 0 to 1.</summary>
    public AnimationCurve? SizeOverLife, SpeedOverLife, AlphaOverLife;

    /// <summary>The pictures that particles show; several are the frames of an animation.</summary>
    public List<Sprite> Frames = [];

    public bool StartsOnRandomFrame;

    /// <summary>0 keeps each particle on its first frame.</summary>
    public float FramesPerSecond;

    public Blend Blend;

    public List<SubEmitter> SubEmitters = [];

    /// <summary>Raised for each particle that reaches its end.</summary>
    public AuthoredEvent OnParticleEnd = new();

    /// <summary>Raised when no particle is left and no more will be emitted over time.</summary>
    public AuthoredEvent OnEnd = new();

    protected internal override void Awake() => ParticleSystems.Add(this);

    protected internal override void OnEnable()
    {
        if (PlaysOnEnable) Play(withChildren: false);
    }

    protected internal override void OnDisable()
    {
        if (Object.ActiveInHierarchy) return;
        count = 0;
        IsPlaying = false;
    }

    Stamp[] stamps = [];

    protected internal override void Paint(Painter painter)
    {
        if (count == 0) return;
        if (Space == ParticleSpace.World) painter.Enter(Matrix4x4.Identity);
        if (stamps.Length < count) stamps = new Stamp[particles.Length];
        // One batch for each picture.
        for (int frame = 0; frame < Frames.Count; frame++)
        {
            var sprite = Frames[frame];
            if (sprite == null) continue;
            var shape = sprite.Size / MathF.Max(sprite.Size.X, sprite.Size.Y);
            int used = 0;
            for (int i = 0; i < count; i++)
            {
                ref readonly var particle = ref particles[i];
                if (FrameOf(particle) != frame) continue;
                float age = particle.Age;
                var color = particle.Color * Color;
                color.a *= AlphaOverLife?.Evaluate(age) ?? 1;
                float size = particle.Size * (SizeOverLife?.Evaluate(age) ?? 1);
                if (size <= 0 || color.a <= 0) continue;
                stamps[used++] = new(new(particle.Position.X, particle.Position.Y), shape * size, particle.Rotation, color);
            }
            if (used > 0) painter.DrawStamps(sprite, stamps.AsSpan(0, used), Blend);
        }
    }

    int FrameOf(in Particle particle) => FramesPerSecond <= 0
        ? particle.Frame
        : (particle.Frame + (int)((particle.StartLifetime - particle.RemainingLifetime) * FramesPerSecond)) % Frames.Count;
}

/// <summary>Particles emitted together at one time.</summary>
public sealed class ParticleBurst
{
    /// <summary>Seconds after the system began to play.</summary>
    public float Time;

    public NumberRange Count = 10;
}

/// <summary>Where particles start, and which way they fly: outwards from a circle's centre, otherwise in the system's direction.</summary>
public enum ParticleShape { Point, Circle, Box }

/// <summary>Where particles live: <see cref="World"/> leaves them behind when their object moves.</summary>
public enum ParticleSpace { Local, World }

/// <summary>Another system whose bursts are emitted at a particle's position.</summary>
public sealed class SubEmitter
{
    public ParticleSystem System = null!;

    public SubEmitterMoment When = SubEmitterMoment.Death;
}

/// <summary>
/// When a particle sets off a sub-emitter; <see cref="Manual"/> leaves it to <see cref="ParticleSystem.TriggerSubEmitter"/>.
/// </summary>
public enum SubEmitterMoment { Birth, Death, Manual }

/// <summary>Moves all live particles, in the order their systems woke.</summary>
static class ParticleSystems
{
    static readonly FrameList all = new();

    public static void Add(ParticleSystem system) => all.Add(system, 0);

    public static void Step() => all.Run(static system => ((ParticleSystem)system).Step(), onlyStarted: false);

    public static void Reset() => all.Clear();
}
