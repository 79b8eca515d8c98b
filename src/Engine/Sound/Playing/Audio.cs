namespace Engine;

/// <summary>
/// The game's sound: effects and music by name. Without a device all is silent, but everything else goes on as if it were
/// heard, so that tests can listen to <see cref="Played"/>.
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

    /// <summary>Hears the name of each effect that is played.</summary>
    public static event Action<string>? Played;

    /// <summary>Takes the recipes by which everything is made.</summary>
    /// <returns>The faults of those that were left out.</returns>
    /// <exception cref="ContentException">A file has a fault that leaves nothing to play.</exception>
    public static IReadOnlyList<ContentException> Load(IEnumerable<SoundRecipes> effectRecipes, SoundRecipes musicRecipes)
    {
        effects = new SoundBook([.. effectRecipes.Select(file => file.Root)]);
        music = new MusicBook(musicRecipes.Root, effects);
        if (device is { HasOpened: true }) MakeSounds();
        return [.. effects.Faults, .. music.Faults];
    }

    /// <summary>Opens the player's loudspeakers and begins to make the sounds ready. Without any, the game stays silent.</summary>
    /// <returns>Whether something will be heard.</returns>
    public static bool OpenDevice()
    {
        device ??= new(mixer);
        if (device.HasOpened && effects != null && store is null) MakeSounds();
        return device.HasOpened;
    }

    /// <summary>Opens the loudspeakers anew if nothing is heard: others may have come.</summary>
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

    /// <summary>Takes start from the first again after this pause.</summary>
    const double SecondsUntilFirstTake = 1;

    static readonly List<PlayedCue> playing = [];
    static readonly Dictionary<SoundCue, CueHistory> histories = [];

    // A stream of its own: sounds must not change what the game draws from its own chance.
    static RandomStream variation = new(0x9E3779B9);

    /// <summary>The names of all effects, as their recipes write them.</summary>
    public static IEnumerable<string> Names => effects?.Cues.SelectMany(cue => cue.Name.Split(' ')) ?? [];

    public static bool Has(string name) => effects?.Find(name) != null;

    /// <summary>Plays an effect, unless it has just been played or there is none of that name.</summary>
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

    /// <summary>Lets all that sounds under a name fade quickly.</summary>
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

    /// <summary>The name of the piece that plays, or null. A piece with several names goes by the first.</summary>
    public static string? Music => currentPiece?.Name;

    public static bool IsMusicPaused { get; private set; }

    /// <summary>
    /// Changes to a piece, which repeats until another takes its place. One that already plays, under whatever name, goes on, and one
    /// that has played before does so from where it was left.
    /// </summary>
    /// <returns>False when there is no such piece; the present one then plays on.</returns>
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
        if (piece == currentPiece && source == store) mixer.ChangeMusic(sound, piece.Name);     // else another was asked for meanwhile
    }
}

/// <summary>What the player sets the volume of.</summary>
public enum SoundCategory { Effects, Music }

/// <summary>When a sound was last played, and with which take.</summary>
sealed class CueHistory
{
    public double LastPlayed = double.NegativeInfinity;
    public int Take;
}

/// <summary>A sound that was started, until its time is over.</summary>
/// <param name="Voice">Null where there is no device, or it wasn't ready.</param>
readonly record struct PlayedCue(SoundCue Cue, double Until, MixerVoice? Voice);
