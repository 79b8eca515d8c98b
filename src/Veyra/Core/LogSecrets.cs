using System.Text.RegularExpressions;
using Veyra.Server;

namespace Veyra.Core;

/// <summary>Takes out of a log what would let others act as the player: tokens, passwords and receipts.</summary>
static partial class LogSecrets
{
    const string Hidden = "<hidden>";

    /// <summary>The device's id logs its player in, so it is no more to be passed on than a password.</summary>
    public static string Hide(string log) => Token().Replace(Named().Replace(log, "$1" + Hidden), Hidden)
        .Replace(Device.Id, Hidden).Replace(ServerConnection.DeviceId, Hidden);

    /// <summary>A value after a telling name, in JSON (also within a text), in a header or in an address.</summary>
    [GeneratedRegex("""
        ((?:token|ticket|receipt|secret|password|signature|authorization|api[-_]?key)[\w-]{0,40}\\*"?\s{0,3}[:=]\s{0,3})
        (?: \{ [^{}]* (?: \{[^{}]*\} [^{}]* )* \}
          | \\+" .*? \\+"
          | " (?:[^"\\]|\\.)* "
          | (?:(?:Bearer|Basic)\s+)? [^\s"',;&}\]]+ )
        """, RegexOptions.IgnoreCase | RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant)]
    private static partial Regex Named();

    /// <summary>What gives itself away: signed tokens, and receipts in the stores' own form.</summary>
    [GeneratedRegex(@"\beyJ[\w-]+\.[\w-]+(?:\.[\w-]*)?|\bMII[A-Za-z0-9+/]{60,}={0,2}|\bBearer\s+[\w.~+/-]{16,}=*")]
    private static partial Regex Token();
}
