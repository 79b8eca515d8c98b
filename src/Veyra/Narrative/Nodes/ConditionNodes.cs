using Larkspur.GameFramework;
using Larkspur.NodeGraphs;
using Veyra.Core;
using Veyra.TaskSystem;

namespace Veyra.StoryScenes;

/// <summary>How a score is compared with the value that a node requires.</summary>
public enum CheckType { EqualTo = 0, LessThanOrEqualTo = 1, GreaterThanOrEqualTo = 2 }

static class Conditions
{
    public static bool Holds(this CheckType check, int score, int wanted) => check switch
    {
        CheckType.EqualTo => score == wanted,
        CheckType.LessThanOrEqualTo => score <= wanted,
        _ => score >= wanted,
    };

    /// <summary>Logs an error if a condition doesn't name what it checks; the condition is then false.</summary>
    public static bool IsSet(this ConditionalNode node, string value, string field, string doubt)
    {
        if (value.Length == 0) EngineLog.Error($"{field} has not been set. {node.GetType().Name} isn't sure {doubt}");
        return value.Length > 0;
    }
}

public sealed class EventFlagConditionalNode : ConditionalNode
{
    public enum CheckType { IsEventActive = 0, IsEventOff = 1 }

    public string eventFlagId = "";
    public CheckType eventFlagCheckType;

    public override bool GetResult() => this.IsSet(eventFlagId, nameof(eventFlagId), "what event to check for")
        && NarrativeController.Instance.EventsController.GetEventStatus(eventFlagId) == (eventFlagCheckType == CheckType.IsEventActive);
}

public sealed class CheckVariableNode : ConditionalNode
{
    public string variable = "", expectedValue = "";

    public override bool GetResult() => SetVariableNode.GetVariable(variable) == expectedValue;
}

/// <summary>Whether the story has given the player an item.</summary>
public sealed class HasItemInInventoryConditionalNode : ConditionalNode
{
    public string itemId = "";
    public int requiredItemsCount = 1;

    public override bool GetResult() => this.IsSet(itemId, nameof(itemId), "what piece of clothing to check for")
        && NarrativeController.Instance.ItemsController.GetItemsCount(itemId) >= requiredItemsCount;
}

/// <summary>Whether the player owns an item of the server's catalogue.</summary>
public sealed class HasStandardItemInInventoryConditionalNode : ConditionalNode
{
    public string itemId = "";
    public int requiredItemsCount = 1;

    public override bool GetResult()
    {
        if (!this.IsSet(itemId, nameof(itemId), "what piece of clothing to check for")) return false;
        if (PlayerStory.User.Inventory is { } inventory)
            return (inventory.Items.FirstOrDefault(item => item.ItemId == itemId)?.Count ?? 0) >= requiredItemsCount;
        EngineLog.Error("Inventory is null!");
        return false;
    }
}

public sealed class RelationshipConditionalNode : ConditionalNode
{
    public string characterId = "";
    public int relationshipPointsToCheck = 1;
    public CheckType relationshipCheckType = CheckType.GreaterThanOrEqualTo;

    public override bool GetResult() => this.IsSet(characterId, nameof(characterId), "who to check relationship with")
        && relationshipCheckType.Holds(NarrativeController.Instance.RelationshipController.GetRelationshipPoints(characterId),
            relationshipPointsToCheck);
}

public sealed class CheckPlayerProfessionalismConditionalNode : ConditionalNode
{
    public int pointsToCheck = 1;
    public CheckType checkType = CheckType.GreaterThanOrEqualTo;

    public override bool GetResult() => checkType.Holds(PlayerStory.Branch.PlayerProfessionalism, pointsToCheck);
}

public sealed class CheckPlayerGenderConditionalNode : ConditionalNode
{
    public string rigType = PlayerFigure.Female;

    public override bool GetResult() => PlayerFigure.Rig == rigType;
}

/// <summary>Always false: the story doesn't track what the player wears.</summary>
public sealed class WearingClothingConditionalNode : ConditionalNode
{
    public string clothingItemId = "";

    public override bool GetResult()
    {
        this.IsSet(clothingItemId, nameof(clothingItemId), "what piece of clothing to check for");
        return false;
    }
}

/// <summary>Whether the player owns everything that the connected decoration task offers.</summary>
public sealed class EnvironmentItemsUnlockedConditionalNode : ConditionalNode
{
    public override bool GetResult()
    {
        if (GetConnectedNode<TaskNode>(ResultPort) is { customisationTask: true } task)
            return task.availableItems.All(item => PlayerStory.User.OwnsItem(item));
        EngineLog.Error("Connected task is not a customisation task!");
        return false;
    }
}

public sealed class ABGroupConditionalNode : ConditionalNode
{
    public string abTag = "";

    public override bool GetResult() => (PlayerStory.RemoteValue("narrative_ab_tags")?.StringValue ?? "")
        .Split(',', StringSplitOptions.RemoveEmptyEntries).Contains(abTag, StringComparer.OrdinalIgnoreCase);
}

public sealed class CheckABTestNode : ConditionalNode
{
    public string remoteConfigKey = "", remoteConfigExpectedValue = "";

    public override bool GetResult() =>
        Service.Get<IRemoteConfigService>().RemoteConfigValueEquals(remoteConfigKey, remoteConfigExpectedValue, false);
}
