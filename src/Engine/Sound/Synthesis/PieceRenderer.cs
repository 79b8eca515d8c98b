using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Renders a piece of music in parts, with only one in memory at a time: all of them would take as much as the game.</summary>
sealed class PieceRenderer(MusicPiece piece) : IDisposable
{
    const int Rate = StereoBuffer.Rate;

    /// <summary>A multiple of the steps of <see cref="Loudness"/>.</summary>
    const int PartFrames = 20 * Rate;

    /// <summary>No last note rings out for longer.</summary>
    const int LongestTail = 10 * Rate;

    /// <summary>How many frames are written at a time. A part consists of whole steps.</summary>
    const int StepFrames = Rate / 4;

    readonly short[] step = new short[StepFrames * 2];
    readonly StereoBuffer whole = new(0), room = new(0, isMono: true);
    readonly Dictionary<(int, float), StereoBuffer> repeated = [];
    RandomStream playing, noise = SoundRenderer.SeedFrom(piece.Name, 1);
    int partStart;

    /// <summary>Writes the samples, then reads them again to set their level, which depends on the loudness of the whole piece.</summary>
    /// <returns>The number of frames, and the one at which the piece loops.</returns>
    public (int Frames, int LoopFrames) Render(Stream to)
    {
        long start = to.Position;
        float beats = piece.Form.Sum(phrase => phrase.Bars.Length * piece.BeatsInBar);
        int loop = (int)MathF.Round(beats * piece.BeatSeconds * Rate);
        var peaks = new List<float>();
        var (answer, loudness) = (new Room(), new Loudness(loop));
        for (int left = loop + LongestTail; left > 0; left -= PartFrames)
        {
            int frames = Math.Min(left, PartFrames);
            PlayPart();
            whole.Grow(frames);
            room.Grow(frames);
            answer.Add(room.Left[..frames], whole.Left, whole.Right);
            loudness.Add(whole.Left[..frames], whole.Right[..frames]);
            // Each part is stored as loud as possible until the level of the whole piece is known.
            float peak = Math.Max(SoundRenderer.Peak(whole.Left[..frames]), SoundRenderer.Peak(whole.Right[..frames]));
            for (int at = 0; at < frames; at += StepFrames)
            {
                var now = Step(frames - at);
                whole.CopyTo(now, 1 / peak, at);
                to.Write(MemoryMarshal.AsBytes(now));
            }
            peaks.Add(peak);
            whole.Drop(frames);
            room.Drop(frames);
            partStart += frames;
        }
        float factor = SoundRenderer.FactorTo(piece.Loudness, loudness.Whole(), peaks.Max());
        int end = loop;
        for (int at = 0; at < partStart; at += StepFrames)
        {
            Change(to, start, at, Step(partStart - at), now =>
            {
                foreach (ref short sample in now) sample = (short)MathF.Round(sample * peaks[at / PartFrames] * factor);
                if (RenderedSound.FramesUntilSilence(now) is > 0 and var heard) end = Math.Max(end, at + heard);
            });
        }
        int fading = Math.Min(RenderedSound.FadingFrames, end);
        Change(to, start, end - fading, Step(fading), RenderedSound.FadeOut);
        to.SetLength(to.Position);
        return (end, loop);
    }

    Span<short> Step(int most) => step.AsSpan(0, Math.Min(most, StepFrames) * 2);

    static void Change(Stream samples, long start, int frame, Span<short> now, Action<Span<short>> change)
    {
        samples.Position = start + frame * 2L * sizeof(short);
        samples.ReadExactly(MemoryMarshal.AsBytes(now));
        change(now);
        samples.Position -= now.Length * sizeof(short);
        samples.Write(MemoryMarshal.AsBytes(now));
    }

    public void Dispose()
    {
        whole.Dispose();
        room.Dispose();
        Forget();
    }

    void Forget()
    {
        foreach (var note in repeated.Values) note.Dispose();
        repeated.Clear();
    }

    /// <summary>Plays the notes that begin in this part. They may end in a later one.</summary>
    void PlayPart()
    {
        playing = SoundRenderer.SeedFrom(piece.Name, 0);            // the same performance in each part
        foreach (var track in piece.Tracks)
        {
            float start = 0;
            foreach (var phrase in piece.Form)
            {
                float length = phrase.Bars.Length * piece.BeatsInBar;
                if (track.PhraseOf(phrase.Name) is { } line) PlayPhrase(track, phrase, line, start, length);
                start += length;
            }
            Forget();
        }
    }

    void PlayPhrase(MusicTrack track, MusicPhrase phrase, NoteLine line, float start, float length)
    {
        for (float from = 0; from < length - 1e-3f; from += line.Length * track.Step)       // a line shorter than the phrase repeats
            foreach (var note in line.Notes)
            {
                float beat = from + note.Start * track.Step;
                if (beat >= length - 1e-3f) break;
                // As people play: a little late, never the same twice, and with the stress on the beat.
                float late = playing.Index(1000) / 1000f * 0.006f;
                float decibels = track.Decibels + note.Decibels + playing.Index(1001) / 500f - 1;
                if (Math.Abs(beat - MathF.Round(beat)) > 0.01f) decibels -= 2;
                if (Math.Abs(beat * 2 % 2 - 1) < 0.01f) late += piece.Swing * piece.BeatSeconds / 2;
                int at = (int)(((start + beat) * piece.BeatSeconds + late) * Rate) - partStart;
                if (at is < 0 or >= PartFrames) continue;
                int pitch = PitchOf(note, track, phrase.ChordAt(beat, piece.BeatsInBar));
                float held = Math.Min(note.Length * track.Step, length - beat) * piece.BeatSeconds;
                if (!repeated.TryGetValue((pitch, held), out var sound))
                {
                    sound = VoiceSynth.Render(track.Voice, pitch, held, 1, ref noise);
                    if (!track.Voice.HasNoise) repeated.Add((pitch, held), sound);
                }
                SoundRenderer.Place(sound, at, Decibels.ToFactor(decibels), track.Pan, track.Room, false, whole, room);
                if (track.Voice.HasNoise) sound.Dispose();
            }
    }

    /// <summary>Chord tones are counted upwards from the track's lowest pitch.</summary>
    static int PitchOf(Note note, MusicTrack track, int[] chord)
    {
        if (note.Tone == '\0') return note.Pitch;
        if (note.Tone is 'r' or 'f') return NextAbove(track.From, chord[note.Tone == 'r' ? 0 : 2]);
        int pitch = track.From;
        for (int left = note.Tone - '0'; ; pitch++)
            if (chord.Contains(pitch % 12) && --left == 0) return pitch;
    }

    static int NextAbove(int lowest, int inOctave) => lowest + (inOctave - lowest % 12 + 12) % 12;
}
