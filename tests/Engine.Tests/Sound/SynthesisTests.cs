namespace Engine.Tests.Sound;

public sealed class SynthesisTests : EngineTest
{
    const int Rate = StereoBuffer.Rate;

    /// <summary>The standard's reference: a full-scale 997 Hz tone on one channel measures −3.01 LUFS.</summary>
    [Theory]
    [InlineData(997, -3.01)]
    [InlineData(100, -4.87)]            // lows count less …
    [InlineData(4000, 0.28)]             // … and highs more
    public void Measured_loudness_matches_the_LUFS_reference_values(float frequency, float expected)
    {
        var sound = new StereoBuffer(Rate * 2);
        for (int i = 0; i < sound.Length; i++) sound.Left[i] = MathF.Sin((float)(2 * Math.PI * frequency * i / Rate));
        Assert.Equal(expected, Loudness.Loudest(sound), 0.05f);
        Assert.Equal(expected, Loudness.Whole(sound, sound.Length), 0.05f);
    }

    [Fact]
    public void Every_sound_effect_reaches_its_target_loudness_without_clipping()
    {
        var book = SoundFiles.OwnBook();
        Parallel.ForEach(book.Cues, cue =>
        {
            var sound = SoundRenderer.Render(cue, 0);
            var measured = new StereoBuffer(sound.Frames);
            for (int i = 0; i < sound.Frames; i++)
                (measured.Left[i], measured.Right[i]) = (sound.Samples[i * 2] / 32768f, sound.Samples[i * 2 + 1] / 32768f);
            float peak = Decibels.FromFactor(sound.Samples.Max(s => Math.Abs((int)s)) / 32768f), loudness = Loudness.Loudest(measured);
            Assert.True(peak <= -2.99f, $"{cue.Name} peaks at {peak}");
            Assert.True(Math.Abs(loudness - cue.Loudness) < 0.2f || loudness < cue.Loudness && peak > -3.1f,
                $"{cue.Name} has {loudness} LUFS and should have {cue.Loudness}");
        });
        Assert.Empty(Log);
    }

    [Theory]
    [InlineData("[{ 'env': [0.001, 0, 1, 0.01] }]", "A4", 440)]
    [InlineData("[{ 'wave': 'saw', 'env': [0.001, 0, 1, 0.01] }]", "A3", 220)]
    [InlineData("[{ 'ratio': 2, 'env': [0.001, 0, 1, 0.01] }]", "Bb3", 466.16)]
    [InlineData("[{ 'hz': 300, 'env': [0.001, 0, 1, 0.01] }]", "A4", 300)]
    [InlineData("[{ 'modes': [[1, 0, 5]], 'env': [0.001] }]", "C#5", 554.37)]
    [InlineData("[{ 'slide': [12, 0.05], 'env': [0.001, 0, 1, 0.01] }]", "A3", 220)]           // the slide is over in the second half
    public void Notes_sound_at_the_right_pitch(string voice, string note, double hertz)
    {
        var book = SoundFiles.Book($$"""
            { "voices": { "v": {{voice.Replace('\'', '"')}} },
              "groups": { "g": { "loudness": -20, "sounds": { "S": { "parts": [{ "voice": "v", "notes": "{{note}}", "step": 1 }] } } } } }
            """);
        Assert.Empty(book.Faults);
        var sound = SoundRenderer.Render(book.Find("S")!, 0);
        Assert.Equal(hertz, Hertz(sound, Rate / 2, Rate * 0.98), 3.0);
    }

    static double Hertz(RenderedSound sound, double from, double to)
    {
        int rises = 0;
        for (int i = (int)from; i < (int)to; i++) if (sound.Samples[i * 2] < 0 && sound.Samples[i * 2 + 2] >= 0) rises++;
        return rises * Rate / (to - from);
    }

    [Fact]
    public void A_piece_of_music_inherits_the_tracks_that_it_does_not_replace()
    {
        var effects = SoundFiles.OwnBook();
        var music = new MusicBook(RecipeNode.Parse(SoundFiles.Own("music.sounds.json")), effects);
        Assert.Empty(Log);
        Assert.Equal(5, music.Pieces.Count);
        Assert.Same(music.Find("Music_Home"), music.Find("Music_PF_Env_Steps"));
        Assert.Same(music.Find("Music_Story"), music.Find("Music_PF_Env_Bedroom"));
        var court = music.Find("Music_PF_Env_Court")!;
        Assert.Equal("Music_Court", court.Name);
        Assert.Contains(court.Tracks, t => t.Voice.Name == "strings");          // from the story's piece
        Assert.DoesNotContain(court.Tracks, t => t.Voice.Name == "piano");      // replaced here
    }

    [Fact]
    public void A_piece_of_music_follows_its_chords_and_lasts_exactly_its_beats()
    {
        var effects = SoundFiles.Book("""{ "voices": {}, "groups": {} }""");
        var music = new MusicBook(SoundFiles.Node("""
            { "voices": { "v": [{ "env": [0.001, 0, 1, 0.2] }] },
              "chords": { "F": "F A C", "C": "C E G" },
              "pieces": { "P": { "bpm": 60, "beats": 2, "form": "a b a", "chords": { "a": "F C", "b": "C" },
                "tracks": { "t": { "voice": "v", "step": 1, "room": 0, "from": "A3", "play": { "a": "2 r" } } } } } }
            """), effects);
        Assert.Empty(Log);
        var sound = SoundRenderer.Render(music.Find("P")!);
        Assert.Equal(6 * Rate, sound.LoopFrames);
        Assert.InRange(sound.Frames - sound.LoopFrames, 1, Rate / 2);           // the last note rings on
        // From A3 up, the second note of the F chord is C4, and so is the root of C; phrase b rests; the last bar is like the first.
        double[] expected = [261.63, 261.63, 0, 0, 261.63, 261.63];
        for (int beat = 0; beat < 6; beat++) Assert.Equal(expected[beat], Hertz(sound, (beat + 0.3) * Rate, (beat + 0.9) * Rate), 3.0);
    }

    [Theory]
    [InlineData("\"voice\": \"wod\"", "test.json(5): There is no voice wod. Did you mean wood?")]
    [InlineData("\"voice\": \"wood\", \"notes\": \"F4 H4\"", "test.json(5): \"H4\" isn't a note")]
    [InlineData("\"voice\": \"wood\", \"stepp\": 2", "test.json(5): There is no field stepp here. Did you mean step?")]
    [InlineData("\"voice\": \"wood\", \"step\": -1", "test.json(5): step must be between")]
    [InlineData("\"voice\": \"wood\", \"notes\": \"x:200\", \"step\": 9", "test.json(5): A sound can't last longer")]
    public void An_invalid_sound_is_reported_and_the_others_still_load(string part, string fault)
    {
        var book = SoundFiles.Book($$"""
            { "voices": { "wood": [{ "env": [0.001, 0.1] }] },
              "groups": { "g": { "loudness": -20, "sounds": {
                "Good": { "parts": [{ "voice": "wood" }] },
                "Bad": { "parts": [
            { {{part}} }] } } } } }
            """);
        Assert.NotNull(book.Find("Good"));
        Assert.Null(book.Find("Bad"));
        Assert.StartsWith(fault, Assert.Single(book.Faults).Message);
    }

    [Fact]
    public void A_sound_defined_twice_is_refused_with_its_line()
    {
        const string sound = "{ \"parts\": [{ \"voice\": \"wood\" }] }";
        var fault = Assert.Throws<ContentException>(() => SoundFiles.Node($"{{ \"Click\": {sound},\n\"Click\": {sound} }}"));
        Assert.StartsWith("test.json(2): Property with the name 'Click' already exists", fault.Message);
    }
}
