using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Scripts;

namespace Veyra.Server;

// What the rules of the catalogue can ask about.
public partial class ServerService
{
    public sealed partial class CatalogFilterService
    {
        const string Owns = "B_", OwnedFor = "BT_", IsHidden = "BH_";

        /// <summary>What a timer reads that hasn't begun.</summary>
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

        static bool CheckRequirementAB(OverrideRequirement _params) =>
            ((RemoteValue(_params.lhs)?.StringValue ?? "") == _params.rhs)
            == AsksForEquality(_params, "Remote config requirement must use == or != operator");

        static bool CheckRequirementBundle(OverrideRequirement _params) =>
            CheckRequirementGeneralBoolean(Owned.Any(item => Matches(item.ItemId, _params.lhs, _params.IsExact)), _params);

        static bool CheckRequirementBundleAny(OverrideRequirement _params) =>
            CheckRequirementGeneralBoolean(Owned.Any(item => item.ItemClass == "bundle"), _params);

        static bool CheckRequirementBundleTimer(OverrideRequirement _params) =>
            CheckSecondsSince(Owned.FirstOrDefault(item => IsTimedBy(_params, item.ItemId))?.CreationDate, _params);

        static bool CheckRequirementBundleVisibleTimer(OverrideRequirement _params) =>
            CheckSecondsSince(Views.FirstOrDefault(view => IsTimedBy(_params, view.Key)).Value?.lastViewedTime, _params);

        static bool CheckRequirementBundleHidden(OverrideRequirement _params)
        {
            foreach (var item in CatalogItems.Where(item => IsItemABVariantOfBundle(item.ItemId, _params.lhs)))
                ApplyItemOverrides(item, false);
            var found = GetCatalogItem(_params.lhs, _includeAbVariants: !_params.IsExact, _ignoreHidden: true);
            return CheckRequirementGeneralBoolean(found is null, _params);
        }

        static bool CheckRequirementEmbeddedScript(OverrideRequirement _params) =>
            CheckRequirementGeneralBoolean(EmbeddedScriptService.ExecuteCustom<bool>(_params.lhs), _params);

        static bool CheckRequirementStoreFirstVisit(OverrideRequirement _params) =>
            CheckSecondsSince(Views.GetValueOrDefault(StoreViewedItemId)?.lastViewedTime, _params);

        static bool CheckRequirementIsDev(OverrideRequirement _params) =>
            CheckRequirementGeneralBoolean(User.IsDevUser || CurrentBundleVersion.IsDebugBuild, _params);

        static bool CheckRequirementDateTime(OverrideRequirement _params)
        {
            if (TryParseTime(_params.rhs, out var time)) return IsOrderedAsAsked(Now.CompareTo(time), _params);
            Log.Error(LogCategory, "Failed to parse custom data time");
            return false;
        }

        static bool CheckRequirementSpent(OverrideRequirement _params) =>
            CheckRequirementGeneralNumber(User.CoreData.TotalRMSpend, _params);

        static bool CheckRequirementChapter(OverrideRequirement _params) =>
            CheckRequirementGeneralNumber(User.Narrative.DefaultNarBranch.LastStoryChapter, _params);

        static bool CheckRequirementMatch3Level(OverrideRequirement _params) =>
            CheckRequirementGeneralNumber(User.CoreData.Match3Level, _params);

        static bool CheckRequirementTest(OverrideRequirement _params) =>
            CheckRequirementGeneralNumber(ParseNumber(_params.lhs, "Unable to parse int"), _params);

        static bool CheckRequirementTestBool(OverrideRequirement _params) =>
            CheckRequirementGeneralBoolean(bool.Parse(_params.lhs), _params);

        static bool Matches(string _itemId, string _subject, bool _exactly) =>
            _exactly ? _itemId == _subject : IsItemABVariantOfBundle(_itemId, _subject);

        /// <summary>A timer without a subject is about the item whose rule it is.</summary>
        static bool IsTimedBy(OverrideRequirement _params, string _itemId) =>
            _params.lhs.Length == 0 ? _itemId == _params.itemID : Matches(_itemId, _params.lhs, _params.IsExact);

        static bool CheckSecondsSince(DateTime? _time, OverrideRequirement _params) =>
            CheckRequirementGeneralNumber(_time is { } time && time != NotSet ? (int)(Now - time).TotalSeconds : Never, _params);

        static bool CheckRequirementGeneralNumber(int _lhs, OverrideRequirement _params)
        {
            int rhs = ParseNumber(_params.rhs, "Unable to parse requirement number");
            return IsOrderedAsAsked(_params.ApplyLHSIntegerMath(_lhs).CompareTo(rhs), _params);
        }

        static bool CheckRequirementGeneralBoolean(bool _result, OverrideRequirement _params) =>
            (_result == _params.rhs.Equals("true", StringComparison.OrdinalIgnoreCase))
            == AsksForEquality(_params, "Remote config requirement must use ==, !=, === or !== operators");

        static bool IsOrderedAsAsked(int _order, OverrideRequirement _params) => _params.op switch
        {
            RequirementOperator.GreaterThan => _order > 0,
            RequirementOperator.LessThan => _order < 0,
            RequirementOperator.GreaterThanOrEqualTo => _order >= 0,
            RequirementOperator.LessThanOrEqualTo => _order <= 0,
            RequirementOperator.EqualTo or RequirementOperator.ExactEqualTo => _order == 0,
            _ => _order != 0,
        };

        static bool AsksForEquality(OverrideRequirement _params, string _ifItAsksForOrder) => _params.op switch
        {
            RequirementOperator.EqualTo or RequirementOperator.ExactEqualTo => true,
            RequirementOperator.NotEqualTo or RequirementOperator.NotExactEqualTo => false,
            _ => throw new FormatException(_ifItAsksForOrder),
        };

        static int ParseNumber(string _text, string _complaint) =>
            int.TryParse(_text, CultureInfo.InvariantCulture, out int number) ? number : throw new FormatException($"{_complaint} {_text}");

        static bool TryParseTime(string? _text, out DateTime _time) => DateTime.TryParse(
            _text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out _time);

        static RemoteConfigValue? RemoteValue(string _key) =>
            Service.Get<IRemoteConfigService>().ConfigValues.TryGetValue(_key, out var value) ? value : default(RemoteConfigValue?);
    }
}
