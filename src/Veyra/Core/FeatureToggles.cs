namespace Veyra.Core;

/// <summary>The features that this version has. The server may also decide whether a player sees one.</summary>
public static class FeatureToggles
{
    public static readonly bool SocialFeaturesEnabled = true;
    public static readonly bool SocialLoginEnabled = true;
    public static readonly bool PlayerMaleCharactersEnabled = false;
    public static readonly bool PrewarmRatingEnabled = true;
    public static readonly bool ChapterStarGateEnabled = true;
    public static readonly bool EndlessModeEnabled = true;
    public static readonly bool SuperHardLevelsUIEnabled = true;
    public static readonly bool GoalsEnabled = true;
    public static readonly bool MailboxEnabled = true;
    public static readonly bool ProgressionEventsEnabled = true;
}
