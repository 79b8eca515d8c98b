namespace Engine.Tests;

public sealed class AnimatorContentTests : ContentTest
{
    sealed class Look : SettingsAsset { public string Colour = ""; }

    sealed class Dress : Component { public Look? Look; }

    [Fact]
    public void An_animator_loads_by_address_and_its_keys_can_reference_other_content()
    {
        Write("looks/Evening.json", """{ "class": "Look", "Colour": "red" }""");
        Write("dress.animator.xml", """
            <Animator> <State name="Show" />
              <Clip name="Show"> <Keys field="Dress.Look"> <Key at="0" value="looks/Evening" /> </Keys> </Clip>
            </Animator>
            """);
        var dress = new SceneObject("Doll").AddComponent<Dress>();
        dress.Object.AddComponent<Animator>().Controller = ContentCatalogue.Load<AnimatorController>("dress");
        Step();
        Assert.Equal("red", dress.Look?.Colour);
    }
}
