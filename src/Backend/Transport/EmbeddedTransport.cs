using System.Collections.Concurrent;
using System.Net;
using Backend.Server;

namespace Backend.Transport;

/// <summary>Connects to a server in this process. Calls are carried out and answered in the order in which they were made.</summary>
public sealed class EmbeddedTransport : ITransport, IDisposable
{
    readonly ConcurrentQueue<Action> waiting = new();
    readonly Lock turn = new();
    readonly Action<Action> start;

    /// <param name="server">Disposed with the transport.</param>
    /// <param name="start">Runs work on another thread, or at once.</param>
    public EmbeddedTransport(GameServer server, Action<Action> start)
    {
        (Server, this.start) = (server, start);
        FileHandler = new Files(this);
    }

    public GameServer Server { get; }

    /// <summary>A host that exists on no network: <see cref="FileHandler"/> answers for it.</summary>
    public Uri Address { get; } = new("https://embedded.invalid/v1/");

    public HttpMessageHandler FileHandler { get; }

    public Task<string> SendAsync(string operation, string? token, string body) => InTurn(() => Server.Handle(operation, token, body).Json);

    /// <summary>Finishes pending calls, and closes the server.</summary>
    public void Dispose()
    {
        RunWaiting();
        Server.Dispose();
    }

    Task<T> InTurn<T>(Func<T> work)
    {
        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        waiting.Enqueue(() => answer.SetResult(work()));
        start(RunWaiting);
        return answer.Task;
    }

    void RunWaiting()
    {
        lock (turn)
            while (waiting.TryDequeue(out var call)) call();
    }

    sealed class Files(EmbeddedTransport transport) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            byte[] body = request.Content == null ? [] : await request.Content.ReadAsByteArrayAsync(cancellationToken);
            string ticket = request.RequestUri!.Segments[^1];
            var answer = await transport.InTurn(() => transport.Server.HandleFile(request.Method.Method, ticket, body));
            return new((HttpStatusCode)answer.HttpCode) { Content = new ByteArrayContent(answer.Body), RequestMessage = request };
        }
    }
}
