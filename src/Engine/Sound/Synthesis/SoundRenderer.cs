using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>Renders sounds from recipes. The result depends only on the recipe, so that it can be cached.</summary>
static class SoundRenderer
{
    const int Rate = StereoBuffer.Rate;

    static readonly float highestPeak = Decibels.ToFactor(-3);

    /// <summary>Renders one take of an effect.</summary>
    public static RenderedSound Render(SoundCue cue, int take)
    {
        var chance = SeedFrom(cue.Name, take);
        using StereoBuffer whole = new(0), room = new(0, isMono: true);
        foreach (var part in cue.Parts)
        {
            foreach (var note in part.Takes[take % part.Takes.Length].Notes)
            {
                using var sound = VoiceSynth.Render(part.Voice, note.Pitch, note.Length * part.Step,
                    Decibels.ToFactor(part.Decibels + note.Decibels), ref chance);
                float start = part.Start + note.Start * part.Step, softer = 0;
                // Each echo changes sides.
                for (int repeat = 0; softer < SoundPart.FaintestEcho; repeat++, softer += part.EchoDecibels)
                {
                    Place(sound, (int)((start + repeat * part.EchoSteps * part.Step) * Rate), Decibels.ToFactor(-softer), part.Pan,
                        part.Room, repeat % 2 == 1, whole, room);
                    if (part.EchoDecibels <= 0) break;
                }
            }
        }
        if (room.Length > 0)
        {
            room.Grow(room.Length + Room.Tail);
            whole.Grow(room.Length);
            new Room().Add(room.Left, whole.Left, whole.Right);
        }
        short[] samples = new short[whole.Length * 2];
        whole.CopyTo(samples, FactorTo(cue.Loudness, Loudness.Loudest(whole), Math.Max(Peak(whole.Left), Peak(whole.Right))));
        return RenderedSound.Trim(samples);
    }

    public static RenderedSound Render(MusicPiece piece)
    {
        using var samples = new MemoryStream();
        int loop = Render(piece, samples).LoopFrames;
        return new(MemoryMarshal.Cast<byte, short>(samples.GetBuffer().AsSpan(0, (int)samples.Length)).ToArray(), loop);
    }

    /// <inheritdoc cref="PieceRenderer.Render"/>
    public static (int Frames, int LoopFrames) Render(MusicPiece piece, Stream to)
    {
        using var renderer = new PieceRenderer(piece);
        return renderer.Render(to);
    }

    public static void Place(
        StereoBuffer sound, int at, float gain, float pan, float roomShare, bool isSwapped, StereoBuffer whole, StereoBuffer room)
    {
        // Equal-power panning: the total power is the same wherever the sound is placed, and each side's factor is 1 in the middle.
        float angle = ((isSwapped ? -pan : pan) + 1) * MathF.PI / 4;
        float left = gain * MathF.Sqrt(2) * MathF.Cos(angle), right = gain * MathF.Sqrt(2) * MathF.Sin(angle);
        whole.Add(sound, at, left, right, isSwapped);
        if (roomShare > 0) room.Add(sound, at, left * roomShare, right * roomShare, isSwapped);
    }

    /// <summary>The gain that brings a sound to a loudness without making any peak too high.</summary>
    public static float FactorTo(float wanted, float loudness, float peak) =>
        loudness <= Loudness.Silence ? 1 : Math.Min(Decibels.ToFactor(wanted - loudness), highestPeak / peak);

    public static float Peak(ReadOnlySpan<float> channel)
    {
        float peak = 1e-9f;
        foreach (float value in channel) peak = Math.Max(peak, Math.Abs(value));
        return peak;
    }

    public static RandomStream SeedFrom(string name, int take)
    {
        uint seed = 2166136261;                 // FNV-1a
        foreach (char letter in name) seed = (seed ^ letter) * 16777619;
        return new((seed ^ (uint)take) * 16777619);
    }
}

/// <summary>A rendered sound: interleaved 16-bit samples.</summary>
/// <param name="Samples">All of them, or the first ones of a sound that is read from its file.</param>
/// <param name="LoopFrames">Where a piece loops, while the rest rings out; 0 for effects.</param>
sealed record RenderedSound(short[] Samples, int LoopFrames = 0, SoundInFile? File = null)
{
    /// <summary>How many frames the fade at the end of each sound takes.</summary>
    public const int FadingFrames = StereoBuffer.Rate / 100;

    public int Frames { get; private init; } = File?.Frames ?? Samples.Length / 2;

    /// <summary>Removes the silence at the end, and fades out what is left.</summary>
    public static RenderedSound Trim(short[] samples)
    {
        int end = FramesUntilSilence(samples);
        FadeOut(samples.AsSpan(0, end * 2)[(Math.Max(end - FadingFrames, 0) * 2)..]);
        return new(samples) { Frames = end };
    }

    public static int FramesUntilSilence(ReadOnlySpan<short> samples)
    {
        const int silent = 7;                   // −74 dBFS: inaudible in any room
        int end = samples.Length;
        while (end > 0 && Math.Abs((int)samples[end - 1]) < silent) end--;
        return (end + 1) / 2;
    }

    public static void FadeOut(Span<short> samples)
    {
        for (int i = 0; i < samples.Length; i++) samples[i] = (short)(samples[i] * (samples.Length - i) / samples.Length);
    }
}

/// <summary>The location of a sound's samples. The file stays open, so that the sound can play even after the file was deleted.</summary>
/// <param name="Start">The offset of the first sample, in bytes.</param>
sealed record SoundInFile(SafeFileHandle File, long Start, int Frames)
{
    public void Read(int frame, Span<short> to) => Read(File, Start + frame * 2L * sizeof(short), MemoryMarshal.AsBytes(to));

    /// <exception cref="EndOfStreamException">The file has become shorter.</exception>
    public static void Read(SafeFileHandle file, long at, Span<byte> to)
    {
        while (to.Length > 0)
        {
            int count = RandomAccess.Read(file, to, at);
            if (count == 0) throw new EndOfStreamException("It has become shorter.");
            at += count;
            to = to[count..];
        }
    }
}
