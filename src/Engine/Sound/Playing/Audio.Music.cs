namespace Engine;

public static partial class Audio
{
    static MusicPiece? currentPiece;

    /// <summary>The name of the piece that plays, or null. A piece with several names goes by the first.</summary>
    public static string? Music => currentPiece?.Name;

    public static bool IsMusicPaused { get; private set; }

    /// <summary>Changes to a piece, which repeats until another takes its place. One that already plays, under whatever name, goes on.</summary>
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
        if (piece == currentPiece && source == store) mixer.ChangeMusic(sound);     // else another was asked for meanwhile
    }
}
