using System.Numerics;
using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes places in the world as {"x", "y", "z"}.</summary>
public sealed class Vector3JsonConverter() : PartsJsonConverter<Vector3>("x", "y", "z")
{
    protected override Vector3 Create(JToken[] parts) => new((float)parts[0], (float)parts[1], (float)parts[2]);

    protected override JValue[] PartsOf(Vector3 value) => [new(value.X), new(value.Y), new(value.Z)];
}
