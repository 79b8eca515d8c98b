using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class GenericMappingTests : LarkspurTest
{
    [Theory]
    [InlineData(false, "b", "b, shared")]
    [InlineData(true, "b", "b, shared")]
    [InlineData(false, "z", "")]
    public void A_toggle_mapping_shows_only_the_objects_of_the_active_key(bool persist, string key, string shown)
    {
        SceneObject a = new("a"), b = new("b"), shared = new("shared");
        int offs = 0;
        shared.AddComponent<OffCounter>().Off = () => offs++;
        ToggleMapping<string>[] tabs = [new() { key = "a", value = [a, shared] }, new() { key = "b", value = [b, shared] }];
        Assert.Equal(key != "z", tabs.SetActiveToggle(key, persist));
        Assert.Equal(shown, string.Join(", ", new[] { a, b, shared }.Where(thing => thing.ActiveSelf).Select(thing => thing.Name)));
        Assert.Equal(persist ? 0 : 1, offs);
    }

    sealed class OffCounter : Component
    {
        public Action? Off;
        protected override void OnDisable() => Off?.Invoke();
    }

    [Fact]
    public void A_toggle_mapping_can_disable_a_control_without_hiding_it()
    {
        var button = new SceneObject("button", isInterface: true).AddComponent<Button>();
        var target = new ToggleTarget { Target = button, ToggleType = ToggleTarget.ToggleMethod.Interactable };
        new ComplexToggleMapping<bool>[] { new() { key = true, value = [target] } }.SetActiveToggle(false);
        Assert.True(button is { Interactable: false, Enabled: true });
        Assert.False(target.Enabled);
    }
}
