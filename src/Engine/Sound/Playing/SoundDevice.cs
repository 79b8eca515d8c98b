using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>Hands the mixer's sum to the player's loudspeakers.</summary>
sealed unsafe class SoundDevice : IDisposable
{
    readonly SDL_AudioStream* stream;
    readonly GCHandle mixer;

    SoundDevice(SDL_AudioStream* stream, GCHandle mixer)
    {
        this.stream = stream;
        this.mixer = mixer;
    }

    /// <returns>Null without a device; the reason stands in the log.</returns>
    public static SoundDevice? Open(Mixer mixer)
    {
        if (!SDL3.SDL_Init(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            EngineLog.Info($"There is no sound: {SDL3.SDL_GetError()}");
            return null;
        }
        var format = new SDL_AudioSpec { format = SDL3.SDL_AUDIO_F32, channels = 2, freq = StereoBuffer.Rate };
        var handle = GCHandle.Alloc(mixer);
        var stream = SDL3.SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(handle));
        if (stream == null)
        {
            EngineLog.Info($"There is no sound: {SDL3.SDL_GetError()}");
            handle.Free();
            SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            return null;
        }
        SDL3.SDL_ResumeAudioStreamDevice(stream);
        return new(stream, handle);
    }

    public void Dispose()
    {
        SDL3.SDL_DestroyAudioStream(stream);        // returns once the device's thread is done with it
        mixer.Free();
        SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>Called by the device's thread whenever it runs low.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint mixer, SDL_AudioStream* stream, int missingBytes, int totalBytes)
    {
        Span<float> part = stackalloc float[1024];
        var source = (Mixer)GCHandle.FromIntPtr(mixer).Target!;
        for (int left = missingBytes / sizeof(float); left > 0; left -= part.Length)
        {
            var now = part[..Math.Min(left + left % 2, part.Length)];
            source.Mix(now);
            fixed (float* data = now) SDL3.SDL_PutAudioStreamData(stream, (nint)data, now.Length * sizeof(float));
        }
    }
}
