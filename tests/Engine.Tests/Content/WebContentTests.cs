using System.Net;
using System.Net.Sockets;
using System.Text;
using Newtonsoft.Json.Linq;

namespace Engine.Tests;

/// <summary>Content from a web address, served locally by this test.</summary>
public sealed class WebContentTests : ContentTest
{
    class Chapter : SettingsAsset { public Chapter? next; public int number; }

    public static string Build => "7";

    readonly TcpListener server = new(IPAddress.Loopback, 0);
    readonly string cache = Directory.CreateTempSubdirectory("cache-").FullName, address;
    readonly List<string> asked = [];

    public WebContentTests()
    {
        server.Start();
        address = $"http://{server.LocalEndpoint}/game/{{Engine.Tests.WebContentTests.Build}}";
        new Thread(Serve) { IsBackground = true }.Start();
        Write("one.json", """{ "class": "Chapter", "number": 1, "next": "two" }""");
        Write("two.json", """{ "class": "Chapter", "number": 2 }""");
        Write("three.json", """{ "class": "Chapter", "number": 3 }""");
        ContentManifest.Write(Folder);
        ContentCatalogue.Open(address, cache);
    }

    void Serve()
    {
        try
        {
            while (true)
            {
                using var caller = server.AcceptTcpClient();
                using var stream = caller.GetStream();
                using var reader = new StreamReader(stream);
                string path = reader.ReadLine()!.Split(' ')[1]["/game/7/".Length..];
                while (reader.ReadLine() is { Length: > 0 }) { }
                asked.Add(path);
                var body = File.ReadAllBytes(Path.Combine(Folder, path));
                stream.Write(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n"));
                stream.Write(body);
            }
        }
        catch (SocketException) { }     // the server was stopped
    }

    /// <summary>Runs frames until the network has answered.</summary>
    static T Wait<T>(Task<T> work)
    {
        StepUntilReal(() => work.IsCompleted);
        return work.GetAwaiter().GetResult();
    }

    [Fact]
    public void Web_content_is_downloaded_once_when_needed_and_then_works_offline()
    {
        var locations = Wait(ContentCatalogue.FindLocationsAsync("one"));
        Assert.EndsWith("/game/7/one.json", locations[0].InternalId);
        long size = new FileInfo(Path.Combine(Folder, "one.json")).Length + new FileInfo(Path.Combine(Folder, "two.json")).Length;
        Assert.Equal(size, Wait(ContentCatalogue.FindDownloadSizeAsync(locations)));
        Assert.Contains("isn't on this device yet", Assert.Throws<ContentException>(() => ContentCatalogue.Load<Chapter>("one")).Message);

        var download = ContentCatalogue.Download(locations);
        Wait(download.Completion.ContinueWith(_ => true));
        Assert.Equal((true, size, 1f), (download.HasSucceeded, download.DownloadedBytes, download.Fraction));
        Assert.Equal(2, ContentCatalogue.Load<Chapter>("one").next!.number);
        Assert.Equal(3, Wait(ContentCatalogue.LoadAsync<Chapter>("three")).number);
        Assert.Equal(["manifest.json", "one.json", "three.json", "two.json"], asked.Order());

        server.Stop();
        ContentCatalogue.Reload();
        Assert.Equal(2, Wait(ContentCatalogue.LoadAsync<Chapter>("one")).next!.number);
    }

    [Fact]
    public void A_download_that_does_not_match_the_manifest_is_refused()
    {
        File.WriteAllText(Path.Combine(Folder, "three.json"), """{ "class": "Chapter", "number": 4 }""");
        var fault = Assert.Throws<ContentException>(() => Wait(ContentCatalogue.LoadAsync<Chapter>("three")));
        Assert.Contains("doesn't match the manifest", fault.Message);
        Assert.DoesNotContain(Directory.GetFiles(cache), f => !f.EndsWith(".manifest"));
    }

    [Theory]
    [InlineData("files[0].size", "99999999999999999999"), InlineData("files[0].size", "9223372036854775807")]
    [InlineData("files[0].size", "-1"), InlineData("files[0]", "1"), InlineData("keys", "[]")]
    public void An_invalid_content_manifest_is_named_in_the_error(string damaged, string value)
    {
        string path = Path.Combine(Folder, ContentManifest.FileName);
        var manifest = JObject.Parse(File.ReadAllText(path));
        manifest.SelectToken(damaged)!.Replace(JToken.Parse(value));
        File.WriteAllText(path, manifest.ToString());
        var fault = Assert.Throws<ContentException>(() => Wait(ContentCatalogue.FindLocationsAsync("one")));
        Assert.Contains("isn't a content manifest", fault.Message);
        Assert.EndsWith(ContentManifest.FileName, fault.File);
    }

    public override void Dispose()
    {
        server.Stop();
        Directory.Delete(cache, recursive: true);
        base.Dispose();
    }
}
