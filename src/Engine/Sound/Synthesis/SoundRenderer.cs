namespace Engine;

/// <summary>Makes sound from recipes. Its answers depend on the recipe alone, so that they can be kept.</summary>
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
                // Each repeat changes sides.
                for (int repeat = 0; softer < SoundPart.FaintestEcho; repeat++, softer += part.EchoDecibels)
                {
                    Place(sound, (int)((start + repeat * part.EchoSteps * part.Step) * Rate), Decibels.ToFactor(-softer), part.Pan,
                        part.Room, repeat % 2 == 1, whole, room);
                    if (part.EchoDecibels <= 0) break;
                }
            }
        }
        Room.Add(room, whole);
        Bring(whole, Loudness.Loudest(whole), cue.Loudness);
        return RenderedSound.From(whole);
    }

    public static RenderedSound Render(MusicPiece piece)
    {
        var chance = SeedFrom(piece.Name, 0);
        using StereoBuffer whole = new(0), room = new(0, isMono: true);
        var repeated = new Dictionary<(int, float), StereoBuffer>();
        float beats = piece.Form.Sum(phrase => phrase.Bars.Length * piece.BeatsInBar);
        int loop = (int)MathF.Round(beats * piece.BeatSeconds * Rate);
        foreach (var track in piece.Tracks)
        {
            float start = 0;
            foreach (var phrase in piece.Form)
            {
                float length = phrase.Bars.Length * piece.BeatsInBar;
                if (track.PhraseOf(phrase.Name) is { } line)
                    PlayPhrase(piece, track, phrase, line, start, length, repeated, ref chance, whole, room);
                start += length;
            }
            foreach (var note in repeated.Values) note.Dispose();
            repeated.Clear();
        }
        Room.Add(room, whole);
        whole.Grow(loop);
        Bring(whole, Loudness.Whole(whole, loop), piece.Loudness);
        return RenderedSound.From(whole, loop);
    }

    static void PlayPhrase(MusicPiece piece, MusicTrack track, MusicPhrase phrase, NoteLine line, float start, float length,
        Dictionary<(int, float), StereoBuffer> repeated, ref RandomStream chance, StereoBuffer whole, StereoBuffer room)
    {
        for (float from = 0; from < length - 1e-3f; from += line.Length * track.Step)       // notes that end early start again
            foreach (var note in line.Notes)
            {
                float beat = from + note.Start * track.Step;
                if (beat >= length - 1e-3f) break;
                int pitch = PitchOf(note, track, phrase.ChordAt(beat, piece.BeatsInBar));
                float held = Math.Min(note.Length * track.Step, length - beat) * piece.BeatSeconds;
                // People play a little late and never twice the same, and lean on the beat.
                float late = chance.Index(1000) / 1000f * 0.006f, decibels = track.Decibels + note.Decibels + chance.Index(1001) / 500f - 1;
                if (Math.Abs(beat - MathF.Round(beat)) > 0.01f) decibels -= 2;
                if (Math.Abs(beat * 2 % 2 - 1) < 0.01f) late += piece.Swing * piece.BeatSeconds / 2;
                if (!repeated.TryGetValue((pitch, held), out var sound))
                {
                    sound = VoiceSynth.Render(track.Voice, pitch, held, 1, ref chance);
                    if (!track.Voice.HasNoise) repeated.Add((pitch, held), sound);
                }
                Place(sound, (int)(((start + beat) * piece.BeatSeconds + late) * Rate), Decibels.ToFactor(decibels), track.Pan, track.Room,
                    false, whole, room);
                if (track.Voice.HasNoise) sound.Dispose();
            }
    }

    /// <summary>Tones of the chord are counted upwards from the track's lowest pitch.</summary>
    static int PitchOf(Note note, MusicTrack track, int[] chord)
    {
        if (note.Tone == '\0') return note.Pitch;
        if (note.Tone is 'r' or 'f') return NextAbove(track.From, chord[note.Tone == 'r' ? 0 : 2]);
        int pitch = track.From;
        for (int left = note.Tone - '0'; ; pitch++)
            if (chord.Contains(pitch % 12) && --left == 0) return pitch;
    }

    static int NextAbove(int lowest, int inOctave) => lowest + (inOctave - lowest % 12 + 12) % 12;

    static void Place(
        StereoBuffer sound, int at, float gain, float pan, float roomShare, bool isSwapped, StereoBuffer whole, StereoBuffer room)
    {
        // Equal power: both sides together are as strong wherever the sound stands, and 1 in the middle.
        float angle = ((isSwapped ? -pan : pan) + 1) * MathF.PI / 4;
        float left = gain * MathF.Sqrt(2) * MathF.Cos(angle), right = gain * MathF.Sqrt(2) * MathF.Sin(angle);
        whole.Add(sound, at, left, right, isSwapped);
        if (roomShare > 0) room.Add(sound, at, left * roomShare, right * roomShare, isSwapped);
    }

    static void Bring(StereoBuffer sound, float from, float to)
    {
        if (from <= Loudness.Silence) return;
        float peak = Math.Max(Peak(sound.Left), Peak(sound.Right));
        sound.Scale(Math.Min(Decibels.ToFactor(to - from), highestPeak / peak));
    }

    static float Peak(ReadOnlySpan<float> channel)
    {
        float peak = 1e-9f;
        foreach (float value in channel) peak = Math.Max(peak, Math.Abs(value));
        return peak;
    }

    static RandomStream SeedFrom(string name, int take)
    {
        uint seed = 2166136261;                 // FNV-1a
        foreach (char letter in name) seed = (seed ^ letter) * 16777619;
        return new((seed ^ (uint)take) * 16777619);
    }
}

/// <summary>Finished sound: both channels in turn, as 16-bit numbers.</summary>
/// <param name="Samples">All of them, or the first ones of a sound that is read from its file.</param>
/// <param name="LoopFrames">Where a piece starts again, while what follows rings out; 0 for effects.</param>
sealed record RenderedSound(short[] Samples, int LoopFrames = 0, SoundInFile? File = null)
{
    public int Frames => File?.Frames ?? Samples.Length / 2;

    /// <summary>Takes over a levelled buffer and leaves out the silence at its end.</summary>
    public static RenderedSound From(StereoBuffer buffer, int loopFrames = 0)
    {
        const float silent = 2e-4f;             // −74 dBFS: drowned by any room
        int end = buffer.Length;
        Span<float> left = buffer.Left, right = buffer.Right;
        while (end > loopFrames && Math.Abs(left[end - 1]) < silent && Math.Abs(right[end - 1]) < silent) end--;
        var samples = new short[end * 2];
        int fade = Math.Min(StereoBuffer.Rate / 100, end);
        for (int i = 0; i < end; i++)
        {
            float level = short.MaxValue * Math.Min(1, (float)(end - i) / fade);
            samples[i * 2] = (short)MathF.Round(Math.Clamp(left[i], -1, 1) * level);
            samples[i * 2 + 1] = (short)MathF.Round(Math.Clamp(right[i], -1, 1) * level);
        }
        return new(samples, loopFrames);
    }
}

/// <summary>Where all samples of a sound lie.</summary>
/// <param name="Start">The byte with which they begin.</param>
sealed record SoundInFile(string Path, long Start, int Frames);
