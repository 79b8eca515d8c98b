using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class InstantiateStructureTests : LarkspurTest
{
    sealed class Part : Component;

    sealed class Row : InstantiatableStructure
    {
        public SceneObject template = null!;
        public Part? title;
        public Part[] marks = [];
        public List<SceneObject> icons = [];
        public int order;
        public SceneObject InstantiatableTemplate => template;
    }

    [Fact]
    public void A_copied_structure_refers_to_the_parts_of_its_own_copy()
    {
        var template = new SceneObject("Row");
        var inner = new SceneObject("Inner", template);
        var row = new Row { template = template, title = inner.AddComponent<Part>(), icons = [inner], order = 4 };
        row.marks = [row.title, inner.AddComponent<Part>()];

        var copy = row.InstantiateStructure(new SceneObject("List").Transform, _useFirstComponent: false);
        var copiedInner = copy.template.Transform.GetChild(0).Object;
        Assert.Equal("Row(Clone)", copy.template.Name);
        Assert.Equal([copiedInner], copy.icons);
        Assert.Equal(copiedInner.Components, copy.marks);
        Assert.Same(copiedInner.Components[0], copy.title);
        Assert.Equal(4, copy.order);

        row.title = new SceneObject("Elsewhere").AddComponent<Part>();
        Assert.Contains("Row.title", Assert.ThrowsAny<Exception>(() => row.InstantiateStructure(null)).Message);
    }
}
