using System.Text.RegularExpressions;

namespace Larkspur.GameFramework;

public sealed partial class GameSettings
{
    /// <summary>An assembly by its name, in any case, or by a pattern that is found in its name.</summary>
    public sealed class ExcludeAssembly
    {
        public string Name = "";
        public bool UseRegex;
        Regex? nameRegex;

        public bool IsMatch(string _assemblyName)
        {
            if (!UseRegex) return string.Equals(_assemblyName, Name, StringComparison.OrdinalIgnoreCase);
            nameRegex ??= new(Name, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
            return nameRegex.IsMatch(_assemblyName);
        }
    }
}
