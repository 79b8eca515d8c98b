using SDL;
using Veyra.Sound;

namespace Bench;

/// <summary>
/// Plays effects and music in real time on a silent device. A sound stalls if its samples aren't ready, because the disk is too slow or, on
/// a busy machine, the thread that reads it.
/// </summary>
static class SoundWaits
{
    const int Frames = 1200, FramesBetweenEffects = 4, FramesBetweenPieces = 400;

    [Measurement("sounds", "how long playback stalls, while all sounds are being made and once they are on disk")]
    static void Run(string[] arguments)
    {
        Stage.OpenContent();
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "dummy");
        CueCheck.LoadSounds();
        Play("while they are made");
        Play("from the disk");
    }

    static void Play(string when)
    {
        if (!Audio.OpenDevice()) throw new InvalidOperationException("There is no device for sound.");
        string[] effects = [.. Audio.Names.Where(Audio.Has)], pieces = ["Music_Home", "Music_Level", "Music_Story"];
        var (chance, played, before) = (new Random(1), 0, Audio.SecondsWaited);
        for (int frame = 0; frame < Frames; frame++)
        {
            if (frame % FramesBetweenPieces == 0) Audio.PlayMusic(pieces[frame / FramesBetweenPieces]);
            if (frame % FramesBetweenEffects == 0 && Audio.Play(effects[chance.Next(effects.Length)])) played++;
            GameLoop.Step(Stage.FrameSeconds);
            Thread.Sleep(TimeSpan.FromSeconds(Stage.FrameSeconds));
        }
        Console.WriteLine($"{when,-20} {played} effects, {Audio.SecondsWaited - before:F2} seconds of silence within sounds");
        Audio.CloseDevice();
    }
}
