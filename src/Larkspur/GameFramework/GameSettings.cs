using System.Text.RegularExpressions;
using Engine;

namespace Larkspur.GameFramework;

/// <summary>How the framework starts this game. The framework's template refers to it.</summary>
public sealed class GameSettings : SettingsAsset
{
    /// <summary>
    /// Starts component services in the order of <see cref="ServiceAssets"/>, then <see cref="ServiceTemplates"/>; all others follow.
    /// </summary>
    public bool MatchTemplateOrderForInitialisation;

    /// <summary>Templates that carry component services.</summary>
    public List<SceneObject?> ServiceTemplates = [];

    /// <summary>Component services whose template is loaded when the services start.</summary>
    public List<AssetService> ServiceAssets = [];

    /// <summary>Assemblies whose services and state machine builders are left out.</summary>
    public List<ExcludeAssembly> ExcludeAssemblies = [];

    /// <summary>Has no effect: this engine shows no splash screen of its own.</summary>
    public bool WaitForEngineSplashScreen;

    /// <summary>Writes a timeline of the start-up to the data folder, for Chromium's trace viewer.</summary>
    public bool OutputChromeTraceJsonDump;

    /// <summary>Shows the current state of the game in the corner of the screen.</summary>
    public bool DrawDebugFSMData;

    /// <summary>Logs every step of the state machines.</summary>
    public bool FSMVerboseLogging;

    public LogLevel FrameworkBootstrapperLogging;

    /// <summary>In debug builds, the loading screen shows only the messages of loading-screen services.</summary>
    public bool ShowFinalLoadingMessagesOnDev;

    /// <summary>In release builds, the loading screen shows only the messages of loading-screen services.</summary>
    public bool ShowFinalLoadingMessagesOnProd;

    public int TargetFrameRate = 60;
    public bool ShouldDownRes;
    public int DownResModifier = 1;

    /// <summary>A component service and the address of its template.</summary>
    public sealed class AssetService
    {
        public AssetReference<SceneObject>? ServiceTemplateAsset;
        public ServiceType ServiceType;
    }

    /// <summary>An assembly, by name (case-insensitive) or by a regular expression found in the name.</summary>
    public sealed class ExcludeAssembly
    {
        public string Name = "";
        public bool UseRegex;
        Regex? nameRegex;

        public bool IsMatch(string _assemblyName)
        {
            if (!UseRegex) return string.Equals(_assemblyName, Name, StringComparison.OrdinalIgnoreCase);
            nameRegex ??= new(Name, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
            return nameRegex.IsMatch(_assemblyName);
        }
    }
}

/// <summary>How much a part of the framework logs.</summary>
public enum LogLevel { None, ErrorOnly, Standard, Verbose }
