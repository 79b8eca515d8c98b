namespace Backend.Server;

/// <summary>Never refuses a task, or the game would retry for ever: one that is already started, unknown or too expensive passes.</summary>
sealed class StartTask : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        if (args.Json.Text("taskID") is not { } id || !call.Content.Story.Tasks.TryGetValue(id, out var task)) return Parts.Inventory;
        if (StoryProgress.HasStarted(call, id)) return Parts.Inventory;

        int stars = task.IsDecoration || IsFreeAfterGate(call, task, args) ? 0 : task.Cost;
        if (task.IsDecoration ? task.Cost > StoryProgress.Rank(call) : stars > call.Inventory.BalanceOf(Currency.Stars))
        {
            call.Warn($"can't afford the task {id}.");
            return Parts.Inventory;
        }
        call.Inventory.Charge(Currency.Stars, stars);
        StoryProgress.Start(call, id);
        return Parts.Inventory;
    }

    static bool IsFreeAfterGate(Call call, TaskFact task, Arguments args) => task.Place == 0 && args.Json.Long("cost") == 0
        && UnlockChapter.GateIsOn(call) && call.Content.RemoteConfig.IsOn("first_task_free_after_nar_gate");
}

sealed class UnlockChapter : CloudFunction
{
    /// <summary>This chapter has no gate. Its cost in the settings only tells scripts when its first task is affordable.</summary>
    public const int FreeChapter = 1;

    public static bool GateIsOn(Call call) => call.Content.RemoteConfig.IsOn("chapter_stargate_enabled", whenAbsent: true);

    public override Answer Run(Call call, Arguments args)
    {
        int chapter = args.Number("ChapterID");
        if (chapter > call.Core.UnlockedChapter)
        {
            long ahead = (long)chapter - StoryProgress.MainChapter(call.Saves);
            bool exists = chapter < call.Settings.NarrativeSettings.Chapters.Count;
            Require(exists && ahead is 0 or 1, Reason.Locked, $"The story isn't at chapter {chapter}.");
            call.Inventory.Charge(Currency.Stars, LeftOut(call, chapter).Append(chapter).Sum(gate => CostOf(call, gate, args)));
            call.Core.UnlockedChapter = chapter;
        }
        return Parts.CoreData | Parts.Inventory;
    }

    /// <summary>Earlier gates that are still shut, of chapters that weren't begun. Only a modified game leaves any.</summary>
    static IEnumerable<int> LeftOut(Call call, int chapter)
    {
        int first = call.Core.UnlockedChapter + 1;
        return Enumerable.Range(first, chapter - first).Where(gate => !StoryProgress.HasBegun(call, gate));
    }

    static int CostOf(Call call, int chapter, Arguments args)
    {
        var narrative = call.Settings.NarrativeSettings;
        if (chapter == FreeChapter || !GateIsOn(call) || DeveloperSays("ForceFree")) return 0;
        int cost = narrative.Chapters[chapter].UnlockCost;
        bool isReduced = call.Content.RemoteConfig.IsOn("narrative_cost_reduction") || DeveloperSays("ReduceCostEnabled");
        return isReduced ? (int)MathF.Ceiling(narrative.ChapterCostReductionMultiplier * cost) : cost;

        bool DeveloperSays(string name) => call.IsDeveloper && args.OptionalFlag(name);
    }
}

sealed class CompleteTask : CloudFunction
{
    public override bool RemembersRequests => true;

    public override IReadOnlyList<SaveKey> Carries => [SaveKey.Narrative, SaveKey.GenericData];

    public override Answer Run(Call call, Arguments args)
    {
        SaveRules.Merge(call, SaveKey.CoreData, args.Object("coreData").Json);
        StoryProgress.PayProgress(call, args.Objects("rewards"));
        return Parts.CoreData | Parts.Inventory;
    }
}

sealed class ClaimProgressionRewards : CloudFunction
{
    public override bool RemembersRequests => true;

    public override IReadOnlyList<SaveKey> Carries => [SaveKey.Narrative];

    public override Answer Run(Call call, Arguments args)
    {
        StoryProgress.PayProgress(call, args.Objects("rewards"));
        return Parts.CoreData | Parts.Inventory;
    }
}

sealed class ClaimCourtCaseReward : CloudFunction
{
    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        StoryProgress.PayCourt(call, args.Object("reward"), args.OptionalText("caseID"));
        return Parts.CoreData | Parts.Inventory;
    }
}

/// <summary>Pays what a scene grants under a key or, without a key, the present for level 10. Each pays once.</summary>
sealed class ClaimRewards : CloudFunction
{
    const string Present = "level_10_rewards";
    const int PresentLevel = 10;

    public override Answer Run(Call call, Arguments args) =>
        args.OptionalText("claimKey") is { Length: > 0 } key ? ClaimKey(call, key) : ClaimPresent(call, args);

    static Parts ClaimKey(Call call, string key)
    {
        if (!call.Content.Story.RewardKeys.TryGetValue(key, out var fact) || !StoryProgress.WithinReach(call)(fact))
            throw new Refusal(Reason.UnknownReward, $"No scene within reach has the key {key}.");
        if (call.Claims.TryMake($"reward:{key}")) call.Inventory.Grant(fact.Pays);
        call.Saves.Open(SaveKey.GenericData).Json.Child("BoolSaveData")[key] = true;
        return Parts.GenericData | Parts.Inventory;
    }

    static Parts ClaimPresent(Call call, Arguments args)
    {
        bool isPresent = args.Objects("rewards").ConvertAll(Reward.From) is [{ Id: Present }];
        Require(isPresent && call.Core.Match3Level >= PresentLevel, Reason.UnknownReward, "This reward needs a key.");
        if (call.Claims.TryMake($"reward:{Present}")) call.Inventory.Grant(Present);
        return Parts.Inventory;
    }
}

/// <summary>Pays for an answer in a scene, or for an apartment.</summary>
sealed class PurchasePremiumChoice : CloudFunction
{
    public override bool RemembersRequests => true;

    public override IReadOnlyList<SaveKey> Carries => [SaveKey.Narrative, SaveKey.GenericData];

    public static string ClaimOf(Apartment apartment) => $"apartment:{apartment.ApartmentType}";

    public override Answer Run(Call call, Arguments args)
    {
        if (args.Flag("isApartmentPurchase")) TakeApartment(call, args);
        else PayForAnswer(call, args);
        return Parts.Inventory;
    }

    /// <summary>The call doesn't say which answer it buys, so the server trusts the game on the price.</summary>
    static void PayForAnswer(Call call, Arguments args)
    {
        string code = args.Text("currencyCode");
        Require(Currency.IsKnown(code), Reason.InvalidArgument, $"There is no currency {code}.");
        call.Inventory.Charge(code, args.Number("cost"));
    }

    static void TakeApartment(Call call, Arguments args)
    {
        var (type, rooms) = ((ApartmentType)args.SignedNumber("apartmentID"), call.Settings.EnvironmentSettings);
        var apartment = rooms.ApartmentsSettings.Find(one => one.ApartmentType == type)
            ?? throw new Refusal(Reason.UnknownItem, $"There is no apartment {type}.");
        if (call.Claims.TryMake(ClaimOf(apartment))) call.Inventory.Charge(Currency.Credits, apartment.Cost);
        foreach (string item in apartment.DefaultItems) call.Inventory.Grant(item);

        if (!args.Has("customizationData")) return;
        var (sent, stored) = (args.Object("customizationData"), call.Saves.Open(SaveKey.Customisation).Json);
        foreach (string map in rooms.RoomsSettings.Select(room => room.SavedMap).Where(sent.Has)) stored[map] = sent.Object(map).Json;
    }
}

/// <summary>Grants furniture that is free or comes with the player's apartments. Runs at start-up, and skips the rest.</summary>
sealed class GrantMissingEnvironmentItems : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        var taken = call.Settings.EnvironmentSettings.ApartmentsSettings.Where(one => call.Claims.Has(PurchasePremiumChoice.ClaimOf(one)));
        var included = taken.SelectMany(apartment => apartment.DefaultItems).ToHashSet();
        foreach (string id in args.Texts("missingItems"))
        {
            if (call.Content.Catalogue.Find(id) is not { ItemClass: RoomFiles.ItemClass } piece) continue;
            if (included.Contains(id) || (piece.VirtualCurrencyPrices ?? []).Values.All(price => price == 0)) call.Inventory.Grant(id);
        }
        return Parts.Inventory;
    }
}
