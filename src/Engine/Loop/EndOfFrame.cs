namespace Engine;

/// <summary>Yielded by a routine that goes on after the frame has been drawn.</summary>
public sealed class EndOfFrame : FrameCondition
{
    public override bool KeepsWaiting => false;
}
