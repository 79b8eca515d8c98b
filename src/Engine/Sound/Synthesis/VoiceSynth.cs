namespace Engine;

/// <summary>Renders notes of a voice, each voice equally loud.</summary>
static class VoiceSynth
{
    /// <summary>Where every voice's C5 of 0.3 s is brought to, in LUFS. Any value serves, as effects and pieces are levelled again.</summary>
    const float CommonLoudness = -20;

    public static StereoBuffer Render(SoundVoice voice, float pitch, float length, float gain, ref RandomStream chance)
    {
        if (voice.Level == 0) voice.Level = MeasureLevel(voice);
        return Render(voice, pitch, length, ref chance, gain * voice.Level);
    }

    static StereoBuffer Render(SoundVoice voice, float pitch, float length, ref RandomStream chance, float gain)
    {
        var note = new StereoBuffer(0);
        foreach (var layer in voice.Layers) LayerSynth.Add(layer, pitch, length, gain, ref chance, note);
        return note;
    }

    static float MeasureLevel(SoundVoice voice)
    {
        var chance = new RandomStream(0x2545F491);
        float loudness = Loudness.Loudest(Render(voice, Pitch.C5, 0.3f, ref chance, 1));
        return Decibels.ToFactor(CommonLoudness - loudness);
    }
}
