using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class SceneSingletonTests : LarkspurTest
{
    sealed class Only : SceneSingleton<Only>;

    [Fact]
    public void A_second_singleton_destroys_itself_and_the_first_survives_scene_changes()
    {
        Assert.Null(Only.Instance);
        var first = new SceneObject("first").AddComponent<Only>();
        var second = new SceneObject("second").AddComponent<Only>();
        Assert.True(second == null);
        Assert.Same(first, Only.Instance);
        Scenes.Open("next");
        Assert.Same(first, Only.Instance);
        EngineObject.Destroy(first.Object);
        Assert.False(Only.HasInstance);
        Assert.Equal(["Found no instance of Only in scene",
            $"Duplicate instance of the singleton class [{typeof(Only).FullName}]. Destroying additional copy..."],
            Log.Select(line => line.Message));
    }
}
