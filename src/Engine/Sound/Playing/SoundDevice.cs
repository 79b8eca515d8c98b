using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>Sends the mix to the player's audio device. Without one, all is silent.</summary>
sealed unsafe class SoundDevice : IDisposable
{
    /// <summary>
    /// A buffer of 64 milliseconds, so that music doesn't drop out while other programs keep the processor busy. With more, a gem
    /// would be seen before it is heard.
    /// </summary>
    const string FramesAhead = "3072";

    readonly Mixer mixer;
    readonly GCHandle handle;
    readonly SDL_AudioStream* stream;
    readonly bool hasSystem;

    public SoundDevice(Mixer mixer)
    {
        this.mixer = mixer;
        handle = GCHandle.Alloc(mixer);
        var format = new SDL_AudioSpec { format = SDL3.SDL_AUDIO_F32, channels = 2, freq = StereoBuffer.Rate };
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, FramesAhead);
        hasSystem = SDL3.SDL_Init(SDL_InitFlags.SDL_INIT_AUDIO);
        if (hasSystem)
            stream = SDL3.SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(handle));
        if (stream == null) EngineLog.Info($"There is no sound: {SDL3.SDL_GetError()}");
        else SDL3.SDL_ResumeAudioStreamDevice(stream);
        mixer.AskedAt = Clock.RealTimeSinceStart;
    }

    /// <summary>Whether there was an audio device.</summary>
    public bool HasOpened => stream != null;

    /// <summary>
    /// Whether nothing has asked for the mix for a while, or only for a device that is gone. Either can happen when a sound server ends.
    /// </summary>
    public bool IsSilent
    {
        get
        {
            const double longestPause = 2;
            if (Clock.RealTimeSinceStart - mixer.AskedAt > longestPause) return true;
            using var known = SDL3.SDL_GetAudioPlaybackDevices();
            return HasOpened && known is null or { Count: 0 };
        }
    }

    public void Dispose()
    {
        SDL3.SDL_DestroyAudioStream(stream);        // returns once the audio thread is done with it
        handle.Free();
        if (hasSystem) SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>Called on the audio thread whenever its buffer runs low.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint mixer, SDL_AudioStream* stream, int missingBytes, int totalBytes)
    {
        Span<float> part = stackalloc float[1024];
        var source = (Mixer)GCHandle.FromIntPtr(mixer).Target!;
        source.AskedAt = Clock.RealTimeSinceStart;
        for (int left = missingBytes / sizeof(float); left > 0; left -= part.Length)
        {
            var now = part[..Math.Min(left + left % 2, part.Length)];
            source.Mix(now);
            fixed (float* data = now) SDL3.SDL_PutAudioStreamData(stream, (nint)data, now.Length * sizeof(float));
        }
    }
}
