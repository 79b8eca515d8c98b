using Engine;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class FieldValidationTests : LarkspurTest
{
    sealed class Lamp : Component
    {
        [IgnoreValidation] public SceneObject? shade = null;
        public SceneObject?[] bulbs = [];
    }

    [Fact]
    public void Validation_names_the_first_field_without_a_value()
    {
        var lamp = new SceneObject("Desk").AddComponent<Lamp>();
        lamp.ValidateSerializableVariables();
        lamp.ValidateSerializableVariablesGetException(out var error, _allowIgnoreValidation: false);
        Assert.Contains("shade has not been assigned in SceneObject Desk", error!.Message);

        lamp.bulbs = [lamp.Object, null];
        lamp.ValidateSerializableVariables(_excludedMembers: nameof(Lamp.bulbs));
        Assert.Contains("bulbs at array element 1", Assert.Throws<Exception>(() => lamp.ValidateSerializableVariables()).Message);
    }
}
