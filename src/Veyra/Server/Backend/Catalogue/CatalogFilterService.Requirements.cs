using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Scripts;

namespace Veyra.Server;

// The conditions that catalogue rules can test.
public partial class ServerService
{
    public sealed partial class CatalogFilterService
    {
        const string Owns = "B_", OwnedFor = "BT_", IsHidden = "BH_";

        /// <summary>The value of a timer that hasn't started.</summary>
        const int Never = -1;

        static readonly OrderedDictionary<string, Func<OverrideRequirement, bool>> requirementTestPrefixes = new()
        {
            ["AB_"] = CheckRequirementAB,
            [Owns] = CheckRequirementBundle,
            ["BA"] = CheckRequirementBundleAny,
            [OwnedFor] = CheckRequirementBundleTimer,
            ["BVT_"] = CheckRequirementBundleVisibleTimer,
            [IsHidden] = CheckRequirementBundleHidden,
            ["S_"] = CheckRequirementEmbeddedScript,
            ["SV"] = CheckRequirementStoreFirstVisit,
            ["DEV"] = CheckRequirementIsDev,
            ["Time"] = CheckRequirementDateTime,
            ["Spent"] = CheckRequirementSpent,
            ["Chapter"] = CheckRequirementChapter,
            ["Match3"] = CheckRequirementMatch3Level,
            ["Test_"] = CheckRequirementTest,
            ["TestBool_"] = CheckRequirementTestBool,
        };

        static IReadOnlyList<IInventoryItem> Owned => User.Inventory?.Items ?? throw new InvalidOperationException("Inventory is null");

        static Dictionary<string, ItemExtraData> Views => Service.Get<CatalogFilterService>().itemExtraData;

        static bool CheckRequirementAB(OverrideRequirement requirement) =>
            ((RemoteValue(requirement.lhs)?.StringValue ?? "") == requirement.rhs)
            == AsksForEquality(requirement, "Remote config requirement must use == or != operator");

        static bool CheckRequirementBundle(OverrideRequirement requirement) =>
            CheckRequirementGeneralBoolean(Owned.Any(item => Matches(item.ItemId, requirement.lhs, requirement.IsExact)), requirement);

        static bool CheckRequirementBundleAny(OverrideRequirement requirement) =>
            CheckRequirementGeneralBoolean(Owned.Any(item => item.ItemClass == "bundle"), requirement);

        static bool CheckRequirementBundleTimer(OverrideRequirement requirement) =>
            CheckSecondsSince(Owned.FirstOrDefault(item => IsTimedBy(requirement, item.ItemId))?.CreationDate, requirement);

        static bool CheckRequirementBundleVisibleTimer(OverrideRequirement requirement) =>
            CheckSecondsSince(Views.FirstOrDefault(view => IsTimedBy(requirement, view.Key)).Value?.lastViewedTime, requirement);

        static bool CheckRequirementBundleHidden(OverrideRequirement requirement)
        {
            foreach (var item in CatalogItems.Where(item => IsItemABVariantOfBundle(item.ItemId, requirement.lhs)))
                ApplyItemOverrides(item, false);
            var found = GetCatalogItem(requirement.lhs, includeAbVariants: !requirement.IsExact, ignoreHidden: true);
            return CheckRequirementGeneralBoolean(found is null, requirement);
        }

        static bool CheckRequirementEmbeddedScript(OverrideRequirement requirement) =>
            CheckRequirementGeneralBoolean(EmbeddedScriptService.ExecuteCustom<bool>(requirement.lhs), requirement);

        static bool CheckRequirementStoreFirstVisit(OverrideRequirement requirement) =>
            CheckSecondsSince(Views.GetValueOrDefault(StoreViewedItemId)?.lastViewedTime, requirement);

        static bool CheckRequirementIsDev(OverrideRequirement requirement) =>
            CheckRequirementGeneralBoolean(User.IsDevUser || CurrentBundleVersion.IsDebugBuild, requirement);

        static bool CheckRequirementDateTime(OverrideRequirement requirement)
        {
            if (TryParseTime(requirement.rhs, out var time)) return IsOrderedAsAsked(Now.CompareTo(time), requirement);
            Log.Error(LogCategory, "Failed to parse custom data time");
            return false;
        }

        static bool CheckRequirementSpent(OverrideRequirement requirement) =>
            CheckRequirementGeneralNumber(User.CoreData.TotalRMSpend, requirement);

        static bool CheckRequirementChapter(OverrideRequirement requirement) =>
            CheckRequirementGeneralNumber(User.Narrative.DefaultNarBranch.LastStoryChapter, requirement);

        static bool CheckRequirementMatch3Level(OverrideRequirement requirement) =>
            CheckRequirementGeneralNumber(User.CoreData.Match3Level, requirement);

        static bool CheckRequirementTest(OverrideRequirement requirement) =>
            CheckRequirementGeneralNumber(ParseNumber(requirement.lhs, "Unable to parse int"), requirement);

        static bool CheckRequirementTestBool(OverrideRequirement requirement) =>
            CheckRequirementGeneralBoolean(bool.Parse(requirement.lhs), requirement);

        static bool Matches(string itemId, string subject, bool exactly) =>
            exactly ? itemId == subject : IsItemABVariantOfBundle(itemId, subject);

        /// <summary>A timer without a subject refers to the item that the rule belongs to.</summary>
        static bool IsTimedBy(OverrideRequirement requirement, string itemId) =>
            requirement.lhs.Length == 0 ? itemId == requirement.itemID : Matches(itemId, requirement.lhs, requirement.IsExact);

        static bool CheckSecondsSince(DateTime? since, OverrideRequirement requirement) =>
            CheckRequirementGeneralNumber(since is { } time && time != NotSet ? (int)(Now - time).TotalSeconds : Never, requirement);

        static bool CheckRequirementGeneralNumber(int lhs, OverrideRequirement requirement)
        {
            int rhs = ParseNumber(requirement.rhs, "Unable to parse requirement number");
            return IsOrderedAsAsked(requirement.ApplyLHSIntegerMath(lhs).CompareTo(rhs), requirement);
        }

        static bool CheckRequirementGeneralBoolean(bool result, OverrideRequirement requirement) =>
            (result == requirement.rhs.Equals("true", StringComparison.OrdinalIgnoreCase))
            == AsksForEquality(requirement, "Remote config requirement must use ==, !=, === or !== operators");

        static bool IsOrderedAsAsked(int order, OverrideRequirement requirement) => requirement.op switch
        {
            RequirementOperator.GreaterThan => order > 0,
            RequirementOperator.LessThan => order < 0,
            RequirementOperator.GreaterThanOrEqualTo => order >= 0,
            RequirementOperator.LessThanOrEqualTo => order <= 0,
            RequirementOperator.EqualTo or RequirementOperator.ExactEqualTo => order == 0,
            _ => order != 0,
        };

        static bool AsksForEquality(OverrideRequirement requirement, string ifItAsksForOrder) => requirement.op switch
        {
            RequirementOperator.EqualTo or RequirementOperator.ExactEqualTo => true,
            RequirementOperator.NotEqualTo or RequirementOperator.NotExactEqualTo => false,
            _ => throw new FormatException(ifItAsksForOrder),
        };

        static int ParseNumber(string text, string complaint) =>
            int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : throw new FormatException($"{complaint} {text}");

        static bool TryParseTime(string? text, out DateTime time) => DateTime.TryParse(
            text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out time);

        static RemoteConfigValue? RemoteValue(string key) =>
            Service.Get<IRemoteConfigService>().ConfigValues.TryGetValue(key, out var value) ? value : default(RemoteConfigValue?);
    }
}
