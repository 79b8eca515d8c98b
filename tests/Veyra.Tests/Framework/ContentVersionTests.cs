using System.Net;
using System.Text;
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
    [InlineData("170", 185, 179)]               // an older one replaces the memory, but not the program's own
    [InlineData("0", 185, 185)]
    [InlineData("a hundred", 185, 185)]
    public void The_content_build_is_settled_from_the_version_file_and_memory(string? file, int last, int expected)
    {
        ContentCatalogue.Open(folder);
        if (file != null) File.WriteAllText($"{folder}/latest.txt", file);
        Preferences.SetInt("_lastAssetsVersion", last);
        RuntimeAddressableVariables.InitRuntimeVariables().Forget();
        Assert.Equal((expected, expected), (RuntimeAddressableVariables.BuildVersion, Preferences.GetInt("_lastAssetsVersion")));
        if (file is null) Assert.Equal($"The content version could not be read from {folder}/latest.txt: There is no such file", Assert.Single(Log).Message);
        else if (file == "a hundred") Assert.Equal($"The content version could not be read from {folder}/latest.txt: \"a hundred\" is no build number", Assert.Single(Log).Message);
        else Assert.Empty(Log);
    }

    [Fact]
    public void On_the_web_each_version_of_the_program_has_its_own_files()
    {
        using var server = new HttpListener();
        int port = Enumerable.Range(48600, 200).First(candidate => TryStart(server, candidate));
        var asked = new List<string>();
        server.BeginGetContext(Answer, null);
        void Answer(IAsyncResult result)
        {
            HttpListenerContext context;
            try { context = server.EndGetContext(result); }
            catch (Exception error) when (error is ObjectDisposedException or HttpListenerException) { return; }
            lock (asked) asked.Add(context.Request.Url!.AbsolutePath);
            bool isThere = context.Request.Url.AbsolutePath.EndsWith("/latest.txt", StringComparison.Ordinal);
            context.Response.StatusCode = isThere ? 200 : 404;
            context.Response.Close(Encoding.UTF8.GetBytes(isThere ? "190" : ""), willBlock: true);
            server.BeginGetContext(Answer, null);
        }

        ContentCatalogue.Open(RuntimeAddressableVariables.ContentAddress($"http://localhost:{port}/content/"), folder);
        var settled = RuntimeAddressableVariables.InitRuntimeVariables();
        var patience = System.Diagnostics.Stopwatch.StartNew();
        while (!settled.IsCompleted && patience.Elapsed.TotalSeconds < 20) Step(seconds: 0.01f);
        Assert.Equal(190, RuntimeAddressableVariables.BuildVersion);
        string[] files = ["/content/2.6.1/latest-dev.txt", "/content/2.6.1/latest.txt"];
#if DEBUG
        Assert.Equal(files, asked);
#else
        Assert.Equal(files[1..], asked);
#endif
    }

    static bool TryStart(HttpListener server, int port)
    {
        server.Prefixes.Clear();
        server.Prefixes.Add($"http://localhost:{port}/");
        try { server.Start(); return true; }
        catch (HttpListenerException) { return false; }
    }
}
