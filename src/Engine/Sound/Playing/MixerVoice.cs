namespace Engine;

/// <summary>One sound that is being played. The mixer's lock guards it.</summary>
sealed class MixerVoice(RenderedSound sound, float rate, float gain, SoundCategory category)
{
    public readonly SoundCategory Category = category;

    /// <summary>Frames of silence before it begins.</summary>
    public int Delay;

    /// <summary>By how much it gets softer each frame; above 0 it ends when nothing is left.</summary>
    public float Fading;

    double place;
    float level = 1;
    bool hasLooped;

    public bool IsOver { get; private set; }

    /// <summary>Adds its next frames, both channels in turn.</summary>
    public void AddTo(Span<float> mix)
    {
        if (Delay * 2 >= mix.Length) { Delay -= mix.Length / 2; return; }
        int start = Delay * 2;
        Delay = 0;
        if (sound.LoopFrames > 0) AddLooping(mix[start..]);
        else AddOnce(mix[start..]);
    }

    void AddOnce(Span<float> mix)
    {
        var samples = sound.Samples;
        for (int i = 0; i < mix.Length && !IsOver; i += 2)
        {
            int frame = (int)place, at = frame * 2;
            if (frame + 1 >= sound.Frames) { IsOver = true; break; }
            float share = (float)(place - frame), factor = NextFactor();
            mix[i] += (samples[at] + (samples[at + 2] - samples[at]) * share) * factor;
            mix[i + 1] += (samples[at + 1] + (samples[at + 3] - samples[at + 1]) * share) * factor;
            place += rate;
        }
    }

    /// <summary>Starts again on the exact frame, while the last round's tail rings out over the new one.</summary>
    void AddLooping(Span<float> mix)
    {
        var samples = sound.Samples;
        int frame = (int)place, loop = sound.LoopFrames, tail = sound.Frames - loop;
        for (int i = 0; i < mix.Length && !IsOver; i += 2)
        {
            float factor = NextFactor();
            int at = frame * 2;
            mix[i] += samples[at] * factor;
            mix[i + 1] += samples[at + 1] * factor;
            if (hasLooped && frame < tail)
            {
                mix[i] += samples[at + loop * 2] * factor;
                mix[i + 1] += samples[at + loop * 2 + 1] * factor;
            }
            if (++frame == loop) (frame, hasLooped) = (0, true);
        }
        place = frame;
    }

    float NextFactor()
    {
        if (Fading > 0 && (level -= Fading) <= 0) (level, IsOver) = (0, true);
        return level * gain / 32768;
    }
}
