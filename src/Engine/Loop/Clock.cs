using System.Diagnostics;

namespace Engine;

/// <summary>
/// The only source of time. Game time follows <see cref="TimeScale"/>, unscaled time doesn't, and real time also advances within a
/// frame. Tests may set the date.
/// </summary>
public static class Clock
{
    static readonly Stopwatch sinceStart = Stopwatch.StartNew();
    static float timeScale = 1;

    /// <summary>The number of the current frame; the first is 1.</summary>
    public static int Frame { get; private set; }

    /// <summary>How long the last frame took, in game seconds.</summary>
    public static float DeltaTime { get; private set; }

    public static float UnscaledDeltaTime { get; private set; }

    /// <summary>Game seconds since start.</summary>
    public static double Time { get; private set; }

    public static double UnscaledTime { get; private set; }

    /// <summary>How fast game time runs; 0 stops it. Never negative.</summary>
    public static float TimeScale
    {
        get => timeScale;
        set =>
            timeScale = value >= 0 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "Game time can't run backwards.");
    }

    /// <summary>Seconds since the program started, precise within a frame. For measuring, not for rules of the game.</summary>
    public static double RealTimeSinceStart => sinceStart.Elapsed.TotalSeconds;

    /// <summary>Replaces the device's date and time, in UTC; null restores them.</summary>
    public static Func<DateTime>? DateSource { get; set; }

    public static DateTime UtcNow => DateSource?.Invoke() ?? DateTime.UtcNow;

    public static DateTime LocalNow => UtcNow.ToLocalTime();

    internal static void Advance(float seconds)
    {
        Frame++;
        UnscaledDeltaTime = seconds;
        DeltaTime = seconds * timeScale;
        UnscaledTime += UnscaledDeltaTime;
        Time += DeltaTime;
    }

    internal static void Reset()
    {
        Frame = 0;
        DeltaTime = UnscaledDeltaTime = 0;
        Time = UnscaledTime = 0;
        timeScale = 1;
        DateSource = null;
    }
}
