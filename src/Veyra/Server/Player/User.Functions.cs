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

    /// <summary>The handler for each key of an answer. Services add their own.</summary>
    public static readonly Dictionary<string, Action<JToken>> CustomUpdaterCallbacks = [];

    /// <summary>Members that only the game changes, in the parts that answers contain: names, settings, and the flags of scenes.</summary>
    static readonly Dictionary<string, string[]> ownMembers = new()
    {
        [SaveKeys.CoreData] = ["FirstName", "LastName", "CR", "PlayTime"],
        [SaveKeys.SecondaryData] = ["completedFTUE", "Match3TapControlScheme"],
        [SaveKeys.GenericData] = ["IntSaveData", "BoolSaveData", "StringSaveData"],
    };

    [ProgramLoad]
    static void Init()
    {
        CustomUpdaterCallbacks.Clear();
        saveSafetyLock = new();
    }

    public async Task<JToken> RunGenericUpdateServerScript(string functionName, Dictionary<string, object?>? args = null,
        CancellationToken cancellationToken = default)
    {
        if (BackendCloudscriptDisabled) return new JObject();
        var answer = await server.ServerScript.ExecuteFunctionAsync(functionName, args, default, cancellationToken);
        foreach (var (key, value) in answer)
        {
            if (key is genericReturnDataKey or errorTypeReturnDataKey) continue;
            if (key == errorReturnDataKey) ShowError($"{value}");
            else if (!CustomUpdaterCallbacks.TryGetValue(key, out var update))
                throw new InvalidOperationException($"Data returned that was not expected: {key}\nCloudscript: {functionName}");
            else if (value is { Type: not JTokenType.Null }) update(value);
        }
        return answer[genericReturnDataKey] ?? answer;
    }

    public async Task<UserCoreData> RunCoreDataUpdateServerScript(string functionName, Dictionary<string, object?>? args = null)
    {
        await RunGenericUpdateServerScript(functionName, args);
        return CoreData;
    }

    public async Task<IInventory> RunInventoryUpdateServerScript(string functionName, Dictionary<string, object?>? args = null)
    {
        await RunGenericUpdateServerScript(functionName, args);
        return KnownInventory;
    }

    public Task<JToken> RunInventoryCoreDataUpdateServerScript(string functionName, Dictionary<string, object?>? args = null) =>
        RunGenericUpdateServerScript(functionName, args);

    public Task RunInventoryGoalsUpdateServerScript(string functionName, Dictionary<string, object?>? args = null) =>
        RunGenericUpdateServerScript(functionName, args);

    public Task RunInventoryAllDataUpdateServerScript(string functionName, Dictionary<string, object?>? args = null) =>
        RunGenericUpdateServerScript(functionName, args);

    public void UpdateUserCoreData(JToken token) => CoreData = Answered<UserCoreData>(SaveKeys.CoreData, token, "core", lenientReader);

    public void UpdateUserSecondaryData(JToken token) =>
        SecondaryData = Answered<UserSecondaryData>(SaveKeys.SecondaryData, token, "secondary");

    public void UpdateNotifictionData(JToken token) =>
        Notifications = Answered<Notifications>(SaveKeys.Notifications, token, "notification");

    public void UpdateCustomisation(JToken token) =>
        Customisation = Answered<Customisation>(SaveKeys.Customisation, token, "customisation");

    public void UpdateGiftedLives(JToken token) => GiftedLives = Answered<GiftedLives>(SaveKeys.GiftedLives, token, "gifted lives");

    public void UpdateGenericData(JToken token) => GenericData = Answered<GenericData>(SaveKeys.GenericData, token, "generic");

    public void UpdateNarrativeData(JToken token) => Narrative = Answered<Narrative>(SaveKeys.Narrative, token, "narrative");

    public void UpdateGoals(JToken token) => ReplaceGoals(Answered<GoalData>(SaveKeys.Goals, token, "goal"));

    /// <summary>Goals listen to the game's events themselves: the old ones have to stop, and the new ones to start.</summary>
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

    /// <summary>Reads a part that the server has sent, and marks it as saved, except for what the game has changed in it.</summary>
    T Answered<T>(string key, JToken token, string kind, JsonSerializer? reader = null) where T : class
    {
        var part = WithOwnChanges(key, token).ToObject<T>(reader ?? plainReader)
            ?? throw new InvalidOperationException(
                $"Failed to parse user {kind} data from the given json: {token.ToString(Formatting.None)}");
        Store.UpdateDataCache(StorageOf(key), key, token, "Cloudscript Update", true);
        return part;
    }

    /// <summary>The server doesn't know these changes yet: their save may be waiting for this very function to finish.</summary>
    JToken WithOwnChanges(string key, JToken answer)
    {
        if (!ownMembers.TryGetValue(key, out string[]? own) || answer is not JObject) return answer;
        var (merged, known) = ((JObject)answer.DeepClone(), Store.GetCachedData(StorageOf(key), key) as JObject);
        var here = (JObject)Snapshot(key);
        foreach (string name in own) KeepChange(merged, here[name], known?[name], name);
        return merged;
    }

    static void KeepChange(JObject merged, JToken? here, JToken? known, string name)
    {
        if (JToken.DeepEquals(here, known)) return;
        if (here is JObject entries && merged[name] is JObject others)
        {
            var before = known as JObject ?? [];
            foreach (string entry in entries.Properties().Concat(before.Properties()).Select(one => one.Name).Distinct().ToList())
                KeepChange(others, entries[entry], before[entry], entry);
        }
        else if (here is null) merged.Remove(name);
        else merged[name] = here;
    }

    static void ShowError(string text) => Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupDefault)
        .SetTitle(FailureTexts.ErrorTitle).SetBodyText(FailureTexts.ErrorBody, [new LocSubstring(text)]).ShowPopup(_clearQueue: true);
}
