namespace Engine;

/// <summary>Adds up all that sounds. The device's own thread asks for the sum, or a test does; it allocates nothing there.</summary>
sealed class Mixer
{
    const int Rate = StereoBuffer.Rate;

    /// <summary>Any stopped sound fades this fast.</summary>
    const float SecondsToStop = 0.03f;

    const float SecondsToFadeMusic = 1.5f, NextMusicAfter = 0.5f;

    readonly Lock guard = new();
    readonly List<MixerVoice> voices = [];
    readonly Ducking ducking = new();
    readonly Limiter limiter = new();
    readonly float[] volumes = [1, 1], heard = [1, 1];
    readonly float[] block = new float[Limiter.BlockFrames * 2], music = new float[Limiter.BlockFrames * 2];
    int given = Limiter.BlockFrames * 2;
    MixerVoice? currentMusic;
    bool isMusicPaused;

    public MixerVoice Play(RenderedSound sound, float rate, float gain)
    {
        var voice = new MixerVoice(sound, rate, gain, SoundCategory.Effects);
        lock (guard) voices.Add(voice);
        return voice;
    }

    public void Stop(MixerVoice voice)
    {
        lock (guard) Fade(voice, SecondsToStop);
    }

    /// <summary>Fades the present piece out and lets the next one begin within that fade; null lets none follow.</summary>
    public void ChangeMusic(RenderedSound? sound)
    {
        lock (guard)
        {
            bool follows = currentMusic is { IsOver: false };
            if (follows) Fade(currentMusic!, isMusicPaused ? SecondsToStop : SecondsToFadeMusic);
            currentMusic = sound is null ? null : new(sound, 1, 1, SoundCategory.Music) { Delay = follows ? (int)(NextMusicAfter * Rate) : 0 };
            if (currentMusic != null) voices.Add(currentMusic);
        }
    }

    public void PauseMusic(bool isPaused)
    {
        lock (guard) isMusicPaused = isPaused;
    }

    public void Duck(float decibels, float seconds)
    {
        lock (guard) ducking.Begin(decibels, seconds);
    }

    public void SetVolume(SoundCategory category, float factor)
    {
        lock (guard) volumes[(int)category] = factor;
    }

    /// <summary>Fills a buffer with the next frames, both channels in turn.</summary>
    public void Mix(Span<float> to)
    {
        lock (guard)
        {
            while (to.Length > 0)
            {
                if (given == block.Length) MixBlock();
                int count = Math.Min(block.Length - given, to.Length);
                block.AsSpan(given, count).CopyTo(to);
                given += count;
                to = to[count..];
            }
        }
    }

    void MixBlock()
    {
        given = 0;
        block.AsSpan().Clear();
        music.AsSpan().Clear();
        const float seconds = (float)Limiter.BlockFrames / Rate;
        bool isMusicSilent = isMusicPaused && heard[(int)SoundCategory.Music] == 0;
        for (int i = voices.Count - 1; i >= 0; i--)
        {
            var voice = voices[i];
            if (voice.Category == SoundCategory.Effects) voice.AddTo(block);
            else if (!isMusicSilent) voice.AddTo(music);
            if (voice.IsOver) voices.RemoveAt(i);
        }
        float effectsBefore = heard[0], musicBefore = heard[1];
        float effectsNow = Approach(effectsBefore, volumes[0], seconds);
        float musicNow = Approach(musicBefore, isMusicPaused ? 0 : volumes[1] * ducking.Next(seconds), seconds);
        (heard[0], heard[1]) = (effectsNow, musicNow);
        for (int i = 0; i < block.Length; i++)
        {
            float share = (float)i / block.Length;
            block[i] = block[i] * (effectsBefore + (effectsNow - effectsBefore) * share) + music[i] * (musicBefore + (musicNow - musicBefore) * share);
        }
        limiter.Process(block);
    }

    /// <summary>Volumes glide, so that nothing clicks.</summary>
    static float Approach(float from, float to, float seconds)
    {
        float step = seconds / SecondsToStop;
        return from < to ? Math.Min(from + step, to) : Math.Max(from - step, to);
    }

    static void Fade(MixerVoice voice, float seconds) => voice.Fading = Math.Max(voice.Fading, 1 / (seconds * Rate));
}
