using System.Text.RegularExpressions;
using Veyra.Server;

namespace Veyra.Core;

/// <summary>Removes from a log what would let others impersonate the player: tokens, passwords and receipts.</summary>
static partial class LogSecrets
{
    const string Hidden = "<hidden>";

    /// <summary>The device id is enough to log in, so it is as secret as a password.</summary>
    public static string Hide(string log) => Token().Replace(Named().Replace(log, "$1" + Hidden), Hidden)
        .Replace(Device.Id, Hidden).Replace(ServerConnection.DeviceId, Hidden);

    /// <summary>A value after a revealing name, in JSON (even inside a string), in a header or in a URL.</summary>
    [GeneratedRegex("""
        ((?:token|ticket|receipt|secret|password|signature|authorization|api[-_]?key)[\w-]{0,40}\\*"?\s{0,3}[:=]\s{0,3})
        (?: \{ [^{}]* (?: \{[^{}]*\} [^{}]* )* \}
          | \\+" .*? \\+"
          | " (?:[^"\\]|\\.)* "
          | (?:(?:Bearer|Basic)\s+)? [^\s"',;&}\]]+ )
        """, RegexOptions.IgnoreCase | RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant)]
    private static partial Regex Named();

    /// <summary>Secrets recognisable by their format: signed tokens, and store receipts.</summary>
    [GeneratedRegex(@"\beyJ[\w-]+\.[\w-]+(?:\.[\w-]*)?|\bMII[A-Za-z0-9+/]{60,}={0,2}|\bBearer\s+[\w.~+/-]{16,}=*")]
    private static partial Regex Token();
}
