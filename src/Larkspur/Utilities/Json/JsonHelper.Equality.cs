using Newtonsoft.Json.Linq;

namespace Larkspur.Utilities;

// Deep equality, under which a date equals its text.
public static partial class JsonHelper
{
    public sealed class BetterJTokenEqualityComparer : JTokenEqualityComparer, IEqualityComparer<JToken>
    {
        bool IEqualityComparer<JToken>.Equals(JToken? x, JToken? y) => BetterDeepEquals(x, y);
    }

    /// <param name="ignoreKey">A member of the outermost objects that doesn't count.</param>
    public static bool BetterDeepEquals(JToken? jTok, JToken? oTok, string? ignoreKey = null)
    {
        if (jTok is null || oTok is null) return jTok is null && oTok is null;
        if (jTok.Type != oTok.Type && !(IsText(jTok) && IsText(oTok))) return false;
        switch (jTok)
        {
            case JObject members:
                var others = (JObject)oTok;
                bool Counts(JProperty member) => string.IsNullOrEmpty(ignoreKey) || member.Name != ignoreKey;
                int matched = 0;
                foreach (var member in members.Properties().Where(Counts))
                {
                    if (!others.TryGetValue(member.Name, StringComparison.Ordinal, out var other) || !BetterDeepEquals(member.Value, other)) return false;
                    matched++;
                }
                return matched == others.Properties().Count(Counts);
            case JArray elements:
                var array = (JArray)oTok;
                if (elements.Count != array.Count) return false;
                for (int i = 0; i < elements.Count; i++)
                    if (!BetterDeepEquals(elements[i], array[i])) return false;
                return true;
            default:
                ConvertJTokenDateToString(ref jTok);
                ConvertJTokenDateToString(ref oTok);
                return jTok!.Type == oTok!.Type && JToken.DeepEquals(jTok, oTok);
        }
    }

    static bool IsText(JToken token) => token.Type is JTokenType.String or JTokenType.Date;
}
