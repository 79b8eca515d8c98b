using Engine;

namespace Larkspur.Widgets;

public partial class FlyoutParticles
{
    /// <summary>Lets particles fly and ends when the last has arrived. Cancelling ends it quietly, with all reported as arrived.</summary>
    /// <param name="onEmit">Hears how many have left so far.</param>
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
                    int count = Math.Min(Math.Max(EmitRate, 1), amount - emitted);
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

    /// <summary>Draws each particle towards the end: hardly at first, wholly after a second.</summary>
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
}
