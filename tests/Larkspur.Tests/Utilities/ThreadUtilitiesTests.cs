using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class ThreadUtilitiesTests : LarkspurTest
{
    [Fact]
    public void The_main_thread_is_known_from_the_first_frame_with_a_scene()
    {
        Step();
        Assert.False(ThreadUtilities.IsEngineMainThread);
        _ = new SceneObject("First");
        Step();
        Assert.True(ThreadUtilities.IsEngineMainThread);
        bool elsewhere = true;
        var other = new Thread(() => elsewhere = ThreadUtilities.IsEngineMainThread);
        other.Start();
        other.Join();
        Assert.False(elsewhere);
        GameLoop.Restart();
        Assert.False(ThreadUtilities.IsEngineMainThread);
    }
}
