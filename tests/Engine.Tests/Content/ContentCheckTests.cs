namespace Engine.Tests;

public sealed class ContentCheckTests : ContentTest
{
    class Wheel : Component
    {
        public SceneObject spoke = null!;
        public SceneObject? cap;
        public Wheel Running { get; set; } = null!;
    }

    class Garage : SettingsAsset
    {
        public Door door = new();
        public AssetReference<SceneObject> car = new();
        public string sign = "";
        public List<string> plan = [];
    }

    class Door { public string colour = null!; }

    class FewFiles : IContentCheck
    {
        public IEnumerable<ContentException> Check() =>
            ContentCatalogue.Has<Garage>("garage")
                ? [ContentCheck.FaultOf(ContentCatalogue.Load<Garage>("garage").plan, "The garage is too small.", item: 1)]
                : [];
    }

    [Fact]
    public void The_content_check_lists_every_error_in_every_file_and_suggests_fixes()
    {
        Write("wheel.xml", """
            <Object><Offer name="spoke" field="#.spoke" />
              <Wheel />
            </Object>
            """);
        Write("car.xml", """
            <Object>
              <Wheel />
              <Use name="Front" template="wheel" spoke="wheel" />
              <Use name="Back" template="wheel" />
            </Object>
            """);
        Write("garage.json", """
            { "class": "Garage",
              "car": "cart",
              "door": { },
              "plan": ["###",
                "#.#"]
            }
            """);
        Write("broken.json", "{");
        Write("sound/catalogue.json", """{ "keys": { "Horn": "horn" } }""");
        string[] expected = [
            "broken.json(1): This isn't valid JSON.",
            "car.xml(2): Wheel.spoke has no value.",
            "car.xml(4): \"Back\" needs a value for spoke: write spoke=\"…\".",
            "catalogue.json: Horn leads to \"sound/horn\", and there is nothing.",
            "garage.json(2): Garage.car leads to \"cart\", and there is nothing. Did you mean car?",
            "garage.json(3): Garage.door.colour has no value.",
            "garage.json(5): The garage is too small.",
        ];
        var faults = ContentCheck.Run().Select(f => f.Message).Order(StringComparer.Ordinal).ToList();
        Assert.True(expected.Length == faults.Count, string.Join("\n", faults));
        Assert.All(expected.Zip(faults), pair => Assert.StartsWith(pair.First, pair.Second));
    }
}
