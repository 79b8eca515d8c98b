using System.Text.RegularExpressions;
using Larkspur.GameFramework;
using Larkspur.Logging;
using MoonSharp.Interpreter;
using Veyra.Core;
using Veyra.Framework;
using Veyra.Server;

namespace Veyra.Scripts;

/// <summary>
/// Runs the Lua functions that decide how the game unlocks: signposts decide what happens next, and gates what is shown. A missing or
/// failing function is reported, and counts as no.
/// </summary>
[DependsOn(typeof(PreDownloadAssetsService), typeof(IRemoteConfigService), typeof(PlayerSessionService))]
public sealed partial class EmbeddedScriptService : IServiceAsync, IRegisterEmbeddedScriptInterface
{
    internal const string Label = "EmbeddedScript";

    const string Prefix = "lua_";

    /// <summary>The enums that scripts can use, as in <c>FTUESectionId.Goals</c>.</summary>
    internal static readonly Type[] Enumerations =
        [typeof(EmbeddedScriptResponse), typeof(FTUESectionId), typeof(PrimaryFTUESectionId), typeof(StatusOfChapter)];

    readonly OrderedDictionary<string, string> embeddedScripts = [];
    readonly List<IEmbeddedScriptInterface> embeddedScriptInterfaces = [];
    bool hasAskedServices;
    ScriptRuntime? script;

    public string EssentialsLoadingMessage => "Loading Lua scripts";
    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces =>
        [
            new UserDataEmbeddedScriptInterface(), new FSMEmbeddedScriptInterface(),
            new SocialEmbeddedScriptInterface(), new UtilitiesEmbeddedScriptInterface(),
        ];

    internal ScriptRuntime Runtime => script ??= Build();

    public static EmbeddedScriptResponse TriggerSignpost(EmbeddedScriptSignpost signpost) =>
        Service.Get<EmbeddedScriptService>().ExecuteScript(signpost.ToString());

    /// <inheritdoc cref="ExecuteScript{T}"/>
    public static T? ExecuteCustom<T>(string scriptId) => Service.Get<EmbeddedScriptService>().ExecuteScript<T>(scriptId);

    /// <inheritdoc cref="ExecuteScript{T, T2}"/>
    public static (T?, T2?) ExecuteCustom<T, T2>(string scriptId) => Service.Get<EmbeddedScriptService>().ExecuteScript<T, T2>(scriptId);

    public Task InitEssentials() => ReLoadAllEmbeddedScripts();

    /// <summary>Builds the runtime here, behind the loading screen, unless it was needed earlier.</summary>
    public Task InitFinal()
    {
        script ??= Build();
        return Task.CompletedTask;
    }

    /// <summary>Adds an interface. This discards the runtime, and with it the values of the scripts' variables.</summary>
    public void RegisterEmbeddedScriptInterface(IEmbeddedScriptInterface api)
    {
        ArgumentNullException.ThrowIfNull(api);
        embeddedScriptInterfaces.Add(api);
        script = null;
    }

    public async Task ReLoadAllEmbeddedScripts()
    {
        var locations = await ContentCatalogue.FindLocationsAsync(Label, typeof(string));
        string variants = Service.Get<IRemoteConfigService>().ConfigValues.GetValueOrDefault("embedded_script_variants").ToString();
        string[] keys = [.. PickVariants(locations.Select(location => location.PrimaryKey), variants.Split(','))];
        string[] sources = await Task.WhenAll(keys.Select(key => VeyraAssets.LoadAssetAsync<string>(key)));
        embeddedScripts.Clear();
        foreach (var (key, source) in keys.Zip(sources)) embeddedScripts[ChunkName(key)] = source;
        if (embeddedScripts.Count == 0) Log.Error(nameof(EmbeddedScriptService), "Failed to load any lua scripts");
        script = null;
    }

    public EmbeddedScriptResponse ExecuteScript(string scriptId) =>
        Call(scriptId, result => Convert<EmbeddedScriptResponse>(result.ToScalar()), EmbeddedScriptResponse.Failure);

    /// <summary>The function's result; false, 0 or null if it returns nothing.</summary>
    public T? ExecuteScript<T>(string scriptId) => Call(scriptId, result => Convert<T>(result.ToScalar()));

    /// <summary>The two values that the function returns.</summary>
    public (T?, T2?) ExecuteScript<T, T2>(string scriptId) =>
        Call(scriptId, result => result.Tuple is [var first, var second, ..] ? (Convert<T>(first), Convert<T2>(second)) : default);

    /// <summary>For each script, its first active variant, or else the script itself.</summary>
    internal static IEnumerable<string> PickVariants(IEnumerable<string> keys, string[] activeVariants) =>
        keys.GroupBy(key => VariantRegex.Replace(key, ""))
            .Select(group => group.FirstOrDefault(key =>
                VariantRegex.Matches(key) is [var found, ..] && activeVariants.Contains(found.Groups[1].Value))
                ?? group.FirstOrDefault(key => !VariantRegex.IsMatch(key)))
            .OfType<string>();

    internal static string ChunkName(string key)
    {
        string name = key[(key.LastIndexOf('/') + 1)..];
        return name.StartsWith(Prefix, StringComparison.Ordinal) ? name : Prefix + name;
    }

    /// <summary>Creates a runtime with the game's interfaces and enums, but no scripts yet.</summary>
    internal static ScriptRuntime NewRuntime(Func<Script, Dictionary<string, DynValue>> bindInterfaces)
    {
        var runtime = new ScriptRuntime();
        var lua = runtime.Globals.OwnerScript;
        runtime.Globals["api"] = ScriptBindings.Constants(lua, "api", bindInterfaces(lua));
        foreach (var type in Enumerations) runtime.Globals[type.Name] = ScriptBindings.BindEnumeration(lua, type);
        return runtime;
    }

    static T? Convert<T>(DynValue value) => value.IsNil() ? default : (T?)ScriptBindings.FromScript(value, typeof(T));

    /// <param name="convert">If this fails, so does the script.</param>
    T? Call<T>(string scriptId, Func<DynValue, T> convert, T? failure = default)
    {
        var runtime = Runtime;
        var function = runtime.Globals.Get(scriptId);
        try
        {
            if (function.Type == DataType.Function) return convert(runtime.Call(function));
            EngineLog.Error($"Embedded script '{scriptId}' error: no script defines a function of this name");
        }
        catch (InterpreterException fault)
        {
            EngineLog.Error($"Interpreter error in embedded script '{scriptId}': {ScriptRuntime.Describe(fault)}");
        }
        catch (Exception error) { EngineLog.Error($"Embedded script '{scriptId}' error: {error}"); }
        return failure;
    }

    ScriptRuntime Build()
    {
        if (!hasAskedServices)
            embeddedScriptInterfaces.InsertRange(0,
                Service.GetAll<IRegisterEmbeddedScriptInterface>().SelectMany(s => s.EmbeddedScriptInterfaces));
        hasAskedServices = true;
        var runtime = NewRuntime(lua => embeddedScriptInterfaces.GroupBy(offered => offered.InterfaceName)
            .ToDictionary(named => named.Key, named => ScriptBindings.Bind(lua, named.Last())));
        foreach (var (name, source) in embeddedScripts)
        {
            // A faulty script doesn't stop the others.
            try { runtime.Run(name, source); }
            catch (InterpreterException fault) { EngineLog.Error($"Lua interpreter error: {ScriptRuntime.Describe(fault)}"); }
            catch (Exception error) { EngineLog.Error($"Lua interpreter error: {name}: {error}"); }
        }
        return runtime;
    }

    [GeneratedRegex("_variant_(.+)")]
    internal static partial Regex VariantRegex { get; }
}
