using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

public sealed class AnimatorCallbackTests : GameTest
{
    readonly AnimatorCallback moments = new SceneObject("Animated").AddComponent<AnimatorCallback>();
    readonly List<string> heard = [];

    [Fact]
    public void Animator_callbacks_run_in_order_and_are_removed_one_at_a_time()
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
    public void Named_animator_callbacks_run_only_for_their_own_name()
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
