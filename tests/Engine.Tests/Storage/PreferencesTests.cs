namespace Engine.Tests.Storage;

public sealed class PreferencesTests : EngineTest
{
    readonly string folder = Directory.CreateTempSubdirectory("preferences-").FullName;
    string FilePath => Path.Combine(folder, "preferences.json");

    public PreferencesTests() => AppFolders.Use(folder, folder);

    public override void Dispose()
    {
        base.Dispose();
        AppFolders.Use(null, null);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Preferences_of_every_type_survive_a_restart()
    {
        Preferences.SetInt("MiniFTUE_Shown_a/b c", 3);
        Preferences.SetFloat("volume", 1);              // an integer must come back as a float
        Preferences.SetText("date", "2026-03-01T00:00:00Z");
        Preferences.SetText("gone", "x");
        Preferences.Delete("gone");
        GameLoop.Close();
        GameLoop.Restart();

        Assert.Equal(3, Preferences.GetInt("MiniFTUE_Shown_a/b c"));
        Assert.Equal(1f, Preferences.GetFloat("volume", 0.5f));
        Assert.Equal("2026-03-01T00:00:00Z", Preferences.GetText("date"));
        Assert.False(Preferences.Has("gone"));
        Assert.Equal(7, Preferences.GetInt("date", 7));
    }

    [Theory]
    [InlineData("{ \"lives\": 3, \"na")]
    [InlineData("{ \"lives\": [3] }")]
    [InlineData("")]
    public void A_damaged_preferences_file_is_set_aside_and_reported(string content)
    {
        File.WriteAllText(FilePath, content);
        Preferences.Forget();

        Assert.Equal(5, Preferences.GetInt("lives", 5));
        Preferences.SetInt("lives", 4);
        Preferences.Save();

        string kept = Assert.Single(Directory.GetFiles(folder, "*.damaged-*"));
        Assert.Equal(content, File.ReadAllText(kept));
        Assert.Contains(Log, line => line.Kind == LogKind.Error && line.Message.Contains(kept));
        Assert.Contains("\"lives\": 4", File.ReadAllText(FilePath));
    }

    [Fact]
    public void A_failed_save_of_preferences_is_reported_and_the_next_one_catches_up()
    {
        Directory.CreateDirectory(FilePath);            // a folder is in the file's place
        File.WriteAllText(Path.Combine(FilePath, "x"), "");
        Preferences.SetInt("stars", 2);
        Preferences.Save();
        Assert.Contains(Log, line => line.Kind == LogKind.Error);

        Directory.Delete(FilePath, recursive: true);
        Preferences.Save();
        Assert.Contains("\"stars\": 2", File.ReadAllText(FilePath));
        Assert.Single(Directory.GetFiles(folder));      // no half-written file remains
    }

    [Fact]
    public void A_data_folder_that_cannot_be_created_is_reported_without_a_crash()
    {
        File.WriteAllText(FilePath, "");
        AppFolders.Use(Path.Combine(FilePath, "data"), folder);
        Preferences.SetInt("stars", 2);
        Preferences.Save();
        Assert.Equal(2, Preferences.GetInt("stars"));
        Assert.Contains(Log, line => line.Kind == LogKind.Error && line.Message.Contains(AppFolders.Data));
    }
}
