using System.Globalization;
using Larkspur.Logging;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

// A rule overrides an item's custom data for the current player:
//
//     "OV_open": { "req": ["Match3>=21", "Spent==0||DEV==true"], "ovpri": 1, "hidden": false }
//
// All terms of "req" must hold, each through at least one alternative. An alternative is a kind, a subject, an optional modulo, an operator
// and a value, without spaces: "B_vx_bundle_one==true", "Match3%5==0". The kinds are in the file beside this one.
public partial class ServerService
{
    public sealed partial class CatalogFilterService
    {
        const string RulePrefix = "OV_", RequirementKey = "req", PriorityKey = "ovpri";

        public enum RequirementOperator
        {
            EqualTo, NotEqualTo, GreaterThan, LessThan, GreaterThanOrEqualTo, LessThanOrEqualTo,

            /// <summary>Like <see cref="EqualTo"/>, but an item's id doesn't match its variants.</summary>
            ExactEqualTo,

            NotExactEqualTo,
        }

        /// <summary>One alternative of a rule.</summary>
        /// <param name="itemID">The item that the rule belongs to.</param>
        /// <param name="requirementID">Its kind; null for one without an operator, which never holds.</param>
        public sealed record OverrideRequirement(
            string itemID, string? requirementID, string lhs = "", string rhs = "", RequirementOperator op = default, int? lhsModulo = null)
        {
            public bool IsExact => op is RequirementOperator.ExactEqualTo or RequirementOperator.NotExactEqualTo;

            public int ApplyLHSIntegerMath(int value) => lhsModulo is { } modulo and not 0 ? (int)((long)value % modulo) : value;

            public bool CheckRequirement() => !string.IsNullOrEmpty(requirementID) && requirementTestPrefixes[requirementID](this);
        }

        static readonly char[] requirementSpecialCharacters = ['<', '>', '=', '!'];

        /// <summary>For the current pass: false while an item's rules are being applied, true afterwards.</summary>
        static readonly Dictionary<string, bool> itemOverridesProcessed = [];

        /// <summary>Items whose absence made a rule fail. Buying one of them triggers a new pass.</summary>
        static readonly HashSet<string> itemDependencies = [];

        [ProgramLoad]
        static void ForgetRules()
        {
            itemOverridesProcessed.Clear();
            itemDependencies.Clear();
        }

        /// <param name="force">Applies them even if this pass already has.</param>
        public static void ApplyItemOverrides(ICatalogItem item, bool force)
        {
            if (!force && itemOverridesProcessed.TryGetValue(item.ItemId, out bool isDone))
            {
                if (isDone) return;
                throw new InvalidOperationException($"Circular reference detected in catalog item requirements! {item.ItemId}");
            }
            itemOverridesProcessed[item.ItemId] = false;
            foreach (var rule in RulesOf(item))
            {
                if (rule[RequirementKey] is not { } requirement || !Holds(GetAndRequirements(requirement, item.ItemId))) continue;
                foreach (var (key, value) in rule)
                    if (key is not (PriorityKey or RequirementKey)) item.OverwriteCustomData(key, value);
            }
            itemOverridesProcessed[item.ItemId] = true;
        }

        /// <summary>Lowest priority first, so that the highest overrides the others.</summary>
        static JObject[] RulesOf(ICatalogItem item)
        {
            var entries = item.CustomData.Where(entry => entry.Key.StartsWith(RulePrefix, StringComparison.Ordinal));
            return [.. entries.Select(entry => entry.Value).OfType<JObject>().OrderBy(PriorityOf)];
        }

        static float PriorityOf(JObject rule) =>
            rule.GetValue(PriorityKey, StringComparison.OrdinalIgnoreCase) is { Type: JTokenType.Integer or JTokenType.Float } number
                ? (float)number
                : 0;

        // Every term is checked, even after one has failed: each may name an item that is worth waiting for.
        static bool Holds(List<List<OverrideRequirement>> terms) => terms.Count(term => !term.Exists(HoldsOrNoteWhyNot)) == 0;

        static bool HoldsOrNoteWhyNot(OverrideRequirement alternative)
        {
            if (alternative.CheckRequirement()) return true;
            if (alternative.requirementID is Owns or OwnedFor or IsHidden) itemDependencies.Add(alternative.lhs);
            return false;
        }

        /// <summary>The terms of a requirement, each with its alternatives.</summary>
        public static List<List<OverrideRequirement>> GetAndRequirements(JToken token, string itemID)
        {
            IEnumerable<JToken> terms = token.Type switch
            {
                JTokenType.String => [token],
                JTokenType.Array => token.Children(),
                _ => throw new FormatException($"Invalid requirement token type found {token}:{token.Type}"),
            };
            return [.. terms.Select(term => GetOrRequirements(term, itemID)).Where(alternatives => alternatives.Count > 0)];
        }

        public static List<OverrideRequirement> GetOrRequirements(JToken token, string itemID)
        {
            if (token.Type != JTokenType.String)
            {
                Log.Error(LogCategory, $"Invalid requirement string {token}");
                return [];
            }
            string[] alternatives = ((string)token!).Split("||", StringSplitOptions.RemoveEmptyEntries);
            return [.. alternatives.Select(alternative => Parse(alternative, itemID)).OfType<OverrideRequirement>()];
        }

        /// <returns>Null for an alternative of an unknown kind, which neither holds nor fails.</returns>
        static OverrideRequirement? Parse(string text, string itemID)
        {
            int start = text.IndexOfAny(requirementSpecialCharacters), end = text.LastIndexOfAny(requirementSpecialCharacters) + 1;
            if (start < 0)
            {
                Log.Error(LogCategory, $"Invalid requirement string '{text}', cannot find conditional operator!");
                return new(itemID, requirementID: null);
            }
            var op = ParseOperator(text[start..end]);
            string? kind = requirementTestPrefixes.Keys.FirstOrDefault(one => text.StartsWith(one, StringComparison.OrdinalIgnoreCase));
            if (kind is null)
            {
                Log.Warning(LogCategory, $"No requirement type found: {text[..start]}");
                return null;
            }
            string[] subject = text[kind.Length..start].Split('%', 2);
            if (subject.Length == 1) return new(itemID, kind, subject[0], text[end..], op);
            return int.TryParse(subject[1], CultureInfo.InvariantCulture, out int modulo)
                ? new(itemID, kind, subject[0], text[end..], op, modulo)
                : throw new FormatException($"Failed to parse modulo string for requirement {text} in item {itemID}");
        }

        static RequirementOperator ParseOperator(string text) => text switch
        {
            "=" or "==" => RequirementOperator.EqualTo,
            "!=" => RequirementOperator.NotEqualTo,
            ">" => RequirementOperator.GreaterThan,
            "<" => RequirementOperator.LessThan,
            ">=" => RequirementOperator.GreaterThanOrEqualTo,
            "<=" => RequirementOperator.LessThanOrEqualTo,
            "===" => RequirementOperator.ExactEqualTo,
            "!==" => RequirementOperator.NotExactEqualTo,
            _ => throw new FormatException($"Invalid operator string '{text}'"),
        };
    }
}
