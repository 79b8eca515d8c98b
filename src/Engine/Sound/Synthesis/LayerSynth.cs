namespace Engine;

/// <summary>Renders one layer of a voice for one note.</summary>
static class LayerSynth
{
    const int Rate = StereoBuffer.Rate, ControlFrames = 16;

    /// <summary>Sounds are rendered down to −80 dB, which takes this much longer than the decay to −60 dB.</summary>
    const float UntilSilent = 80f / 60;

    const int StringPartials = 24;

    /// <param name="length">How long the note is held, in seconds.</param>
    /// <param name="chance">The random source for noise.</param>
    public static void Add(SoundLayer layer, float notePitch, float length, float gain, ref RandomStream chance, StereoBuffer to)
    {
        float frequency = layer.FrequencyOf(Pitch.Frequency(notePitch));
        int frames = (int)(SecondsOf(layer, frequency, length) * Rate);
        if (frames <= 0) return;
        to.Grow(frames);
        gain *= layer.Gain;
        using var copy = new StereoBuffer(frames, isMono: true);
        var sound = copy.Left;
        if (layer.DetuneCents == 0)
        {
            Render(layer, frequency, length, ref chance, sound);
            Mix(sound, to.Left, gain);
            Mix(sound, to.Right, gain);
        }
        else
        {
            // Two copies, each 6 dB louder on its own side; together as loud as one in the middle.
            float near = gain * MathF.Sqrt(0.8f), far = near / 2;
            for (int side = 0; side < 2; side++)
            {
                float cents = layer.DetuneCents * (side - 0.5f);
                Render(layer, frequency * MathF.Pow(2, cents / 1200), length, ref chance, sound);
                Mix(sound, to.Left, side == 0 ? near : far);
                Mix(sound, to.Right, side == 0 ? far : near);
            }
        }
    }

    static void Mix(ReadOnlySpan<float> from, Span<float> to, float gain)
    {
        to = to[..from.Length];
        for (int i = 0; i < from.Length; i++) to[i] += from[i] * gain;
    }

    static float SecondsOf(SoundLayer layer, float frequency, float length)
    {
        float ringing = layer.Wave switch
        {
            SoundWave.Modes => layer.Modes.Where(m => m.Ratio * frequency < Rate / 2).Select(m => m.Decay).DefaultIfEmpty(0).Max(),
            _ when layer.Decay > 0 && (layer.Sustain == 0 || layer.Wave == SoundWave.String) => layer.Decay,
            _ => float.PositiveInfinity,
        };
        float untilSilent = layer.Attack + ringing * UntilSilent;
        // A layer without decay or release ends with its note.
        float unreleased = float.IsInfinity(ringing) ? length + 0.005f : float.PositiveInfinity;
        float held = layer.Release >= 0 ? length + layer.Release * UntilSilent + 0.002f : unreleased;
        return Math.Min(untilSilent, held);
    }

    static void Render(SoundLayer layer, float frequency, float length, ref RandomStream chance, Span<float> to)
    {
        switch (layer.Wave)
        {
            case SoundWave.Noise:
                for (int i = 0; i < to.Length; i++) to[i] = Signed(ref chance);
                break;
            case SoundWave.Crackle:
                to.Clear();
                uint share = (uint)(Math.Clamp(frequency / Rate, 0, 1) * uint.MaxValue);
                for (int i = 0; i < to.Length; i++) if (chance.Next() < share) to[i] = 8 * Signed(ref chance);
                break;
            case SoundWave.Modes:
                to.Clear();
                foreach (var mode in layer.Modes) AddPartial(layer, frequency, mode.Ratio, mode.Gain, mode.Decay, to);
                break;
            case SoundWave.String:
                to.Clear();
                for (int n = 1; n <= StringPartials; n++)
                    AddPartial(layer, frequency, n, MathF.Sin(MathF.PI * n / 5) / n, layer.Decay / n, to);
                break;
            default:
                RenderWave(layer, frequency, to);
                break;
        }
        foreach (var filter in layer.Filters) Apply(filter, frequency, to);
        Shape(layer, length, to);
    }

    static float Signed(ref RandomStream chance) => (int)chance.Next() * (1f / int.MaxValue);

    static void RenderWave(SoundLayer layer, float frequency, Span<float> to)
    {
        float highest = frequency * MathF.Pow(2, Math.Max(layer.Slide, 0) / 12 + layer.VibratoCents / 1200);
        var table = Waveforms.For(layer.Wave, highest);
        var pitch = new PitchMotion(layer, frequency);
        double phase = 0;
        float depth = layer.FmDepth, dying = layer.FmTime > 0 ? Dying(layer.FmTime) : 1;
        for (int i = 0; i < to.Length; i++)
        {
            double at = phase;
            if (depth != 0)
            {
                at += depth / (2 * Math.PI) * Waveforms.Read(Waveforms.Sine, phase * layer.FmRatio) + 4;     // + 4: never below 0
                depth *= dying;
            }
            to[i] = Waveforms.Read(table, at);
            phase += pitch.Next();
        }
    }

    /// <summary>Adds a decaying sine.</summary>
    static void AddPartial(SoundLayer layer, float frequency, float ratio, float gain, float decay, Span<float> to)
    {
        if (frequency * ratio >= Rate * 0.45f || decay <= 0) return;
        to = to[..Math.Min(to.Length, (int)((layer.Attack + decay * UntilSilent) * Rate))];
        double dying = Dying(decay);
        if (layer.Slide == 0 && layer.VibratoCents == 0)
        {
            // Each value of a decaying sine follows from the previous two.
            double turn = 2 * Math.PI * frequency * ratio / Rate, previous = 0, value = gain * dying * Math.Sin(turn);
            double next = 2 * dying * Math.Cos(turn), square = dying * dying;
            for (int i = 1; i < to.Length; i++)
            {
                to[i] += (float)value;
                (previous, value) = (value, next * value - square * previous);
            }
            return;
        }
        var pitch = new PitchMotion(layer, frequency);
        double phase = 0, level = gain;
        for (int i = 0; i < to.Length; i++)
        {
            to[i] += (float)level * Waveforms.Read(Waveforms.Sine, phase);
            phase += pitch.Next() * ratio;
            level *= dying;
        }
    }

    static void Apply(FilterRecipe recipe, float frequency, Span<float> to)
    {
        var filter = new TwoPoleFilter(recipe.Kind, recipe.Resonance);
        float cutoff = recipe.Cutoff < 50 ? recipe.Cutoff * frequency : recipe.Cutoff;
        filter.Tune(cutoff);
        float octaves = recipe.Octaves, dying = recipe.Time > 0 ? MathF.Pow(10, -3f * ControlFrames / (recipe.Time * Rate)) : 0;
        for (int from = 0; from < to.Length; from += ControlFrames)
        {
            if (octaves != 0)
            {
                filter.Tune(cutoff * MathF.Pow(2, octaves));
                octaves = Math.Abs(octaves) > 1e-3f ? octaves * dying : 0;
            }
            int end = Math.Min(from + ControlFrames, to.Length);
            for (int i = from; i < end; i++) to[i] = filter.Next(to[i]);
        }
    }

    /// <summary>Applies the envelope: attack, decay to the sustain level, and release after the note's end.</summary>
    static void Shape(SoundLayer layer, float length, Span<float> to)
    {
        int attack = (int)(layer.Attack * Rate), end = (int)(length * Rate);
        bool diesByItself = layer.Wave is SoundWave.Modes or SoundWave.String;
        double decaying = 1, dying = layer.Decay > 0 && !diesByItself ? Dying(layer.Decay) : 1;
        bool holds = diesByItself || layer.Decay <= 0;
        bool endsWithNote = layer.Release < 0 && !diesByItself && (holds || layer.Sustain > 0);
        float release = layer.Release >= 0 ? Math.Max(layer.Release, 0.002f) : endsWithNote ? 0.005f : 0;
        double released = 1, releasing = release > 0 ? Dying(release) : 1;
        for (int i = 0; i < to.Length; i++)
        {
            double level;
            if (i < attack) level = (double)i / attack;
            else
            {
                level = holds ? 1 : layer.Sustain + (1 - layer.Sustain) * decaying;
                decaying *= dying;
            }
            if (i >= end && release > 0)
            {
                level *= released;
                released *= releasing;
            }
            to[i] *= (float)level;
        }
    }

    /// <summary>The factor per frame with which something falls to a thousandth in this time.</summary>
    static float Dying(float seconds) => (float)Math.Pow(10, -3 / ((double)seconds * Rate));
}
