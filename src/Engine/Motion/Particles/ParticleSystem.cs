using System.Numerics;

namespace Engine;

/// <summary>
/// Small pictures that are born, fly and die: sparks, coins, smoke. Deactivating its object clears it. Sizes and speeds are
/// in units of the space in which the particles live; in world space the object's own scale multiplies them.
/// </summary>
public sealed partial class ParticleSystem : Visual
{
    /// <summary>Pull of the earth, in units a second each second, at <see cref="Gravity"/> 1.</summary>
    const float EarthGravity = 9.81f;

    /// <summary>Seconds in which it emits; with <see cref="Loops"/> its time then starts over.</summary>
    public float Duration = 1;

    public bool Loops;

    public bool PlaysOnEnable = true;

    /// <summary>Switches births by time off; <see cref="Emit"/> always works.</summary>
    public bool Emits = true;

    /// <summary>Particles a second.</summary>
    public float Rate;

    public List<ParticleBurst> Bursts = [];

    public int MaxParticles = 1000;

    public ParticleSpace Space;

    public AnimationUpdateMode UpdateMode;

    public ParticleShape Shape;

    /// <summary>Width and height of a box; a circle takes its radius from the first.</summary>
    public Vector2 ShapeSize = Vector2.One;

    /// <summary>The way particles fly where the shape doesn't tell, in degrees counter-clockwise from the right, and how far they stray in all.</summary>
    public float Direction = 90, Spread;

    public NumberRange StartLifetime = 1, StartSpeed = 1, StartSize = 1, StartRotation, Spin;

    public Color StartColor = Color.White;

    /// <summary>How strongly particles fall; negative lets them rise.</summary>
    public float Gravity;

    /// <summary>Multiply size, speed and opacity over a life from 0 to 1.</summary>
    public AnimationCurve? SizeOverLife, SpeedOverLife, AlphaOverLife;

    /// <summary>The pictures that particles show; several are the frames of a sheet.</summary>
    public List<Sprite> Frames = [];

    public bool StartsOnRandomFrame;

    /// <summary>0 keeps each particle on its first frame.</summary>
    public float FramesPerSecond;

    public Blend Blend;

    public List<SubEmitter> SubEmitters = [];

    /// <summary>Raised for each particle that reaches its end.</summary>
    public AuthoredEvent OnParticleEnd = new();

    /// <summary>Raised when no particle is left and no more will come by themselves.</summary>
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
}
