using Engine;
using Larkspur.Widgets;
using SkiaSharp;

namespace Larkspur.Tests.Widgets;

public sealed class FlyoutParticlesTests : LarkspurTest
{
    readonly List<(int Arrived, int Maximum)> reports = [];
    readonly List<int> emitted = [];

    FlyoutParticles Create()
    {
        var end = new SceneObject("end").Transform;
        end.Position = new(5, 5, 0);
        var pixel = SKImage.FromPixelCopy(new SKImageInfo(1, 1), [255, 255, 255, 255]);
        return new()
        {
            Sprite = new(new BitmapPicture(pixel, "coin")),
            Parent = new SceneObject("holder").Transform,
            StartTarget = new SceneObject("start").Transform,
            EndTarget = end,
            OnParticlesDestroyed = (arrived, maximum) => reports.Add((arrived, maximum)),
        };
    }

    static ParticleSystem System => Scenes.Find<ParticleSystem>(includeInactive: true)!;

    [Fact]
    public void Flyout_particles_leave_in_turn_and_are_all_reported_when_they_reach_their_target()
    {
        var coins = Create();
        var flight = coins.SpawnFlyoutParticles(10, emitted.Add);
        Step(5, 0.05f);
        Assert.Equal([2, 4, 6, 8, 10], emitted);
        Step(15, 0.05f);
        Assert.InRange(System.Particles[0].Position.X, 4.5f, 5.5f);
        for (int i = 0; i < 10 && !flight.IsCompleted; i++) Step(1, 0.05f);
        Assert.True(flight.IsCompletedSuccessfully);
        Assert.Equal((100, 100), reports[^1]);
        Assert.False(System.Object.ActiveSelf);
    }

    [Fact]
    public void The_last_few_flyout_particles_leave_one_at_a_time()
    {
        var coins = Create();
        (coins.EmitRate, coins.SingleBelow) = (5, 6);
        coins.SpawnFlyoutParticles(12, emitted.Add).Forget();
        Step(6, 0.05f);
        Assert.Equal([5, 10, 11, 12], emitted);
    }

    [Fact]
    public void Cancelling_a_flyout_reports_all_particles_as_arrived_and_clears_them()
    {
        var coins = Create();
        using var stop = new CancellationTokenSource();
        var flight = coins.SpawnFlyoutParticles(150, emitted.Add, stop.Token);
        Step(60, 0.01f);
        Assert.Equal(100, emitted[^1]);
        stop.Cancel();
        Step(2, 0.01f);
        Assert.True(flight.IsCompletedSuccessfully);
        Assert.Equal([(100, 100)], reports);
        Assert.Equal(0, System.ParticleCount);
    }

    [Fact]
    public void Flyout_particles_are_drawn_above_everything_on_their_canvas()
    {
        new SceneObject("camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        var screen = new SceneObject("screen", isInterface: true);
        screen.AddComponent<Canvas>();
        var coins = Create();
        coins.Parent!.SetParent(screen.Transform);
        var panel = new SceneObject("panel", screen, isInterface: true);
        panel.Rect!.Fill();
        panel.AddComponent<Image>().Color = Color.Black;
        coins.SpawnFlyoutParticles(2).Forget();
        using var seen = SKBitmap.Decode(Display.RenderToPicture().ToPng());
        Assert.Equal(SKColors.White, seen.GetPixel(seen.Width / 2, seen.Height / 2));
        Assert.Equal(SKColors.Black, seen.GetPixel(10, 10));
    }

    [Fact]
    public void A_flyout_without_an_end_target_fails_with_an_error_that_names_it()
    {
        var coins = Create();
        coins.EndTarget = null;
        Assert.Equal("EndTarget not set on FlyoutParticles", coins.SpawnFlyoutParticles(1).Exception?.InnerException?.Message);
    }
}
