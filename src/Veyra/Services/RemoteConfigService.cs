using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Versioning;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Services;
using static Veyra.Core.ABGroupSettings;

namespace Veyra.Server;

/// <summary>Fetches the server's switches and numbers once, at the start, and applies a developer's A/B groups on top.</summary>
[DependsOn(typeof(IAnalyticsInitService), typeof(PushMessagingService), typeof(ServerService))]
public sealed class RemoteConfigService : IServiceAsync, IRemoteConfigService
{
    /// <summary>The preference that names A/B groups in a debug build, in place of the developer's record.</summary>
    public const string SaveCustomGroupKey = "__ABTestCustomGroup";

    const string SplitTestKey = "split_test_name";

    /// <summary>Gives a new player's properties time to reach whoever chooses values by them.</summary>
    const float SecondsForProperties = 0.25f;

    /// <summary>What an A/B group starts from in a debug build, whatever the server says.</summary>
    static readonly (string Key, RemoteConfigValue Value)[] debugDefaults =
    [
        ("daily_gift_rv_available", true), ("hub_layout_variant", 1), ("match3_difficulty_modifier", 0),
        ("popup_queue_cooldown_time_mins", 20), ("store_layout_variant", 1), ("lto_enabled", true), ("win_streak_bonus_enabled", true),
        ("currency_pack_variants", false), ("environment_items_variant", "b"), ("level_reward_modifier", 0), ("piggy_bank_enabled", true),
        ("prewarmer_enabled", false), ("endless_mode_enabled", false), ("chapter_stargate_enabled", false),
        ("sc_purchasable_price_modifier_index", 0), ("interstitial_ads_level_cooldown_variant", "Control"),
        ("interstitial_ads_enabled", false), ("interstitial_ads_level_cooldown", -1), ("match3_reward_doubler_enabled", true),
        ("starter_pack_iap_variant", "a"), ("double_hc_on_first_purchase", false), ("lto_price_segmentation_enabled", false),
        ("goals_enabled", false), ("narrative_dialogue_variant", "a"), ("first_task_free_after_nar_gate", true),
        ("match3_turn_counts_variant_4", ""), ("enable_customisation_reputation", true), ("narrative_cost_reduction", false),
        ("force_users_match3_after_prologue", false), ("narrative_chapter_variant_3", ""), ("embedded_script_variants", ""),
        ("ftue_sections_variant", ""), ("match3_special_rewards", false), ("progression_event_start_standard_early", false),
        ("enable_match3_narrative_character", false), ("narrative_ab_tags", "cheaper-choices"),
    ];

    public string EssentialsLoadingMessage => "Loading Remote Config";
    public string FinalLoadingMessage => "";

    public Dictionary<string, RemoteConfigValue> ConfigValues { get; } = [];

    public IReadOnlyList<string> SplitTestGroups { get; private set; } = [];

    public string? CurrentOverrideGroupName { get; private set; }

    public async Task InitEssentials()
    {
        if (ServerService.User.IsNewUser) await SetInitialUserProperties();
        if (!await Fetch()) return;
        ApplyDevABGroupOverride();
        var server = Service.Get<ServerService>();
        AnalyticsManager.SetUserProperty(SplitTestKey, ConfigValues.GetValueOrDefault(SplitTestKey).StringValue);
        bool isDeveloper = VeyraServerSettings.Settings.ForceAnalyticsIsDeveloper || ServerService.User.IsDevUser;
        AnalyticsManager.SetUserProperty("isDeveloper", isDeveloper.ToString());
        AnalyticsManager.SetUserProperty("facebookConnected", server.SocialLinkedAccountLoggedIn.ToString());
        AnalyticsManager.SetUserProperty("appleConnected", server.AppleLinkedAccountLoggedIn.ToString());
        var testNames = ConfigValues.Where(entry => entry.Key.Contains(SplitTestKey)).Select(entry => entry.Value.ToString());
        AnalyticsManager.SplitTestNames = SplitTestGroups = [.. testNames.Where(name => !string.IsNullOrWhiteSpace(name))];
    }

    public Task InitFinal() => Task.CompletedTask;

    public bool RemoteConfigValueEquals<T>(string key, T requiredValue, bool defaultState) =>
        !ConfigValues.TryGetValue(key, out var value) ? defaultState : requiredValue switch
        {
            string text => value.ToString() == text,
            bool truth => value.BooleanValue == truth,
            _ => throw new NotSupportedException($"Type is not supported {typeof(T).Name}"),
        };

    public void SetRemoteConfigValue(string key, RemoteConfigValue value) => ConfigValues[key] = value;

    public void LoadDebugDefaultConfigValues()
    {
        ConfigValues.Clear();
        foreach (var (key, value) in debugDefaults) ConfigValues[key] = value;
    }

    public void OverrideABGroup(ABGroup group, bool resetConfig, bool saveGroup)
    {
        if (resetConfig) LoadDebugDefaultConfigValues();
        foreach (var parameter in group.Parameters)
        {
            if (string.IsNullOrEmpty(parameter.Value))
                Report($"Override AB {parameter.Key} value is empty for override group {group.Name}");
            else if (string.IsNullOrEmpty(parameter.Key)) Report($"Override AB parameter key is empty for override group {group.Name}");
            else ConfigValues[parameter.Key] = parameter.Value;
        }
        if (saveGroup) Preferences.SetText(SaveCustomGroupKey, group.Name);
        CurrentOverrideGroupName = group.Name;
    }

    /// <summary>Applies the groups that a developer has named, up to the first that doesn't exist.</summary>
    internal void ApplyDevABGroupOverride()
    {
        string custom = CurrentBundleVersion.IsDebugBuild ? Preferences.GetText(SaveCustomGroupKey) : "";
        string names = custom.Length > 0 ? custom : ServerService.User.DevData.ABGroup ?? "";
        if (names.Length == 0) return;
        foreach (var (index, name) in names.Split(',', StringSplitOptions.TrimEntries).Index())
        {
            var known = VeyraServerSettings.Settings.aBGroupSettings.ABGroups;
            if (known.Find(group => group.Name.Trim().Equals(name, StringComparison.OrdinalIgnoreCase)) is not { } found) return;
            var namesTest = found.Parameters.ToLookup(value => value.Key?.StartsWith(SplitTestKey, StringComparison.Ordinal) == true);
            string testName = namesTest[true].FirstOrDefault().Value ?? "test_split_test";
            var test = new ABGroup.GroupParameter { Key = $"{SplitTestKey}_{index + 1}", Value = testName };
            var numbered = new ABGroup { Name = found.Name, Parameters = [.. namesTest[false], test] };
            OverrideABGroup(numbered, index == 0 && CurrentBundleVersion.IsDebugBuild, false);
        }
    }

    /// <summary>From 0 to 99, and always the same for one player.</summary>
    internal static long RandomNumberOf(string playerId) => Math.Abs((long)TextHash.Of(playerId)) % 100;

    static async Task SetInitialUserProperties()
    {
        var account = ServerService.User.UserData;
        string created = $"{(long)(account.Created - DateTime.UnixEpoch).TotalMilliseconds}";
        AnalyticsManager.SetUserProperty("custom_first_open_a", created);
        AnalyticsManager.SetUserProperty("custom_first_open_b", created);
        AnalyticsManager.SetUserProperty("custom_random_number", $"{RandomNumberOf(account.UserMasterId)}");
        await Wait.UnscaledSeconds(SecondsForProperties);
    }

    /// <summary>The game starts even without values: every reader knows what a missing one means.</summary>
    async Task<bool> Fetch()
    {
        try
        {
            var answer = await BackendServerAdapter.ClientAPI.GetRemoteConfigAsync();
            if (!answer.Succeeded) Report($"Failed to fetch remote config: Failure - {answer.Error}");
            else if (answer.Result.Data.Count == 0) Report("Failed to fetch remote config, no values retrieved");
            else foreach (var (key, value) in answer.Result.Data) ConfigValues[key] = value;
        }
        catch (Exception error) when (error is not OperationCanceledException) { Report(error.ToString()); }
        return ConfigValues.Count > 0;
    }

    static void Report(string fault) => Log.Error(nameof(RemoteConfigService), fault);
}
