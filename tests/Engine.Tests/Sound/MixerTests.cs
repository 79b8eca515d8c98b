namespace Engine.Tests.Sound;

public sealed class MixerTests
{
    const int Rate = StereoBuffer.Rate;

    readonly Mixer mixer = new();

    static RenderedSound Constant(short level, int frames, int loop = 0)
    {
        var samples = new short[frames * 2];
        samples.AsSpan().Fill(level);
        return new(samples, loop);
    }

    float[] Mix(double seconds)
    {
        var frames = new float[(int)(seconds * Rate) * 2];
        mixer.Mix(frames);
        return frames;
    }

    [Fact]
    public void Many_loud_sounds_together_stay_below_the_limiters_ceiling()
    {
        for (int i = 0; i < 10; i++)
        {
            mixer.Play(Constant(20_000, Rate / 4), 1 + i * 0.1f, 1);
            Assert.True(Mix(0.02).Max(Math.Abs) <= 0.8914f);
        }
        Mix(2);
        mixer.Play(Constant(16_384, Rate), 1, 1);
        Mix(0.5);
        Assert.Equal(0.5f, Mix(0.1)[^1], 0.001f);       // and then releases
    }

    [Fact]
    public void The_oldest_sounds_stop_when_too_many_play_at_once()
    {
        for (int i = 0; i < 200; i++) mixer.Play(Constant(100, Rate), 1, 1);
        Assert.Equal(4800 / 32768f, Mix(0.1)[^1], 0.001f);
    }

    [Fact]
    public void Music_loops_on_the_exact_frame_while_its_tail_rings_out()
    {
        var samples = new short[300 * 2];
        for (int i = 0; i < 300; i++) samples[i * 2] = (short)(i < 200 ? i * 10 : 5000);
        mixer.ChangeMusic(new(samples, LoopFrames: 200));
        float[] mix = Mix(0.1);
        const int late = Limiter.BlockFrames;           // the limiter looks ahead
        for (int i = 0; i < 1000; i++)
        {
            float expected = (i % 200 * 10 + (i >= 200 && i % 200 < 100 ? 5000 : 0)) / 32768f;
            Assert.Equal(expected, mix[(i + late) * 2], 1e-5f);
        }
    }

    [Fact]
    public void Music_cross_fades_between_pieces_and_ducks_for_fanfares()
    {
        var first = Constant(8000, Rate, Rate);
        mixer.ChangeMusic(first);
        Assert.Equal(8000 / 32768f, Mix(1)[^1], 0.001f);
        mixer.Duck(-20, 0.5f);
        Mix(0.2);
        Assert.Equal(800 / 32768f, Mix(0.1)[^1], 0.001f);
        Assert.Equal(8000 / 32768f, Mix(1)[^1], 0.001f);

        mixer.ChangeMusic(new(new short[Rate * 2], Rate));          // a silent track makes the fade visible
        Assert.Equal(4000 / 32768f, Mix(0.75)[^1], 0.002f);
        Assert.Equal(0, Mix(0.8)[^1], 0.001f);
    }

    [Fact]
    public void Music_resumes_where_another_piece_interrupted_it()
    {
        var samples = new short[Rate * 4 * 2];
        for (int i = 0; i < samples.Length; i++) samples[i] = (short)(i / 2 / (Rate / 1000));      // each one holds its milliseconds
        var (piece, silence) = (new RenderedSound(samples, Rate * 4), new RenderedSound(new short[Rate * 2], Rate));
        mixer.ChangeMusic(piece, "home");
        Mix(1);
        mixer.ChangeMusic(silence, "level");
        Mix(10);
        mixer.ChangeMusic(piece, "home");
        Assert.Equal(0, Mix(0.5)[^1], 0.001f);
        Assert.Equal(2000 / 32768f, Mix(1)[^1], 0.002f);
    }

    [Fact]
    public void Mixing_allocates_nothing()
    {
        mixer.ChangeMusic(Constant(8000, Rate, Rate));
        mixer.Play(Constant(8000, Rate * 10), 1.01f, 1);
        var frames = new float[1024];
        for (int i = 0; i < 50; i++) mixer.Mix(frames);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 50; i++) mixer.Mix(frames);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
