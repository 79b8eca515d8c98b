namespace Engine;

public static partial class Audio
{
    /// <summary>Takes start from the first again after this pause.</summary>
    const double SecondsUntilFirstTake = 1;

    static readonly List<PlayedCue> playing = [];
    static readonly Dictionary<SoundCue, CueHistory> histories = [];

    // A stream of its own: sounds must not change what the game draws from its own chance.
    static RandomStream variation = new(0x9E3779B9);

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
        return effects?.Find(name) is { } cue && playing.Exists(p => p.Cue == cue);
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
}
