using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes places on a board with their layer as {"x", "y", "z"}.</summary>
public sealed class Int3JsonConverter() : PartsJsonConverter<Int3>("x", "y", "z")
{
    protected override Int3 Create(JToken[] parts) => new((int)parts[0], (int)parts[1], (int)parts[2]);

    protected override JValue[] PartsOf(Int3 value) => [new(value.X), new(value.Y), new(value.Z)];
}
