namespace Engine;

/// <summary>Mixes everything that is playing. The audio thread, or a test, asks for the mix; that allocates nothing.</summary>
sealed class Mixer
{
    const int Rate = StereoBuffer.Rate;

    /// <summary>How quickly any stopped sound fades.</summary>
    const float SecondsToStop = 0.03f;

    /// <summary>How many effects can play at once. Beyond that the oldest is dropped: nobody hears it among so many.</summary>
    const int MostEffects = 48;

    const float SecondsToFadeMusic = 1.5f, NextMusicAfter = 0.5f;

    /// <summary>How long a piece fades in when it resumes.</summary>
    const float SecondsToRise = 0.6f;

    readonly Lock guard = new();
    readonly List<MixerVoice> voices = [];
    readonly Ducking ducking = new();
    readonly Limiter limiter = new();
    readonly float[] volumes = [1, 1], heard = [1, 1];
    readonly float[] block = new float[Limiter.BlockFrames * 2], music = new float[Limiter.BlockFrames * 2];
    readonly Dictionary<string, int> placesInPieces = [];
    int given = Limiter.BlockFrames * 2;
    MixerVoice? currentMusic;
    string? currentPiece;
    bool isMusicPaused;

    /// <summary>How long sounds have been interrupted because their samples weren't ready.</summary>
    public float SecondsWaited { get; private set; }

    /// <summary>When a device last asked for the mix, in <see cref="Clock.RealTimeSinceStart"/>.</summary>
    public double AskedAt { get; set; }

    public MixerVoice Play(RenderedSound sound, float rate, float gain)
    {
        var voice = new MixerVoice(Open(sound), rate, gain, SoundCategory.Effects);
        lock (guard)
        {
            bool IsLasting(MixerVoice other) => other is { Category: SoundCategory.Effects, Fading: 0 };
            if (voices.Count(IsLasting) >= MostEffects) Fade(voices.Find(IsLasting)!, SecondsToStop);
            voices.Add(voice);
        }
        return voice;
    }

    public void Stop(MixerVoice voice)
    {
        lock (guard) Fade(voice, SecondsToStop);
    }

    /// <summary>Fades out the current piece and starts the next one during that fade; null starts none.</summary>
    /// <param name="piece">Its name. A piece that has played before resumes where it stopped.</param>
    public void ChangeMusic(RenderedSound? sound, string? piece = null)
    {
        lock (guard)
        {
            bool follows = currentMusic is { IsOver: false };
            if (follows) Fade(currentMusic!, isMusicPaused ? SecondsToStop : SecondsToFadeMusic);
            if (follows && currentPiece != null) placesInPieces[currentPiece] = currentMusic!.Place;
            (currentMusic, currentPiece) = (null, piece);
            if (sound is null) return;
            int start = piece is null ? 0 : placesInPieces.GetValueOrDefault(piece);
            if (start >= sound.LoopFrames) start = 0;
            currentMusic = new(Open(sound, start), 1, 1, SoundCategory.Music) { Delay = follows ? (int)(NextMusicAfter * Rate) : 0 };
            if (start > 0) currentMusic.Rise(1 / (SecondsToRise * Rate));
            voices.Add(currentMusic);
        }
    }

    /// <summary>Stops everything at once, for a mixer that nobody hears any more.</summary>
    public void Close()
    {
        lock (guard)
        {
            foreach (var voice in voices) voice.Close();
            voices.Clear();
        }
    }

    static SoundStream Open(RenderedSound sound, int start = 0)
    {
        var stream = new SoundStream(sound, start);
        if (stream.IsInFile) SoundReader.Add(stream);
        return stream;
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

    /// <summary>Fills a buffer with the next frames, channels interleaved.</summary>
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
            if (voice.IsWaiting) SecondsWaited += seconds;
            if (!voice.IsOver) continue;
            voice.Close();
            voices.RemoveAt(i);
        }
        float effectsBefore = heard[0], musicBefore = heard[1];
        float effectsNow = Approach(effectsBefore, volumes[0], seconds);
        float musicNow = Approach(musicBefore, isMusicPaused ? 0 : volumes[1] * ducking.Next(seconds), seconds);
        (heard[0], heard[1]) = (effectsNow, musicNow);
        for (int i = 0; i < block.Length; i++)
        {
            float share = (float)i / block.Length;
            block[i] = block[i] * (effectsBefore + (effectsNow - effectsBefore) * share)
                + music[i] * (musicBefore + (musicNow - musicBefore) * share);
        }
        limiter.Process(block);
    }

    /// <summary>Volumes change gradually, so that nothing clicks.</summary>
    static float Approach(float from, float to, float seconds)
    {
        float step = seconds / SecondsToStop;
        return from < to ? Math.Min(from + step, to) : Math.Max(from - step, to);
    }

    static void Fade(MixerVoice voice, float seconds) => voice.Fading = Math.Max(voice.Fading, 1 / (seconds * Rate));
}

/// <summary>A playing sound, guarded by the mixer's lock.</summary>
sealed class MixerVoice(SoundStream stream, float rate, float gain, SoundCategory category)
{
    public readonly SoundCategory Category = category;

    /// <summary>Frames of silence before it begins.</summary>
    public int Delay;

    /// <summary>How much quieter it gets each frame; above 0 it ends when it is silent.</summary>
    public float Fading;

    double place;
    float level = 1, rising;

    public bool IsOver { get; private set; }

    /// <summary>Whether it is waiting for samples, for instance from a slow disk. It continues when they arrive.</summary>
    public bool IsWaiting { get; private set; }

    /// <summary>The next frame of the sound.</summary>
    public int Place => stream.PlaceOf((long)place);

    /// <summary>Fades in from silence.</summary>
    /// <param name="rise">How much louder it gets each frame.</param>
    public void Rise(float rise) => (level, rising) = (0, rise);

    public void Close() => stream.Close();

    /// <summary>Adds its next frames, channels interleaved.</summary>
    public void AddTo(Span<float> mix)
    {
        if (Delay * 2 >= mix.Length) { Delay -= mix.Length / 2; return; }
        mix = mix[(Delay * 2)..];
        Delay = 0;
        IsWaiting = false;
        long written = stream.Written;
        for (int i = 0; i < mix.Length && !IsOver; i += 2)
        {
            long frame = (long)place;
            if (frame + 1 >= written)
            {
                IsOver = frame + 1 >= stream.End;
                IsWaiting = !IsOver && frame > 0;
                break;
            }
            float share = (float)(place - frame), factor = NextFactor();
            ReadOnlySpan<short> now = stream[frame], next = stream[frame + 1];
            mix[i] += (now[0] + (next[0] - now[0]) * share) * factor;
            mix[i + 1] += (now[1] + (next[1] - now[1]) * share) * factor;
            place += rate;
        }
        stream.GiveBack((long)place);
    }

    float NextFactor()
    {
        if (Fading > 0 && (level -= Fading) <= 0) (level, IsOver) = (0, true);
        else if (rising > 0 && Fading == 0) level = Math.Min(level + rising, 1);
        return level * gain / 32768;
    }
}

/// <summary>Lowers the music for important sounds: down at once, and back over 0.6 seconds.</summary>
sealed class Ducking
{
    const float SecondsDown = 0.03f, SecondsBack = 0.6f;

    float deepest, now, held;

    /// <param name="decibels">Below 0. If several overlap, the lowest counts.</param>
    public void Begin(float decibels, float seconds)
    {
        // If the music is already coming back, it drops no lower than the new sound asks for.
        deepest = Math.Min(held > 0 ? deepest : now, decibels);
        held = Math.Max(held, seconds);
    }

    /// <summary>Advances by a time and returns the volume factor for the music.</summary>
    public float Next(float seconds)
    {
        held -= seconds;
        if (held > 0) now = Math.Max(now + deepest * seconds / SecondsDown, deepest);
        else
        {
            now = Math.Min(now - deepest * seconds / SecondsBack, 0);
            if (now == 0) deepest = 0;
        }
        return Decibels.ToFactor(now);
    }
}

/// <summary>
/// Keeps the mix below −1 dBFS. It looks one block ahead, so that the level is down before a peak arrives, and recovers slowly.
/// </summary>
sealed class Limiter
{
    public const int BlockFrames = 64;

    static readonly float ceiling = Decibels.ToFactor(-1);

    // Recovers 20 dB in half a second.
    static readonly float recovery = Decibels.ToFactor(20f * BlockFrames / (StereoBuffer.Rate / 2));

    readonly float[] waiting = new float[BlockFrames * 2];
    float gain = 1, needed = 1;

    /// <summary>Takes a block and returns the previous one.</summary>
    public void Process(Span<float> block)
    {
        float peak = 0;
        foreach (float value in block) peak = Math.Max(peak, Math.Abs(value));
        float coming = peak > ceiling ? ceiling / peak : 1;
        // Where two blocks meet, both have to be below the ceiling.
        float next = Math.Min(Math.Min(needed, coming), Math.Min(gain * recovery, 1));
        for (int i = 0; i < block.Length; i += 2)
        {
            float factor = gain + (next - gain) * i / block.Length;
            (block[i], waiting[i]) = (waiting[i] * factor, block[i]);
            (block[i + 1], waiting[i + 1]) = (waiting[i + 1] * factor, block[i + 1]);
        }
        (gain, needed) = (next, coming);
    }
}
