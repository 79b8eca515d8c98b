using Larkspur.Utilities;

namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    /// <summary>Fonts by the names of languages.</summary>
    public sealed class LocLanguageToLocStyleTypesDict : SerialisableDictionary<string, LocDisplayStyleTypeToLocDisplayStyleInfoDict>;
}
