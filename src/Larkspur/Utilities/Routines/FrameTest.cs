using Engine;

namespace Larkspur.Utilities;

/// <summary>Yielded by a routine that goes on once a test passes; it is asked once a frame.</summary>
public sealed class FrameTest(Func<bool> test) : FrameCondition
{
    public override bool KeepsWaiting => !test();
}
