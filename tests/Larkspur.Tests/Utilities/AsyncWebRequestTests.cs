using System.Net;
using System.Net.Sockets;
using System.Text;
using Engine;
using Larkspur.Utilities;
using WebRequest = Engine.WebRequest;

namespace Larkspur.Tests;

/// <summary>Requests to a local server that this test runs.</summary>
public sealed class AsyncWebRequestTests : LarkspurTest
{
    readonly TcpListener server = new(IPAddress.Loopback, 0);

    public AsyncWebRequestTests()
    {
        server.Start();
        new Thread(Serve) { IsBackground = true }.Start();
    }

    public override void Dispose()
    {
        server.Stop();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    void Serve()
    {
        try
        {
            while (true)
            {
                using var caller = server.AcceptTcpClient();
                using var stream = caller.GetStream();
                using var reader = new StreamReader(stream, Encoding.Latin1);
                string path = reader.ReadLine()!.Split(' ')[1];
                int length = 0;
                while (reader.ReadLine() is { Length: > 0 } header)
                    if (header.StartsWith("Content-Length: ", StringComparison.OrdinalIgnoreCase))
                        length = int.Parse(header["Content-Length: ".Length..]);
                var sent = new char[length];
                reader.ReadBlock(sent);
                var (status, headers, body) = path switch
                {
                    "/echo" => ("200 OK", "", new string(sent)),
                    "/list" => ("200 OK", "", """{"identifiers":["a","b"]}"""),
                    "/moved" => ("302 Found", "Location: /list\r\n", "over there"),
                    "/garbled" => ("200 OK", "Content-Encoding: gzip\r\n", "this was never compressed"),
                    _ => ("404 Not Found", "", "nothing here"),
                };
                stream.Write(Encoding.Latin1.GetBytes(
                    $"HTTP/1.1 {status}\r\n{headers}Content-Length: {body.Length}\r\nConnection: close\r\n\r\n{body}"));
            }
        }
        catch (Exception error) when (error is SocketException or InvalidOperationException) { }     // the server was stopped
    }

    string At(string path) => $"http://{server.LocalEndpoint}{path}";

    AsyncResult<T> Ask<T>(string path, string? post = null)
    {
        var answer = AsyncWebRequest.SendRequest<T>(post is null
            ? AsyncWebRequest.ServerRequestType.GET : AsyncWebRequest.ServerRequestType.POST, At(path), post ?? "");
        StepUntilReal(() => answer.Completed);
        return answer;
    }

    [Fact]
    public void Web_responses_can_be_read_as_text_or_objects()
    {
        Assert.Equal("Grüße", Ask<string>("/echo", "Grüße").Result);
        Assert.Equal(["a", "b"], Ask<IDClass>("/moved").Result!.identifiers!);
    }

    [Theory]
    [InlineData("/nowhere", "HTTP/1.1 404 Not Found - nothing here")]
    [InlineData("/garbled", "")]
    public void A_failed_web_request_fails_its_promise_and_returns_null_when_awaited(string path, string reason)
    {
        string expected = $"Web request error ({At(path)}):\n{reason}";
        Assert.StartsWith(expected, Ask<IDClass>(path).Error);
        var awaited = AsyncWebRequest.SendRequestAsync<IDClass>(AsyncWebRequest.ServerRequestType.GET, At(path));
        StepUntilReal(() => awaited.IsCompleted);
        Assert.Null(awaited.Result);
        Assert.Equal(2, Log.Count(line => line.Kind == LogKind.Error && line.Message.StartsWith(expected)));
    }

    [Fact]
    public void An_unreadable_response_or_unsupported_address_fails_the_promise()
    {
        Assert.True(Ask<IDClass>("/echo", "no JSON").HadError);
        Assert.Equal("Failed to send the web request",
            AsyncWebRequest.SendRequest<string>(AsyncWebRequest.ServerRequestType.GET, "file:///etc/passwd").Error);
        Assert.Equal("_type",
            Assert.Throws<ArgumentException>(() => { AsyncWebRequest.SendRequest<string>((AsyncWebRequest.ServerRequestType)3,
            At("/echo")); }).ParamName);
    }

    [Fact]
    public void The_file_update_key_is_sent_only_to_its_own_host_over_HTTPS()
    {
        var form = new WebForm().Add("name", "value");
        Assert.Throws<InvalidOperationException>(() => { AsyncWebRequest.UpdateFile<string>("https://files.example/a", form); });
        AsyncWebRequest.FileUpdates = new("files.example", "key");
        Assert.Throws<ArgumentException>(() => { AsyncWebRequest.UpdateFile<string>("https://other.example/a", form); });
        Assert.Throws<ArgumentException>(() => { AsyncWebRequest.UpdateFile<string>("http://files.example/a", form); });
        AsyncWebRequest.FileUpdates = null;

        var staying = new WebRequest("GET", At("/moved")) { FollowsRedirects = false }.Send();
        StepUntilReal(() => staying.IsDone);
        Assert.Equal((302, false), (staying.Status, staying.Succeeded));
    }
}
