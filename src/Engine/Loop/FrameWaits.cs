namespace Engine;

/// <summary>All that waits for a frame, a time or a condition, in the order in which the waits began.</summary>
static class FrameWaits
{
    public enum Moment { AfterUpdate, EndOfFrame }

    static readonly List<FrameWait> afterUpdate = [], endOfFrame = [];

    public static void Add(FrameWait wait, Moment moment) => (moment == Moment.AfterUpdate ? afterUpdate : endOfFrame).Add(wait);

    /// <summary>Looks once at each wait. What begins meanwhile is looked at in the next frame.</summary>
    public static void Run(Moment moment)
    {
        var waits = moment == Moment.AfterUpdate ? afterUpdate : endOfFrame;
        int count = waits.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var wait = waits[i];
            if (wait.IsOver()) wait.Finish();
            else waits[kept++] = wait;
        }
        waits.RemoveRange(kept, count - kept);
    }

    public static void Reset()
    {
        afterUpdate.Clear();
        endOfFrame.Clear();
    }
}
