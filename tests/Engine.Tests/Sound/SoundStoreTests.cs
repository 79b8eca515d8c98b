using SDL;

namespace Engine.Tests.Sound;

public sealed class SoundStoreTests : EngineTest
{
    const string Recipes = """
        { "voices": { "v": [{ "env": [0.001, 0.6] }] },
          "groups": { "g": { "loudness": -20, "sounds": { "S": { "parts": [{ "voice": "v", "notes": "F4 / A4" }] } } } } }
        """;

    static MusicBook NoMusic(SoundBook effects) => new(SoundFiles.Node("""{ "voices": {}, "chords": {}, "pieces": {} }"""), effects);

    static RenderedSound MakeSound()
    {
        var book = SoundFiles.Book(Recipes);
        var store = new SoundStore(book, NoMusic(book), default);
        Assert.Null(store.Get(book.Find("S")!, 1));
        store.MakeAll();
        return store.Get(book.Find("S")!, 1)!;
    }

    /// <summary>What plays of a sound that has only its beginning in memory.</summary>
    static short[] Played(RenderedSound sound)
    {
        Assert.InRange(sound.Samples.Length / 2, 1, sound.Frames / 2);
        using var stream = new SoundStream(sound);
        var heard = new List<short>();
        for (long frame = 0; frame < stream.End; stream.GiveBack(++frame))
        {
            if (frame == stream.Written) stream.Fill();
            heard.AddRange((short)stream[frame][0], (short)stream[frame][1]);
        }
        return [.. heard];
    }

    [Fact]
    public void Rendered_sounds_are_reused_from_the_cache_and_damaged_ones_rendered_again()
    {
        short[] Make() => Played(MakeSound());
        string folder = Path.Combine(AppFolders.Cache, "sounds");
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, "left-over"), "");

        short[] first = Make();
        string kept = Assert.Single(Directory.GetFiles(folder));
        var written = File.GetLastWriteTimeUtc(kept);
        Assert.Equal(first, Make());
        Assert.Equal(written, File.GetLastWriteTimeUtc(kept));

        byte[] bytes = File.ReadAllBytes(kept);
        File.WriteAllBytes(kept, bytes[..^100]);
        Assert.Equal(first, Make());
        Assert.Equal(bytes, File.ReadAllBytes(kept));
    }

    [Fact]
    public void Sounds_play_even_when_they_cannot_be_cached()
    {
        string file = Path.Combine(AppFolders.Data, "file");
        File.WriteAllText(file, "");
        AppFolders.Use(null, Path.Combine(file, "cache"));
        try
        {
            var book = SoundFiles.Book(Recipes);
            var store = new SoundStore(book, NoMusic(book), default);
            store.MakeAll();
            Assert.NotNull(store.Get(book.Find("S")!, 1));
        }
        finally { AppFolders.Use(null, null); }
    }

    [Fact]
    public void Sounds_play_to_the_end_even_if_the_cache_is_deleted_meanwhile()
    {
        var sound = MakeSound();
        short[] before = Played(sound);
        Directory.Delete(Path.Combine(AppFolders.Cache, "sounds"), recursive: true);
        Assert.Equal(before, Played(sound));
    }

    [Fact]
    public void An_audio_device_that_appears_late_can_open_play_and_close()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "none yet");
        Background.RunsInline = true;
        try
        {
            Audio.Load([new(new("s", "s.json", "", () => System.Text.Encoding.UTF8.GetBytes(Recipes)))],
                new(new("m", "m.json", "", () => """{ "voices": {}, "chords": {}, "pieces": {} }"""u8.ToArray())));
            Assert.False(Audio.OpenDevice());
            SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "dummy");
            StepUntilReal(() =>
            {
                Audio.LookForDevice();
                return Audio.OpenDevice();
            });
            Assert.True(Audio.Play("S"));
            Assert.NotEmpty(Directory.GetFiles(Path.Combine(AppFolders.Cache, "sounds")));      // made, and so heard
            Audio.CloseDevice();
        }
        finally { Background.RunsInline = false; }
        Assert.StartsWith("There is no sound", Assert.Single(Log).Message);
    }
}
