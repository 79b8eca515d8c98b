namespace Veyra.Events;

public static partial class SplashScreen
{
    /// <summary>The player has skipped the introduction.</summary>
    public struct SkippedIntro;
}
