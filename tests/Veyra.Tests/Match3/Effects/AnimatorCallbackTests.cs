using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

public sealed class AnimatorCallbackTests : GameTest
{
    readonly AnimatorCallback moments = new SceneObject("Animated").AddComponent<AnimatorCallback>();
    readonly List<string> heard = [];

    [Fact]
    public void Callbacks_run_in_their_order_and_leave_one_by_one()
    {
        void First() => heard.Add("first");
        void Second() => heard.Add("second");
        moments.Callback += First;
        moments.Callback += Second;
        moments.Callback += First;
        moments.Callback -= First;
        moments.RunCallback();
        Assert.Equal(["first", "second"], heard);

        moments.ClearCallback();
        moments.RunCallback();
        Assert.Equal(2, heard.Count);
    }

    [Fact]
    public void Named_callbacks_hear_only_their_own_name()
    {
        void Launch() => heard.Add("launch");
        moments.SubscribeNamedCallback("Launch", Launch);
        moments.SubscribeNamedCallback("Launch", Launch);
        moments.SubscribeNamedCallback("Land", () => heard.Add("land"));
        moments.RunNamedCallback("launch");
        Assert.Empty(heard);

        moments.UnsubscribeNamedCallback("Launch", Launch);
        moments.RunNamedCallback("Launch");
        Assert.Equal(["launch"], heard);

        moments.UnsubscribeNamedCallback("Launch", Launch);
        moments.RunNamedCallback("Launch");
        moments.ClearNamedCallbacks();
        moments.RunNamedCallback("Land");
        Assert.Equal(["launch"], heard);
    }
}
