using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>
/// The settings with which the back end controls the game. They are filled at login and read by all features. Whatever the back
/// end leaves out keeps its value here.
/// </summary>
public sealed class VeyraServerSettings : SettingsAsset
{
    static VeyraServerSettings? published;

    /// <summary>Days between two offers to buy something.</summary>
    public int IAPPromptFrequencyDays = 3;

    public int IAPPromptShowPastLevel = 5;

    /// <summary>The last match-3 level there is.</summary>
    public int MaxMatch3Level = 150;

    /// <summary>The last chapter of the story.</summary>
    public int MaxChapter = 99;

    public bool GenderChoiceEnabled = true;
    public bool ErrorReportingEnabled = true;
    public bool SubscriptionAnalyticsProdMode;

    /// <summary>Enables developer tools, such as the debug console. Off for players.</summary>
    public bool DebugToolsEnabled = true;

    public bool ForceAnalyticsIsDeveloper;

    /// <summary>Sends one error at start-up, to check that errors arrive.</summary>
    public bool SendMobileSdkTestError;

    /// <summary>Factors for prices in coins; a remote value selects one.</summary>
    public float[] SCPurchaseCostModifier = [];

    public LivesSettings LivesSettings = new();
    public Match3Settings Match3Settings = new();
    public EndlessModeSettings EndlessModeSettings = new();
    public ABSettings ABSettings = new();
    public DailyRewardsSettings DailyRewardSettings = new();
    public AdSettings AdSettings = new();
    public PiggyBankSettings PiggyBankSettings = new();
    public PreWarmerSettings PreWarmerSettings = new();
    public NewUpdateSettings NewUpdateSettings = new();
    public EnvironmentSettings EnvironmentSettings = new();
    public GoalSettings GoalSettings = new();
    public NarrativeSettings NarrativeSettings = new();
    public LarkspurEventsSetting LarkspurEventsSetting = new();
    public BackendLoggingSettings BackendLoggingSettings = new();
    public ProgressionEventSettings ProgressionEventSettings = new();
    public SocialSettings SocialSettings = new();
    public ABGroupSettings aBGroupSettings = new();

    /// <exception cref="InvalidOperationException">Nobody has logged in yet.</exception>
    public static VeyraServerSettings Settings =>
        published.OrNull() ?? throw new InvalidOperationException("General settings have not been downloaded.");

    public static bool SettingsLoaded => published != null;

    /// <summary>Replaces the current settings.</summary>
    public static void UpdateSettings(VeyraServerSettings? settings) => published = settings;

    [ProgramLoad]
    static void Init() => published = null;
}

/// <summary>Where the studio collects events of its own.</summary>
public sealed class LarkspurEventsSetting
{
    public bool EventsEnabled;
    public string EndpointUrl = "";
}

/// <summary>What the game announces after an update.</summary>
public sealed class NewUpdateSettings
{
    public LocID UpdateDescLocId = new();
    public string UpdateVersion = "1.0";
}

/// <summary>A gift that shows what credits are good for.</summary>
public sealed class PreWarmerSettings
{
    public int EnabledFromLevel = 45;
    public int PreWarmerCreditsAmount = 500;
}

/// <summary>Which social features are enabled.</summary>
public sealed class SocialSettings
{
    public bool FacebookLoginEnabled, AppleLoginEnabled, MailboxEnabled;
}

/// <summary>Credits that wins save up, which the player can then buy at a good price.</summary>
public sealed class PiggyBankSettings
{
    public int EarnedPerLevel = 50;
    public int MaxCapacity_b = 1500;

    /// <summary>How much it must hold before it can be bought.</summary>
    public int MinPurchasable_b = 1000;

    public int EnabledFromLevel = 5;

    /// <summary>For how many wins after a purchase the next one stays hidden.</summary>
    public int CooldownLevelsCount = 2;
}
