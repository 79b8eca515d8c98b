using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// Particles that fly from one place to another, such as coins into a counter. Each arrival is reported, so that the counter can
/// count along. Belongs to the component that has it as a field.
/// </summary>
public class FlyoutParticles
{
    /// <summary>In front of everything on the screen.</summary>
    const float Depth = 10;

    static Material? sharedMaterial;

    public float RandomRotation;

    /// <summary>The sprite may be a sheet of equal frames, of which each particle shows one.</summary>
    public int SpriteSetRows = 1, SpriteSetColumns = 1;

    /// <summary>Replaces the default particle system.</summary>
    public ParticleSystem? SystemTemplate;

    /// <summary>If false, uses the template itself instead of a copy.</summary>
    public bool InstantiateSystem = true;

    public Sprite? Sprite;

    /// <summary>The maximum number of particles in flight. Arrivals are reported relative to it.</summary>
    public int MaxParticles = 100;

    public float Size = 1;
    public float FlyTime = 1;

    /// <summary>The higher, the longer particles linger before they speed up.</summary>
    public float FlyEasing = 3;

    /// <summary>Particles per burst, and seconds between bursts.</summary>
    public int EmitRate = 2;
    public float EmitCooldown;

    /// <summary>Once fewer than this are left, they leave one at a time.</summary>
    public int SingleBelow;

    public Transform? Parent, StartTarget, EndTarget;

    ParticleSystem? particleSystem;

    [NotAuthored] public OnParticlesDestroyedDelegate? OnParticlesDestroyed { get; set; }

    /// <summary>Forgets the material that all fly-outs share.</summary>
    [ProgramLoad]
    public static void Init() => sharedMaterial = null;

    public static Material GetParticleSystemMaterial() => sharedMaterial.OrNull() ?? (sharedMaterial = new Material());

    public static Vector3 GetZOffsetPosition(Vector3 position) => position with { Z = Depth };

    /// <summary>Changes the picture, including that of particles in flight.</summary>
    public void SetSprite(Sprite? sprite)
    {
        Sprite = sprite;
        if (particleSystem == null || sprite == null) return;
        if (particleSystem.Frames.Count == 0) particleSystem.Frames.Add(sprite); else particleSystem.Frames[0] = sprite;
    }

    public void CreateParticleSystem()
    {
        if (Parent.OrNull() is not { } parent) throw new InvalidOperationException("Parent is null on flyout particles");
        if (SystemTemplate != null)
        {
            particleSystem = InstantiateSystem
                ? SystemTemplate.Object.Instantiate(parent.Object, inactive: true)
                    .GetComponentInChildren<ParticleSystem>(includeInactive: true)!
                : SystemTemplate;
            particleSystem.Object.SetActive(true);
            return;
        }
        if (Sprite == null) throw new InvalidOperationException("Sprite is null on flyout particles");
        bool isOnCanvas = parent.Object.GetComponentInParent<Canvas>(includeInactive: true) is not null;
        var holder = new SceneObject($"Flyout Particles: {Sprite.Name}", parent.Object, isInterface: isOnCanvas);
        particleSystem = holder.AddComponent<ParticleSystem>();
        if (!isOnCanvas) return;
        // As part of its canvas, it would disappear behind whatever it flies over.
        var above = holder.AddComponent<Canvas>();
        above.Mode = CanvasMode.World;
        above.OverridesSorting = true;
        above.SortingLayer = SortingLayer.PFX;
    }

    public void UpdateParticleSystemSettings()
    {
        if (SystemTemplate != null || particleSystem == null) return;
        particleSystem.Space = ParticleSpace.World;
        particleSystem.StartSize = Size;
        particleSystem.StartLifetime = FlyTime;
        particleSystem.Gravity = 1;
        particleSystem.StartSpeed = new(1, 2.5f);
        particleSystem.StartRotation = new(-RandomRotation, RandomRotation);
        particleSystem.Emits = particleSystem.PlaysOnEnable = false;
        particleSystem.Shape = ParticleShape.Circle;
        particleSystem.ShapeSize = new(0.1f);
        particleSystem.MaxParticles = MaxParticles;
        particleSystem.Material = GetParticleSystemMaterial();
        particleSystem.SortingLayer = SortingLayer.PFX;
        particleSystem.StartsOnRandomFrame = true;
        particleSystem.SizeOverLife = new(new CurveKey(0, 1), new CurveKey(0.8f, 1), new CurveKey(1, 0));
        int rows = Math.Max(SpriteSetRows, 1), columns = Math.Max(SpriteSetColumns, 1);
        if (Sprite != null)
            particleSystem.Frames =
                [.. Enumerable.Range(0, rows * columns).Select(i => rows * columns == 1 ? Sprite : Sprite.Frame(columns, rows, i))];
    }

    /// <summary>
    /// Emits particles, and completes when the last one has arrived. If cancelled, completes without an error and reports all as
    /// arrived.
    /// </summary>
    /// <param name="onEmit">Receives the number of particles emitted so far.</param>
    public async Task SpawnFlyoutParticles(int amount, Action<int>? onEmit = null, CancellationToken cancellationToken = default)
    {
        if (EndTarget.OrNull() is null) throw new InvalidOperationException("EndTarget not set on FlyoutParticles");
        if (StartTarget.OrNull() is null) throw new InvalidOperationException("StartTarget not set on FlyoutParticles");
        if (particleSystem == null) CreateParticleSystem();
        UpdateParticleSystemSettings();
        try
        {
            amount = Math.Min(MaxParticles, amount);
            GoToStart();
            particleSystem!.Object.SetActive(true);
            int emitted = 0, live = 0, arrived = 0;
            float waited = EmitCooldown;
            while (!cancellationToken.IsCancellationRequested && emitted < amount && particleSystem != null)
            {
                if (waited >= EmitCooldown)
                {
                    int left = amount - emitted, count = left < SingleBelow ? 1 : Math.Min(Math.Max(EmitRate, 1), left);
                    particleSystem.Emit(count);
                    live = particleSystem.ParticleCount;
                    emitted += count;
                    onEmit?.Invoke(emitted);
                    waited -= EmitCooldown;
                }
                LerpParticlesToTarget();
                await Wait.NextFrame();
                if (particleSystem == null) return;
                GoToStart();
                waited += Clock.DeltaTime;
                int now = particleSystem.ParticleCount;
                if (now < live) OnParticlesDestroyed?.Invoke(arrived += live - now, MaxParticles);
                live = now;
            }
            await WaitAllParticlesDied(cancellationToken);
        }
        finally
        {
            if (particleSystem != null)
            {
                particleSystem.Clear();
                particleSystem.Object.SetActive(false);
            }
        }
    }

    public async Task WaitAllParticlesDied(CancellationToken cancellationToken = default)
    {
        if (particleSystem == null) throw new NullReferenceException("particleSystem is null!");
        int live = particleSystem.ParticleCount;
        while (true)
        {
            if (cancellationToken.IsCancellationRequested)
            {
                OnParticlesDestroyed?.Invoke(MaxParticles, MaxParticles);
                return;
            }
            if (particleSystem == null || particleSystem.ParticleCount == 0) return;
            LerpParticlesToTarget();
            await Wait.NextFrame();
            int now = particleSystem == null ? 0 : particleSystem.ParticleCount;
            if (now < live) OnParticlesDestroyed?.Invoke(MaxParticles - now, MaxParticles);
            live = now;
        }
    }

    /// <summary>Pulls each particle towards the end: hardly at first, completely after a second.</summary>
    public void LerpParticlesToTarget()
    {
        if (particleSystem == null || EndTarget.OrNull() is not { } end) return;
        var target = GetZOffsetPosition(end.Position);
        foreach (ref var particle in particleSystem.Particles)
        {
            float age = particle.StartLifetime - particle.RemainingLifetime;
            particle.Position += (target - particle.Position) * Math.Clamp(MathF.Pow(age, FlyEasing), 0, 1);
        }
    }

    void GoToStart()
    {
        if (StartTarget.OrNull() is { } start) particleSystem!.Transform.Position = GetZOffsetPosition(start.Position);
    }

    /// <summary>Receives how many particles of the maximum have arrived.</summary>
    public delegate void OnParticlesDestroyedDelegate(int arrived, int maximum);
}
