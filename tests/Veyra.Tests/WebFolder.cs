using System.Net;

namespace Veyra.Tests;

/// <summary>Serves a folder over HTTP on this machine, and records the requests.</summary>
sealed class WebFolder : IDisposable
{
    readonly HttpListener server;
    readonly string folder;

    public WebFolder(string folder)
    {
        this.folder = folder;
        (server, Address) = Enumerable.Range(48600, 300).Select(Start).First(started => started.Server != null)!;
        server.BeginGetContext(Answer, null);
    }

    public string Address { get; }

    public List<string> Asked { get; } = [];

    /// <summary>Each of these paths fails once.</summary>
    public List<string> Failing { get; } = [];

    public void Dispose() => server.Close();

    static (HttpListener Server, string Address) Start(int port)
    {
        var server = new HttpListener();
        string address = $"http://localhost:{port}";
        server.Prefixes.Add(address + "/");
        try { server.Start(); return (server, address); }
        catch (HttpListenerException) { return (null!, ""); }       // the port is taken
    }

    void Answer(IAsyncResult result)
    {
        HttpListenerContext context;
        try { context = server.EndGetContext(result); }
        catch (Exception error) when (error is ObjectDisposedException or HttpListenerException) { return; }
        server.BeginGetContext(Answer, null);
        string path = Uri.UnescapeDataString(context.Request.Url!.AbsolutePath);
        bool fails;
        lock (Asked)
        {
            Asked.Add(path);
            fails = Failing.Remove(path);
        }
        bool isThere = File.Exists(folder + path) && !fails;
        context.Response.StatusCode = fails ? 500 : isThere ? 200 : 404;
        context.Response.Close(isThere ? File.ReadAllBytes(folder + path) : [], willBlock: true);
    }
}
