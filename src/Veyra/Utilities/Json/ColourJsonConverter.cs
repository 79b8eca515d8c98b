using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes colours as {"r", "g", "b", "a"}.</summary>
public sealed class ColourJsonConverter() : PartsJsonConverter<Color>("r", "g", "b", "a")
{
    protected override Color Create(JToken[] parts) => new((float)parts[0], (float)parts[1], (float)parts[2], (float)parts[3]);

    protected override JValue[] PartsOf(Color value) => [new(value.r), new(value.g), new(value.b), new(value.a)];
}
