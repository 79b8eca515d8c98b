using Engine;

namespace Larkspur.Widgets;

/// <summary>Plays and stops particles by the names of their objects, for events of clips and buttons.</summary>
public sealed class PlayParticleEffect : Component
{
    [Authored] ParticleSystem[] targets = [];

    public void PlayEffect(string name) => ForEach(name, static t => t.Play());

    public void StopEffect(string name) => ForEach(name, static t => t.Stop());

    public void PlayAll() => ForEach(null, static t => t.Play());

    public void StopAll() => ForEach(null, static t => t.Stop());

    void ForEach(string? name, Action<ParticleSystem> action)
    {
        foreach (var target in targets)
            if (target != null && (name is null || target.Name == name)) action(target);
    }
}
