using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

public sealed class ParticleSystemTests : EngineTest
{
    static ParticleSystem Create(Action<ParticleSystem> setUp, SceneObject? parent = null)
    {
        var thing = new SceneObject("sparks", parent);
        thing.SetActive(false);
        var system = thing.AddComponent<ParticleSystem>();
        setUp(system);
        thing.SetActive(true);
        return system;
    }

    [Fact]
    public void A_particle_burst_is_alive_immediately_and_starts_where_its_object_was_moved()
    {
        var ends = new List<string>();
        var sparks = Create(s =>
        {
            s.Bursts.Add(new() { Count = 6 });
            s.Bursts.Add(new() { Time = 0.5f, Count = 2 });
            s.Space = ParticleSpace.World;
            s.StartSpeed = 0;
            s.OnParticleEnd.AddListener(() => ends.Add("particle"));
            s.OnEnd.AddListener(() => ends.Add($"end {Clock.Frame}"));
        });
        sparks.Transform.Position = new(3, 0, 0);
        Assert.True(sparks.IsAlive());
        Step();
        Assert.Equal(6, sparks.ParticleCount);
        Assert.Equal(new Vector3(3, 0, 0), sparks.Particles[5].Position);
        Step();
        Assert.Equal(8, sparks.ParticleCount);
        Step(3);
        Assert.Equal(2, sparks.ParticleCount);
        Step();
        Assert.False(sparks.IsAlive());
        Assert.Equal([.. Enumerable.Repeat("particle", 8), "end 6"], ends);
    }

    [Fact]
    public void A_moving_emitter_spaces_particles_evenly_and_stopping_it_keeps_them()
    {
        var trail = Create(s => { s.Rate = 8; s.Loops = true; s.Space = ParticleSpace.World; s.StartSpeed = 0; s.StartLifetime = 10; });
        Step(1, 0);
        trail.Transform.Position = new(4, 0, 0);
        Step(1, 0.5f);
        Assert.Equal([1, 2, 3, 4], trail.Particles.ToArray().Select(p => p.Position.X));
        trail.Stop();
        Step(4);
        Assert.Equal(4, trail.ParticleCount);
        trail.Clear();
        Assert.False(trail.IsAlive());
    }

    [Fact]
    public void Particles_fly_and_fall_and_can_be_changed_by_code()
    {
        var coins = Create(s => { s.Emits = false; s.Gravity = 1; s.StartSpeed = 4; s.StartLifetime = new(2, 2); s.MaxParticles = 3; });
        coins.Emit(5, new Color(1, 0, 0));
        Assert.Equal(3, coins.ParticleCount);
        Step(1, 0.5f);
        var coin = coins.Particles[0];
        Assert.Equal(4 - 9.81f * 0.5f, coin.Velocity.Y, 4);
        Assert.Equal(coin.Velocity.Y * 0.5f, coin.Position.Y, 4);
        Assert.Equal((1.5f, new Color(1, 0, 0)), (coin.RemainingLifetime, coin.Color));
        foreach (ref var particle in coins.Particles) particle.RemainingLifetime = 0.1f;
        Step();
        Assert.Equal(0, coins.ParticleCount);
    }

    [Fact]
    public void A_particle_system_is_alive_while_its_children_are_and_deactivating_clears_them()
    {
        var parent = Create(s => { });
        var child = Create(s => s.Bursts.Add(new()), parent.Object);
        Step(2);
        Assert.True(parent.IsAlive());
        Assert.False(parent.IsAlive(withChildren: false));
        parent.Object.SetActive(false);
        Assert.Equal(0, child.ParticleCount);
        parent.Object.SetActive(true);
        Assert.True(parent.IsAlive());      // it plays again
    }

    [Fact]
    public void A_sub_emitter_fires_on_demand_and_where_a_particle_dies()
    {
        var stars =
            Create(s => { s.PlaysOnEnable = false; s.Space = ParticleSpace.World; s.StartSpeed = 0; s.Bursts.Add(new() { Count = 3 }); });
        var rocket = Create(s =>
        {
            s.Emits = false;
            s.Direction = 0;
            s.StartSpeed = 2;
            s.SubEmitters.Add(new() { System = stars });
        });
        rocket.Emit(1);
        Step(3);
        Assert.Equal(0, stars.ParticleCount);
        rocket.TriggerSubEmitter(0);
        Step();
        Assert.Equal([1.5f, 1.5f, 1.5f, 1.5f, 1.5f, 1.5f], stars.Particles.ToArray().Select(p => p.Position.X));
    }

    [Fact]
    public void World_space_particles_stay_in_place_when_their_emitter_moves()
    {
        using var dot = SKImage.FromPixelCopy(new SKImageInfo(1, 1), [255, 255, 255, 255]);
        using var seen = new SKBitmap(40, 40);
        using var canvas = new SKCanvas(seen);
        var painter = new Painter(canvas, new Matrix3x2(4, 0, 0, -4, 20, 20), isOnGpu: false);
        var sparks =
            Create(s => { s.Emits = false; s.Space = ParticleSpace.World; s.StartSize = 2; s.Frames.Add(new(new BitmapPicture(dot))); });
        sparks.Transform.Position = new(2, 3, 0);
        sparks.Emit(1, new Color(0, 1, 0));
        sparks.Transform.Position = default;
        painter.PaintOne(sparks);
        Assert.Equal(new SKColor(0, 255, 0), seen.GetPixel(28, 8));
        Assert.Equal(0, seen.GetPixel(20, 20).Alpha);
    }

    [Fact]
    public void Many_particles_allocate_nothing()
    {
        Create(s => { s.Rate = 200; s.Loops = true; s.SizeOverLife = AnimationCurve.Linear(0, 1, 1, 0); });
        Step(200, 0.02f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(100, 0.02f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
