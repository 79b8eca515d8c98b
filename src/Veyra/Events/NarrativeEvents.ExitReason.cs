namespace Veyra.Events;

public static partial class NarrativeEvents
{
    public enum ExitReason { DialogueFinished = 0, UserExit = 1 }
}
