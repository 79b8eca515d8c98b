using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using MoonSharp.Interpreter;

namespace Veyra.Scripts;

/// <summary>
/// Runs every signpost and gate without the game, against interfaces that return random values. It does so for many made-up players, to
/// take every branch and find misspelt names before a player does.
/// </summary>
sealed partial class ScriptCheck : IContentCheck
{
    const int Players = 200;

    /// <summary>The gates that code checks.</summary>
    internal static readonly string[] Gates =
    [
        "GoalsEnabled", "GoalsUnlocked", "DailyRewardsEnabled", "PromoPopupsEnabled", "CurrencyHUDAvailable", "SettingsNotifierEnabled",
        "DecorationEnabled", "MailboxEnabled", "CurrencyPackHubButtonsEnabled", "StoreNotifierEnabled", "ClothingNotifierEnabled",
        "SocialNotifierEnabled", "GoalsNotifierEnabled", "DecorationNotifierEnabled", "StylesUnlocked", "ShopUnlocked", "MailboxUnlocked",
        "DecorationUnlocked", "PulseMatch3Button", "NewUpdatePopupEnabled", "ShowMatch3RewardDoubler", "IsMatch3EORPastFTUEPhase",
        "ShowPlayerDuringMatch3EORSequence", "ShouldAutoExitTaskMenu", "PiggyBankEnabled",
    ];

    static readonly int[] numbers = [0, 1, 2, 6, 25, 100_000];

    public IEnumerable<ContentException> Check()
    {
        var locations = ContentCatalogue.FindLocationsAsync(EmbeddedScriptService.Label, typeof(string)).GetAwaiter().GetResult();
        string[] keys = [.. locations.Select(location => location.PrimaryKey)];
        // Tests each variant in place of its script.
        var variants = keys.Select(key => EmbeddedScriptService.VariantRegex.Match(key).Groups[1].Value).Append("").Distinct();
        return [.. variants.SelectMany(variant =>
            Faults(EmbeddedScriptService.PickVariants(keys, [variant]).ToDictionary(key => key, ContentCatalogue.Load<string>)))];
    }

    /// <param name="scripts">Sources by address.</param>
    internal static List<ContentException> Faults(Dictionary<string, string> scripts)
    {
        var chance = new Random(1);
        var runtime = EmbeddedScriptService.NewRuntime(lua => TypeCatalogue.ConcreteTypesOf<IEmbeddedScriptInterface>()
            .ToDictionary(NameOf, type => ScriptBindings.Bind(lua, NameOf(type), type, (method, _) => MakeUp(method, chance))));
        List<ContentException> faults = [];
        foreach (var (key, source) in scripts) Try(() => runtime.Run(EmbeddedScriptService.ChunkName(key), source));
        if (faults.Count > 0) return faults;
        string[] functions = [.. Gates, .. Enum.GetNames<EmbeddedScriptSignpost>()];
        foreach (string name in functions)
        {
            var function = runtime.Globals.Get(name);
            if (function.Type != DataType.Function)
                faults.Add(new($"The game calls {name}, and no script has it. Write: function {name}() … end", "scripts"));
            else Try(() => { for (int player = 0; player < Players; player++) runtime.Call(function); });
        }
        return faults;

        void Try(Action run)
        {
            try { run(); }
            catch (InterpreterException fault) { faults.Add(Locate(ScriptRuntime.Describe(fault), scripts.Keys)); }
        }
    }

    static string NameOf(Type type) => ((IEmbeddedScriptInterface)RuntimeHelpers.GetUninitializedObject(type)).InterfaceName;

    static object? MakeUp(MethodInfo method, Random chance) => method.ReturnType switch
    {
        var type when type == typeof(bool) => chance.Next(2) == 0,
        var type when type == typeof(string) => "",
        { IsEnum: true } type => Enum.GetValues(type).GetValue(chance.Next(Enum.GetValues(type).Length)),
        { IsPrimitive: true } => numbers[chance.Next(numbers.Length)],
        _ => null,
    };

    static ContentException Locate(string fault, IEnumerable<string> keys)
    {
        var parts = PlaceAndFault.Match(fault).Groups;
        return keys.FirstOrDefault(key => EmbeddedScriptService.ChunkName(key) == parts["chunk"].Value) is { } file
            ? new(parts["fault"].Value, file + ".lua", int.Parse(parts["line"].Value))
            : new(fault, "scripts");
    }

    [GeneratedRegex(@"^(?<chunk>[^:]+):\((?<line>\d+),[^)]*\): (?<fault>.*)", RegexOptions.Singleline)]
    private static partial Regex PlaceAndFault { get; }
}
