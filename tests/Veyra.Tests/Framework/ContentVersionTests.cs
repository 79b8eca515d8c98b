using Larkspur.Versioning;
using Veyra.Utilities;

namespace Veyra.Tests.Framework;

public sealed class ContentVersionTests : GameTest
{
    readonly string folder = Directory.CreateTempSubdirectory("versions-").FullName;

    public override void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Theory]
    [InlineData(null, 0, 179)]                  // nothing to read: the program's own build
    [InlineData(null, 185, 185)]                // … or a later one that this device has used
    [InlineData("200", 185, 200)]
    [InlineData(" 181\n", 0, 181)]
    [InlineData("170", 185, 179)]               // an older one replaces the remembered build, but not the program's own
    [InlineData("0", 185, 185)]
    [InlineData("a hundred", 185, 185)]
    public void The_content_build_comes_from_the_version_file_or_the_last_build_used(string? file, int last, int expected)
    {
        ContentCatalogue.Open(folder);
        if (file != null) File.WriteAllText($"{folder}/latest.txt", file);
        Preferences.SetInt("_lastAssetsVersion", last);
        RuntimeAddressableVariables.InitRuntimeVariables().Forget();
        Assert.Equal((expected, expected), (RuntimeAddressableVariables.BuildVersion, Preferences.GetInt("_lastAssetsVersion")));
        string triedLast = CurrentBundleVersion.IsDebugBuild ? "latest.txt" : "latest-dev.txt";
        if (file is null)
            Assert.Equal($"The content version could not be read from {folder}/{triedLast}: There is no such file",
                Assert.Single(Log).Message);
        else if (file == "a hundred")
            Assert.Equal($"The content version could not be read from {folder}/latest.txt: \"a hundred\" is no build number",
                Assert.Single(Log).Message);
        else Assert.Empty(Log);
    }

    [Fact]
    public void Each_program_version_downloads_content_from_its_own_web_folder()
    {
        Directory.CreateDirectory($"{folder}/content/2.6.1");
        File.WriteAllText($"{folder}/content/2.6.1/latest.txt", "190");
        using var web = new WebFolder(folder);
        ContentCatalogue.Open(RuntimeAddressableVariables.ContentAddress($"{web.Address}/content/"), folder);
        var settled = RuntimeAddressableVariables.InitRuntimeVariables();
        StepUntilReal(() => settled.IsCompleted);
        Assert.Equal(190, RuntimeAddressableVariables.BuildVersion);
        // Debug builds ask for the developers' file first.
        Assert.Equal("/content/2.6.1/latest.txt", web.Asked[^1]);
        Assert.All(web.Asked.SkipLast(1), path => Assert.Equal("/content/2.6.1/latest-dev.txt", path));
    }
}
