namespace Veyra.Server;

/// <summary>
/// Keeps the game below the number of writes that a hosted server accepts from one player. It uses the unscaled game time, which never runs
/// backwards.
/// </summary>
public static class BackendRateLimiter
{
    public enum ApiCallType { EntityProfileUpdate = 0, PlayerDataUpdate = 1, CharacterDataUpdate = 2 }

    /// <param name="AllowedCalls">For each <see cref="ApiCallType"/>.</param>
    sealed record Window(string Name, TimeSpan Period, int[] AllowedCalls);

    /// <summary>Seconds.</summary>
    const double WaitBufferTime = 1, MaxAllowedWaitTime = 8;

    static readonly Window[] windows =
    [
        new("15 seconds", TimeSpan.FromSeconds(15), [8, 8, 4]),
        new("5 minutes", TimeSpan.FromMinutes(5), [45, 140, 28]),
        new("1 hour", TimeSpan.FromHours(1), [850, 1750, 55]),
    ];

    /// <summary>When calls were let through, oldest first.</summary>
    static readonly Dictionary<ApiCallType, List<TimeSpan>> apiCalls = [];

    public static bool RateLimiterEnabled { get; set; } = true;

    static TimeSpan Now => TimeSpan.FromSeconds(Clock.UnscaledTime);

    [ProgramLoad]
    static void Init()
    {
        apiCalls.Clear();
        RateLimiterEnabled = true;
    }

    /// <summary>
    /// Waits until a call may be made, and counts it. Callers take turns: two that wait side by side would both get through.
    /// </summary>
    public static async Task WaitBackendReadyAsync(ApiCallType callType)
    {
        if (!RateLimiterEnabled) return;
        if (!apiCalls.TryGetValue(callType, out var calls)) apiCalls.Add(callType, calls = []);
        calls.RemoveAll(call => Now - call > windows[^1].Period);
        foreach (var window in windows) await WaitUntilReady(callType, calls, window);
        calls.Add(Now);
    }

    static async Task WaitUntilReady(ApiCallType callType, List<TimeSpan> calls, Window window)
    {
        var cutoff = Now - window.Period;
        if (calls.Count(call => call > cutoff) < window.AllowedCalls[(int)callType]) return;
        var wait = calls.Find(call => call >= cutoff) - cutoff + TimeSpan.FromSeconds(WaitBufferTime);
        string complaint = $"Backend call rate exceeded for call type {callType} in period";
        if (wait.TotalSeconds > MaxAllowedWaitTime)
        {
            EngineLog.Error($"{complaint}({window.Name}), max allowed wait time ({MaxAllowedWaitTime}s) exceeded, needed to wait {wait}");
            wait = TimeSpan.FromSeconds(MaxAllowedWaitTime);
        }
        EngineLog.Warning($"{complaint} ({window.Name}), waiting: {wait}");
        await Wait.UnscaledSeconds((float)wait.TotalSeconds);
    }
}
