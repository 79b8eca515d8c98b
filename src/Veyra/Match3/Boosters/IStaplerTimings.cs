namespace Veyra.Match3;

/// <summary>How the stapler moves, in seconds.</summary>
public interface IStaplerTimings
{
    float StaplerMoveToTargetTime { get; }

    float StaplerPauseAboveTargetTime { get; }

    float StaplerSnapToTargetTime { get; }

    float StaperWaitAfterSnapTime { get; }

    float StaperResetTime { get; }
}
