using Backend.Client;
using Backend.Transport;

namespace Backend.Tests;

/// <summary>
/// Sits between a game and its server, and makes calls fail, lose their answers or take their time. A call is named by its operation
/// ("SetObjects") or, for a cloud function, by the function without its prefix ("CompleteMatch3Level").
/// </summary>
public sealed class UnreliableTransport(ITransport server) : ITransport
{
    /// <summary>Stands for whichever call comes next.</summary>
    public const string AnyCall = "*";

    readonly List<(string Call, Mishap Happen)> planned = [];

    /// <param name="send">Sends the call to the server.</param>
    delegate Task<string> Mishap(Func<Task<string>> send);

    /// <summary>The name of every call so far, in order.</summary>
    public List<string> Calls { get; } = [];

    /// <summary>While it is set, no call reaches the server.</summary>
    public bool IsDown { get; set; }

    /// <summary>
    /// Called before each call reaches the server, and again once it is processed. True cuts the game off, as if it were killed at that
    /// moment: it never gets an answer to this call, and no other gets through.
    /// </summary>
    public Func<string, string, bool, bool>? CutsOff { get; set; }

    public bool IsCutOff { get; private set; }

    /// <summary>What each call waits for on its way, unless something else is planned for it.</summary>
    public Func<Task>? Delay { get; set; }

    public Uri Address => server.Address;
    public HttpMessageHandler FileHandler => server.FileHandler;

    /// <summary>Fails the next calls of this name with this error, before they reach the server.</summary>
    public void Fail(string call, ApiErrorCode error = ApiErrorCode.ServiceUnavailable, int times = 1) =>
        Plan(call, times, _ => Error(error));

    /// <summary>Lets the server process the next calls of this name, but loses their answers.</summary>
    public void LoseAnswer(string call, int times = 1) => Plan(call, times, async send =>
    {
        await send();
        throw new HttpRequestException(Wire.BrokenOff);
    });

    /// <summary>Holds the next call of this name on its way to the server.</summary>
    public HeldCall Hold(string call)
    {
        var held = new HeldCall();
        Plan(call, 1, async send =>
        {
            await held.Wait();
            return await send();
        });
        return held;
    }

    /// <summary>Lets the server process the next call of this name, and holds the answer on its way back.</summary>
    public HeldCall HoldAnswer(string call)
    {
        var held = new HeldCall();
        Plan(call, 1, async send =>
        {
            string answer = await send();
            await held.Wait();
            return answer;
        });
        return held;
    }

    /// <summary>Cancels everything that was planned.</summary>
    public void Mend() => planned.Clear();

    public Task<string> SendAsync(string operation, string? token, string body)
    {
        string call = operation == "RunFunction" ? (string)Wire.Parse(body)["args"]!["name"]! : operation;
        Calls.Add(call);
        if (IsCutOff || IsCutOffBy(false)) return new TaskCompletionSource<string>().Task;
        if (IsDown) return Error(ApiErrorCode.ServiceUnavailable);
        int at = planned.FindIndex(mishap => mishap.Call == call || mishap.Call == AnyCall);
        if (at < 0) return Delay is null ? Send() : SendLate();
        var happen = planned[at].Happen;
        planned.RemoveAt(at);
        return happen(Send);

        Task<string> Send() => CutsOff is null ? server.SendAsync(operation, token, body) : SendAndAsk();

        async Task<string> SendAndAsk()
        {
            string answer = await server.SendAsync(operation, token, body);
            return IsCutOffBy(true) ? await new TaskCompletionSource<string>().Task : answer;
        }

        bool IsCutOffBy(bool isDone) => IsCutOff |= CutsOff?.Invoke(call, body, isDone) == true;

        async Task<string> SendLate()
        {
            await Delay();
            return await Send();
        }
    }

    static Task<string> Error(ApiErrorCode code) => Task.FromResult(Wire.Answer(new ApiError(code, "As the test wanted it.")));

    void Plan(string call, int times, Mishap happen) => planned.AddRange(Enumerable.Repeat((call, happen), times));

    public sealed class HeldCall
    {
        readonly TaskCompletionSource released = new();

        /// <summary>Whether the call has been made.</summary>
        public bool IsWaiting { get; private set; }

        public void Release() => released.SetResult();

        internal Task Wait()
        {
            IsWaiting = true;
            return released.Task;
        }
    }
}
