using Engine;
using Larkspur.Widgets;

namespace Larkspur.Tests.Widgets;

public sealed class EffectPoolTests : LarkspurTest
{
    [Fact]
    public void A_recycler_reuses_released_copies_and_still_works_after_its_parent_is_destroyed()
    {
        var parent = new SceneObject("parent");
        var pool = new SceneObjectRecycler(new SceneObject("spark"), parent.Transform);
        var first = pool.GetNew();
        pool.Release(first);
        pool.Release(first);
        Assert.False(first.ActiveSelf);
        Assert.Same(first, pool.GetNew());
        Assert.NotSame(first, pool.GetNew());
        pool.ReleaseAll();
        Assert.False(pool.AnyActive);
        EngineObject.Destroy(parent);
        Assert.False(pool.IsValid);
        Assert.True(pool.GetNew() != null);
    }

    [Fact]
    public void An_effect_returns_to_its_pool_once_its_particles_have_died()
    {
        var template = new SceneObject("burst");
        template.SetActive(false);
        var particles = template.AddComponent<ParticleSystem>();
        particles.Bursts.Add(new() { Count = 3 });
        particles.StartLifetime = 0.5f;
        template.AddComponent<ParticleEffectRecycler>();
        var pool = new SceneObjectRecycler(template, new SceneObject("parent").Transform);
        var effect = pool.GetNew();
        effect.GetComponent<ParticleEffectRecycler>()!.SetRecycler(pool);
        Step(3);
        Assert.True(effect.ActiveSelf);
        Step(2);
        Assert.False(effect.ActiveSelf);
    }

    [Fact]
    public void Pooled_effects_are_reused_in_turn_and_follow_their_target()
    {
        var master = new SceneObject("master").AddComponent<FXMaster>();
        var pools = (FXPoolArray)AuthoredMembers.Of(typeof(FXMaster)).Get("pools").Get(master)!;
        pools.Add(new() { fXType = FXTypes.SmokePuff, template = new SceneObject("puff"), poolSize = 3, followsTarget = true });
        Step();
        var target = new SceneObject("target").Transform;
        var used = Enumerable.Range(0, 4).Select(_ => FXMaster.EmitFX(FXTypes.SmokePuff, default, target)!).ToList();
        Assert.Equal(3, used.Distinct().Count());
        Assert.Same(used[0], used[3]);
        target.Position = new(3, 0, 0);
        Step(2);
        Assert.Equal(target.Position, used[3].trans.Position);
        Assert.Null(FXMaster.EmitFX(FXTypes.None, default));
    }
}
