using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.DailyGoals;

namespace Veyra.Server;

// Cloud functions: each key of an answer replaces one part of the record.
public sealed partial class User
{
    public const string genericReturnDataKey = "returnData", errorReturnDataKey = "errorString", errorTypeReturnDataKey = "errorType";

    /// <summary>Who takes each key of an answer. Services add those of their own.</summary>
    public static readonly Dictionary<string, Action<JToken>> CustomUpdaterCallbacks = [];

    [ProgramLoad]
    static void Init()
    {
        CustomUpdaterCallbacks.Clear();
        saveSafetyLock = new();
    }

    public async Task<JToken> RunGenericUpdateServerScript(string _functionName, Dictionary<string, object?>? _args = null,
        CancellationToken _cancellationToken = default)
    {
        if (BackendCloudscriptDisabled) return new JObject();
        var answer = await server.ServerScript.ExecuteFunctionAsync(_functionName, _args, default, _cancellationToken);
        foreach (var (key, value) in answer)
        {
            if (key is genericReturnDataKey or errorTypeReturnDataKey) continue;
            if (key == errorReturnDataKey) ShowError($"{value}");
            else if (!CustomUpdaterCallbacks.TryGetValue(key, out var update))
                throw new InvalidOperationException($"Data returned that was not expected: {key}\nCloudscript: {_functionName}");
            else if (value is { Type: not JTokenType.Null }) update(value);
        }
        return answer[genericReturnDataKey] ?? answer;
    }

    public async Task<UserCoreData> RunCoreDataUpdateServerScript(string _functionName, Dictionary<string, object?>? _args = null)
    {
        await RunGenericUpdateServerScript(_functionName, _args);
        return CoreData;
    }

    public async Task<IInventory> RunInventoryUpdateServerScript(string _functionName, Dictionary<string, object?>? _args = null)
    {
        await RunGenericUpdateServerScript(_functionName, _args);
        return KnownInventory;
    }

    public Task<JToken> RunInventoryCoreDataUpdateServerScript(string _functionName, Dictionary<string, object?>? _args = null) =>
        RunGenericUpdateServerScript(_functionName, _args);

    public Task RunInventoryGoalsUpdateServerScript(string _functionName, Dictionary<string, object?>? _args = null) =>
        RunGenericUpdateServerScript(_functionName, _args);

    public Task RunInventoryAllDataUpdateServerScript(string _functionName, Dictionary<string, object?>? _args = null) =>
        RunGenericUpdateServerScript(_functionName, _args);

    public void UpdateUserCoreData(JToken _token) => CoreData = Answered<UserCoreData>(SaveKeys.CoreData, _token, "core", lenientReader);

    public void UpdateUserSecondaryData(JToken _token) =>
        SecondaryData = Answered<UserSecondaryData>(SaveKeys.SecondaryData, _token, "secondary");

    public void UpdateNotifictionData(JToken _token) =>
        Notifications = Answered<Notifications>(SaveKeys.Notifications, _token, "notification");

    public void UpdateCustomisation(JToken _token) =>
        Customisation = Answered<Customisation>(SaveKeys.Customisation, _token, "customisation");

    public void UpdateGiftedLives(JToken _token) => GiftedLives = Answered<GiftedLives>(SaveKeys.GiftedLives, _token, "gifted lives");

    public void UpdateGenericData(JToken _token) => GenericData = Answered<GenericData>(SaveKeys.GenericData, _token, "generic");

    public void UpdateNarrativeData(JToken _token) => Narrative = Answered<Narrative>(SaveKeys.Narrative, _token, "narrative");

    public void UpdateGoals(JToken _token) => ReplaceGoals(Answered<GoalData>(SaveKeys.Goals, _token, "goal"));

    /// <summary>Goals count the game's events themselves: the old ones have to stop, and the new ones to begin.</summary>
    void ReplaceGoals(GoalData goals)
    {
        var service = Service.TryGet<GoalService>();
        service?.ClearGoalEventListeners();
        Goals = goals;
        service?.RefreshLocalGoalData();
    }

    void TakeAnswers()
    {
        var callbacks = CustomUpdaterCallbacks;
        callbacks["coreData"] = UpdateUserCoreData;
        callbacks["inventory"] = token => ReplaceInventory(server.Inventory.ParseInventory(token));
        callbacks["currencyInventory"] = UpdateBalances;
        callbacks["customisationData"] = UpdateCustomisation;
        callbacks["secondaryData"] = UpdateUserSecondaryData;
        callbacks["notificationData"] = UpdateNotifictionData;
        callbacks["goalData"] = UpdateGoals;
        callbacks["inventoryChanges"] = UpdateInventoryChanges;
        callbacks["giftedLives"] = UpdateGiftedLives;
        callbacks["genericData"] = UpdateGenericData;
        callbacks["narrativeData"] = UpdateNarrativeData;
    }

    /// <summary>Reads a part that the server has sent, and notes that it needs no saving.</summary>
    T Answered<T>(string key, JToken token, string kind, JsonSerializer? reader = null) where T : class
    {
        var part = token.ToObject<T>(reader ?? plainReader)
            ?? throw new InvalidOperationException(
                $"Failed to parse user {kind} data from the given json: {token.ToString(Formatting.None)}");
        Store.UpdateDataCache(StorageOf(key), key, token, "Cloudscript Update", true);
        return part;
    }

    static void ShowError(string text) => Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupDefault)
        .SetTitle(FailureTexts.ErrorTitle).SetBodyText(FailureTexts.ErrorBody, [new LocSubstring(text)]).ShowPopup(_clearQueue: true);
}
