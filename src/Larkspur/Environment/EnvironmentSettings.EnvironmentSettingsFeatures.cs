namespace Larkspur.Environment;

public sealed partial class EnvironmentSettings
{
    [FeatureDefineOptions("The collection of features that can be enabled for processing Environment Settings")]
    public enum EnvironmentSettingsFeatures
    {
        [FeatureSymbolDefinition("LK_ENV_USE_COMP", "The environment settings should be compressed for the final build")]
        CompressForBuild = 0,

        [FeatureSymbolDefinition("LK_ENV_USE_ENC", "The environment settings should be encrypted for the final build")]
        EncryptForBuild = 1,
    }
}
