using Engine;
using Larkspur.Environment;

namespace Larkspur.Tests;

public sealed class EnvironmentSettingsTests : LarkspurTest
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    void Open(string? json)
    {
        Directory.CreateDirectory(Path.Combine(folder, "resources", "Larkspur"));
        if (json != null) File.WriteAllText(Path.Combine(folder, "resources", "Larkspur", "EnvironmentSettings.bytes"), json);
        ContentCatalogue.Open(folder);
    }

    [Fact]
    public void Environment_settings_provide_variables_and_decide_which_objects_are_destroyed()
    {
        Open("""{"name":"Test","variables":[{"key":"n","value":"1.5"},{"key":"n","value":"2.5"},{"key":"t","value":"x"}]}""");
        Assert.Equal(2.5f, EnvironmentSettings.GetVariable<float>("n"));
        Assert.False(EnvironmentSettings.TryGetVariable("t", out int number, 7));
        Assert.Equal(7, number);
        Assert.Contains(Log, line => line.Message.Contains("The previous value of '1.5' will be replaced with '2.5'"));

        SceneObject thing = new("thing"), other = new("other");
        thing.SetActive(false);
        thing.AddComponent<DestroyForEnvironment>().DestroyForEnvironments = ["Test"];
        thing.SetActive(true);
        other.AddComponent<DestroyForEnvironment>();
        Assert.True(thing == null);
        Assert.True(other != null);
    }

    [Theory]
    [InlineData(null, "[EnvironmentSettings] Failed to find the build resource file")]
    [InlineData("{", "[EnvironmentSettings] Failed to parse the build resource file. ERROR: ")]
    public void A_missing_or_invalid_environment_settings_file_is_reported(string? json, string error)
    {
        Open(json);
        Assert.False(EnvironmentSettings.HasVariable("n"));
        Assert.StartsWith(error, Log[^1].Message);
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
