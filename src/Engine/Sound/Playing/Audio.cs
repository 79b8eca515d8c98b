namespace Engine;

/// <summary>
/// The game's sound: effects and music by name. Without a device all is silent, but everything else goes on as if it were
/// heard, so that tests can listen to <see cref="Played"/>.
/// </summary>
public static partial class Audio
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

    /// <summary>Takes the recipes by which everything is made. A faulty one is reported and left out.</summary>
    /// <exception cref="ContentException">A file has a fault that leaves nothing to play.</exception>
    public static void Load(SoundRecipes effectRecipes, SoundRecipes musicRecipes)
    {
        effects = new SoundBook(effectRecipes.Root);
        music = new MusicBook(musicRecipes.Root, effects);
        if (device != null) MakeSounds();
    }

    /// <summary>Opens the player's loudspeakers and begins to make the sounds ready. Without any, the game stays silent.</summary>
    /// <returns>Whether something will be heard.</returns>
    public static bool OpenDevice()
    {
        device ??= SoundDevice.Open(mixer);
        if (device != null && effects != null && store is null) MakeSounds();
        return device != null;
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
        mixer = new();
        volumes.AsSpan().Fill(1);
        Played = null;
    }
}
