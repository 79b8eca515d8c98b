using System.Numerics;
using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes groups of four numbers as {"x", "y", "z", "w"}.</summary>
public sealed class Vector4JsonConverter() : PartsJsonConverter<Vector4>("x", "y", "z", "w")
{
    protected override Vector4 Create(JToken[] parts) => new((float)parts[0], (float)parts[1], (float)parts[2], (float)parts[3]);

    protected override JValue[] PartsOf(Vector4 value) => [new(value.X), new(value.Y), new(value.Z), new(value.W)];
}
