namespace Engine;

/// <summary>Something a routine can yield: it is asked once a frame whether the routine has to wait on.</summary>
public abstract class FrameCondition
{
    public abstract bool KeepsWaiting { get; }
}
