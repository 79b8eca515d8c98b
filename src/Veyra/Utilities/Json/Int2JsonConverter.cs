using Newtonsoft.Json.Linq;

namespace Veyra.Utilities;

/// <summary>Writes places on a board as {"x", "y"}.</summary>
public sealed class Int2JsonConverter() : PartsJsonConverter<Int2>("x", "y")
{
    protected override Int2 Create(JToken[] parts) => new((int)parts[0], (int)parts[1]);

    protected override JValue[] PartsOf(Int2 value) => [new(value.X), new(value.Y)];
}
