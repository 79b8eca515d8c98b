using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Gives its object back to a pool, or destroys it, once its particles and those below have died.</summary>
public sealed class ParticleEffectRecycler : BaseBehaviour
{
    SceneObjectRecycler? recycler;
    ParticleSystem? currentParticleSystem;

    public void SetRecycler(SceneObjectRecycler? recycler) => this.recycler = recycler;

    protected override void Start()
    {
        base.Start();
        currentParticleSystem = GetComponent<ParticleSystem>();
    }

    protected override void Update()
    {
        if (currentParticleSystem == null || currentParticleSystem.IsAlive()) return;
        if (recycler is null) Destroy(Object); else recycler.Release(Object);
    }
}
