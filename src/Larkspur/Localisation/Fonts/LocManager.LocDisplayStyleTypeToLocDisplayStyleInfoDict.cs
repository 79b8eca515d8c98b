using Larkspur.Utilities;

namespace Larkspur.Localisation;

public sealed partial class LocManager
{
    /// <summary>One language's fonts by the names of display styles.</summary>
    public sealed class LocDisplayStyleTypeToLocDisplayStyleInfoDict : SerialisableDictionary<string, LocDisplayStyleFontInfo>;
}
