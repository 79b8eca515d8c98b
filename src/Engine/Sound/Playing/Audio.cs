namespace Engine;

/// <summary>
/// The game's sound: effects and music by name. Without an audio device it is silent, but everything else works as usual, so that tests can
/// listen to <see cref="Played"/>.
/// </summary>
public static class Audio
{
    static SoundBook? effects;
    static MusicBook? music;
    static Mixer mixer = new();
    static SoundDevice? device;
    static SoundStore? store;
    static CancellationTokenSource? making;
    static readonly float[] volumes = [1, 1];

    /// <summary>Raised with the name of each effect that is played.</summary>
    public static event Action<string>? Played;

    /// <summary>Loads the recipes from which all sounds are made.</summary>
    /// <returns>The faults of the recipes that were skipped.</returns>
    /// <exception cref="ContentException">A file is so faulty that there is nothing to play.</exception>
    public static IReadOnlyList<ContentException> Load(IEnumerable<SoundRecipes> effectRecipes, SoundRecipes musicRecipes)
    {
        effects = new SoundBook([.. effectRecipes.Select(file => file.Root)]);
        music = new MusicBook(musicRecipes.Root, effects);
        if (device is { HasOpened: true }) MakeSounds();
        return [.. effects.Faults, .. music.Faults];
    }

    /// <summary>Opens the player's audio device and starts rendering the sounds. Without a device, the game stays silent.</summary>
    /// <returns>Whether something will be heard.</returns>
    public static bool OpenDevice()
    {
        device ??= new(mixer);
        if (device.HasOpened && effects != null && store is null) MakeSounds();
        return device.HasOpened;
    }

    /// <summary>Reopens the audio device if nothing is heard: another one may have been connected.</summary>
    internal static void LookForDevice()
    {
        if (device is not { IsSilent: true }) return;
        device.Dispose();
        device = null;
        OpenDevice();
    }

    public static void CloseDevice()
    {
        making?.Cancel();
        device?.Dispose();
        (device, store, making) = (null, null, null);
    }

    /// <summary>From 0 to 1.</summary>
    public static float GetVolume(SoundCategory category) => volumes[(int)category];

    /// <param name="volume">From 0 to 1; the middle sounds about half as loud.</param>
    public static void SetVolume(SoundCategory category, float volume)
    {
        volumes[(int)category] = volume = Math.Clamp(volume, 0, 1);
        mixer.SetVolume(category, volume * volume);
    }

    /// <inheritdoc cref="Mixer.SecondsWaited"/>
    internal static float SecondsWaited => mixer.SecondsWaited;

    static void MakeSounds()
    {
        making?.Cancel();
        making = new();
        var made = store = new(effects!, music!, making.Token);
        Background.Run(made.MakeAll, making.Token).Forget();
        if (currentPiece != null) StartMusic(currentPiece).Forget();
    }

    internal static void Reset()
    {
        CloseDevice();
        (effects, music, currentPiece, IsMusicPaused) = (null, null, null, false);
        playing.Clear();
        histories.Clear();
        mixer.Close();
        mixer = new();
        volumes.AsSpan().Fill(1);
        Played = null;
    }

    /// <summary>After this pause, an effect starts again with its first take.</summary>
    const double SecondsUntilFirstTake = 1;

    static readonly List<PlayedCue> playing = [];
    static readonly Dictionary<SoundCue, CueHistory> histories = [];

    // A stream of its own: sounds must not affect the game's random numbers.
    static RandomStream variation = new(0x9E3779B9);

    /// <summary>The names of all effects, as their recipes write them.</summary>
    public static IEnumerable<string> Names => effects?.Cues.SelectMany(cue => cue.Name.Split(' ')) ?? [];

    public static bool Has(string name) => effects?.Find(name) != null;

    /// <summary>Plays an effect, unless it was played a moment ago or doesn't exist.</summary>
    /// <returns>Whether it was played.</returns>
    public static bool Play(string name)
    {
        if (effects?.Find(name) is not { } cue) return false;
        double now = Clock.UnscaledTime;
        if (!histories.TryGetValue(cue, out var history)) histories[cue] = history = new();
        if (now - history.LastPlayed < cue.Gap) return false;
        history.Take = now - history.LastPlayed > SecondsUntilFirstTake ? 0 : (history.Take + 1) % cue.TakeCount;
        history.LastPlayed = now;

        DropFinished(now);
        MakeRoom(cue.Group);
        float rate = MathF.Pow(2, Vary(cue.VaryCents) / 1200);
        var sound = store?.Get(cue, history.Take);
        var voice = sound is null ? null : mixer.Play(sound, rate, Decibels.ToFactor(Vary(cue.VaryDecibels)));
        if (cue.DuckSeconds > 0) mixer.Duck(cue.DuckDecibels, cue.DuckSeconds);
        playing.Add(new(cue, now + (sound is null ? cue.PlayedSeconds : (float)sound.Frames / StereoBuffer.Rate) / rate, voice));
        Played?.Invoke(name);
        return true;
    }

    /// <summary>Quickly fades out everything that is playing under this name.</summary>
    public static void Stop(string name)
    {
        if (effects?.Find(name) is not { } cue) return;
        for (int i = playing.Count - 1; i >= 0; i--)
            if (playing[i].Cue == cue) StopAt(i);
    }

    public static bool IsPlaying(string name)
    {
        DropFinished(Clock.UnscaledTime);
        var cue = effects?.Find(name);
        foreach (var played in playing)
            if (played.Cue == cue) return true;
        return false;
    }

    static void MakeRoom(SoundGroup group)
    {
        int count = 0;
        foreach (var played in playing) if (played.Cue.Group == group) count++;
        for (int i = 0; i < playing.Count && count >= group.Max; i++)
        {
            if (playing[i].Cue.Group != group) continue;
            StopAt(i--);
            count--;
        }
    }

    static void StopAt(int index)
    {
        if (playing[index].Voice is { } voice) mixer.Stop(voice);
        playing.RemoveAt(index);
    }

    static void DropFinished(double now)
    {
        for (int i = playing.Count - 1; i >= 0; i--)
            if (playing[i].Until <= now) playing.RemoveAt(i);
    }

    static float Vary(float most) => most * (variation.Index(2001) / 1000f - 1);

    static MusicPiece? currentPiece;

    /// <summary>The name of the current piece, or null. If it has several names, this is the first.</summary>
    public static string? Music => currentPiece?.Name;

    public static bool IsMusicPaused { get; private set; }

    /// <summary>
    /// Switches to a piece, which loops until another replaces it. If it is already playing, under any of its names, it continues; if it
    /// has played before, it resumes where it stopped.
    /// </summary>
    /// <returns>False if there is no such piece; the current one then continues.</returns>
    public static bool PlayMusic(string name)
    {
        if (music?.Find(name) is not { } piece) return false;
        ResumeMusic();
        if (piece == currentPiece) return true;
        currentPiece = piece;
        StartMusic(piece).Forget();
        return true;
    }

    public static bool IsMusicPlaying(string name) => !IsMusicPaused && currentPiece != null && music?.Find(name) == currentPiece;

    public static void StopMusic()
    {
        currentPiece = null;
        mixer.ChangeMusic(null);
    }

    public static void PauseMusic() => PauseMusic(true);

    public static void ResumeMusic() => PauseMusic(false);

    static void PauseMusic(bool isPaused)
    {
        IsMusicPaused = isPaused;
        mixer.PauseMusic(isPaused);
    }

    static async Task StartMusic(MusicPiece piece)
    {
        if (store is not { } source) return;
        var sound = await Background.Run(() => source.GetMusic(piece));
        if (piece == currentPiece && source == store) mixer.ChangeMusic(sound, piece.Name);     // otherwise another was requested meanwhile
    }
}

/// <summary>The sounds whose volume the player can set.</summary>
public enum SoundCategory { Effects, Music }

/// <summary>When a sound was last played, and with which take.</summary>
sealed class CueHistory
{
    public double LastPlayed = double.NegativeInfinity;
    public int Take;
}

/// <summary>A sound that was started and isn't over yet.</summary>
/// <param name="Voice">Null if there is no device, or the sound wasn't ready.</param>
readonly record struct PlayedCue(SoundCue Cue, double Until, MixerVoice? Voice);
