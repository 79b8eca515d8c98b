using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;
using Veyra.Utilities;

namespace Veyra.StoryScenes;

// Nodes that change the state of the story. They write to the player's record, which is saved when the task is completed.

public sealed class SetEventFlagNode : NarrativeNodeBase
{
    public bool toggleEventFlagOn = true;
    public string eventFlagId = "";

    public void ApplyEventFlagChange()
    {
        if (eventFlagId.Length > 0) NarrativeController.Instance.EventsController.SetEventStatus(eventFlagId, toggleEventFlagOn);
    }

    public override void ResolveNode() => ApplyEventFlagChange();
}

public sealed class SetVariableNode : NarrativeNodeBase
{
    public string VariableName = "", Value = "";

    public override bool RequiresScreenHandler => false;

    public static string GetSaveVariableName(string name) => "NarrVar_" + name;

    public static void SetVariable(string name, string value) => SaveData.SetString(GetSaveVariableName(name), value);

    public static string GetVariable(string name) => SaveData.GetString(GetSaveVariableName(name), "<Unknown Variable>");

    public override void ResolveNode() => SetVariable(VariableName, Value);
}

public sealed class ModifyRelationshipNode : NarrativeNodeBase
{
    public string characterId = "";
    public int relationshipPoints = 1;

    public override void ResolveNode() =>
        NarrativeController.Instance.RelationshipController.IncrementRelationshipPoints(characterId, relationshipPoints);
}

public sealed class ModifyPlayerProfessionalismScoreNode : NarrativeNodeBase
{
    public enum ScoreModifierType { ModifyScore = 0, SetScore = 1 }

    public ScoreModifierType scoreModifierType;
    public int value;

    public override void ResolveNode()
    {
        var branch = PlayerStory.Branch;
        branch.PlayerProfessionalism =
            Math.Max(0, scoreModifierType == ScoreModifierType.SetScore ? value : branch.PlayerProfessionalism + value);
    }
}

public sealed class AddOrRemoveItemNode : NarrativeNodeBase
{
    public enum AddOrRemoveItem { Add = 0, Remove = 1 }

    public string itemType = NarrativeItemsDatabaseOverride.ClothingItemType, itemId = "";
    public AddOrRemoveItem addOrRemove;
    public int numberOfItemsToModify = 1;
    public NarrativeLocHandler itemsChangedLocHandler = NarrativeLocHandler.Written(), bottomTextLocHandler = NarrativeLocHandler.Written();

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers() => new() { [""] = itemsChangedLocHandler };

    public override void ResolveNode()
    {
        var items = NarrativeController.Instance.ItemsController;
        if (addOrRemove == AddOrRemoveItem.Add) items.AddItem(itemId, numberOfItemsToModify);
        else items.RemoveItem(itemId, numberOfItemsToModify);
    }
}

public sealed class EndNarrativeEvent : NarrativeNodeBase
{
    public string narrativeEventType = nameof(NarrativeStoryEvents.Bedtime);

    /// <summary>Players leave the court even if they skip the trial.</summary>
    public override NodeExecutionRequirement NodeExecutionRequirement => NodeExecutionRequirement.Essential;

    public override void ResolveNode() => Service.Get<NarrativeTrackingService>().SetNarrativeEventStatus(narrativeEventType, false);
}

public sealed class UnlockApartmentNode : NarrativeNodeBase
{
    public EnvironmentSettings.ApartmentType UnlockApartmentType = EnvironmentSettings.ApartmentType.None;

    public override bool RequiresScreenHandler => false;

    public override void ResolveNode() => SaveData.SetBool($"AprtUnlocked_{(int)UnlockApartmentType}", true);
}

public sealed class UnlockEnvironmentCustomisationNode : NarrativeNodeBase
{
    public string UnlockEnvironmentId = "";

    public override void ResolveNode()
    {
        if (!string.IsNullOrWhiteSpace(UnlockEnvironmentId)) SaveData.SetBool("EnvUnlocked_" + UnlockEnvironmentId, true);
    }
}

public sealed class GoToNextChapterNode : NarrativeNodeBase
{
    public override bool RequiresScreenHandler => false;

    public override void ResolveNode() => PlayerStory.Narrative.ProgressToNextStoryChapter();
}

/// <summary>Shows rewards and has the server pay them, once for each identifier.</summary>
public sealed class GrantRewardsNode : NarrativeNodeBase
{
    public RewardsContainer Rewards = new();
    public string Identifier = "";

    /// <summary>Garments for both figures, since the player may change theirs later.</summary>
    public Reward[] styleItems = [];

    /// <summary>The flag that the server sets in the player's generic data once it has paid.</summary>
    public string ClaimKey => "GRw_" + Identifier;

    public override bool RequiresScreenHandler => false;

    /// <summary>The rewards as they are shown.</summary>
    public List<Reward> ListRewards()
    {
        Reward[] money = [Rewards.premiumCurrencyReward.itemInfo, Rewards.cashReward.itemInfo];
        return [.. money.Where(reward => reward.Amount > 0), .. Rewards.match3BoosterRewards.Select(booster => booster.itemInfo),
            .. styleItems];
    }

    /// <summary>The rewards as the server knows them.</summary>
    public List<Reward> ListClaims() => ListRewards().ConvertAll(reward => reward.Type == RewardType.CharacterStyle
        ? new() { Type = reward.Type, Id = reward.BackendID, BackendID = reward.BackendID, Amount = 1, Premium = reward.Premium }
        : reward);

    public override async Task ResolveNodeAsync()
    {
        if (Identifier.Length == 0) throw new InvalidOperationException("Missing identifier on GrantRewardsNode!");
        if (SaveData.GetBool(ClaimKey, false)) return;
        EventManager.Fire(this, new ShowRewards { rewards = ListRewards() });
        foreach (var (handler, _) in NarrativeController.Instance.CurrentScreenHandlers) handler.Exit();
        await Service.Get<IProgressionSystemService>().ClaimRewardsGeneric("Narrative Node Grant Rewards", false, ListClaims(), ClaimKey);
        await Service.Get<UIPanelService>().WaitPanelDisabled(UIPanelIds.TaskCompletedRewards);
    }
}
