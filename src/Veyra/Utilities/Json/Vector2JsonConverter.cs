using System.Numerics;
using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes pairs of numbers as {"x", "y"}.</summary>
public sealed class Vector2JsonConverter() : PartsJsonConverter<Vector2>("x", "y")
{
    protected override Vector2 Create(JToken[] parts) => new((float)parts[0], (float)parts[1]);

    protected override JValue[] PartsOf(Vector2 value) => [new(value.X), new(value.Y)];
}
