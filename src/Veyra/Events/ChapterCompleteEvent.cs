namespace Veyra.Events;

/// <summary>A story chapter is complete. The player record still holds it.</summary>
public struct ChapterCompleteEvent
{
    /// <summary>Counted from 0, the prologue.</summary>
    public int chapterID;
}
