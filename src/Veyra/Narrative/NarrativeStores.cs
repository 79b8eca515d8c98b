using Veyra.Server;

namespace Veyra.StoryScenes;

/// <summary>Keeps the items that the story has given to the player.</summary>
public abstract class NarrativeItemsController : Component
{
    public abstract bool HasItem(string itemId);
    public abstract int GetItemsCount(string itemId);
    public abstract void SetItemsCount(string itemId, int itemsCount);
    public abstract void AddItem(string itemId, int itemsToAddCount);
    public abstract void RemoveItem(string itemId, int itemsToRemoveCount);
}

/// <summary>Keeps the story's flags.</summary>
public abstract class NarrativeEventController : Component
{
    public abstract bool GetEventStatus(string eventId);
    public abstract void SetEventStatus(string eventId, bool value);
}

/// <summary>Keeps how much each actor trusts the player.</summary>
public abstract class NarrativeRelationshipController : Component
{
    public abstract int GetRelationshipPoints(string actorId);
    public abstract void SetRelationshipPoints(string actorId, int points);
    public abstract void IncrementRelationshipPoints(string actorId, int points);
    public abstract void DecrementRelationshipPoints(string actorId, int points);
}

// The game's stores write to the player's generic data, but leave saving it to others.

public sealed class VeyraNarrativeItemsController : NarrativeItemsController
{
    const string Prefix = "narItem_";

    public override bool HasItem(string itemId) => GetItemsCount(itemId) > 0;

    public override int GetItemsCount(string itemId) => SaveData.GetInt(Prefix + itemId, 0);

    public override void SetItemsCount(string itemId, int itemsCount) => SaveData.SetInt(Prefix + itemId, itemsCount);

    public override void AddItem(string itemId, int itemsToAddCount) =>
        SetItemsCount(itemId, Math.Max(0, GetItemsCount(itemId) + itemsToAddCount));

    public override void RemoveItem(string itemId, int itemsToRemoveCount) => AddItem(itemId, -itemsToRemoveCount);
}

public sealed class VeyraNarrativeEventController : NarrativeEventController
{
    const string Prefix = "EvFlag_";

    /// <summary>For code that may run before there is a stage.</summary>
    public static bool IsSet(string eventId) => SaveData.GetBool(Prefix + eventId, false);

    public override bool GetEventStatus(string eventId) => IsSet(eventId);

    public override void SetEventStatus(string eventId, bool value) => SaveData.SetBool(Prefix + eventId, value);
}

public sealed class VeyraNarrativeRelationshipController : NarrativeRelationshipController
{
    /// <summary>A flag that must have this value for the player to be dating the character. All flags of a character must match.</summary>
    public sealed class DatingCharacterInfo
    {
        public string characterId = "", eventIdToCheck = "";
        public bool checkConditionBool = true;
    }

    const string Prefix = "relationship_";

    public DatingCharacterInfo[] datingCharacterInfo = [];

    public override int GetRelationshipPoints(string actorId) =>
        SaveData.GetInt(Prefix + actorId, NarrativeController.Instance.ActorDatabase.GetCharacterData(actorId)?.startingRelationship ?? 0);

    public override void SetRelationshipPoints(string actorId, int points) => SaveData.SetInt(Prefix + actorId, points);

    public override void IncrementRelationshipPoints(string actorId, int points) =>
        SetRelationshipPoints(actorId, GetRelationshipPoints(actorId) + points);

    public override void DecrementRelationshipPoints(string actorId, int points) => IncrementRelationshipPoints(actorId, -points);

    public bool IsDatingCharacter(string? characterId)
    {
        var flags = NarrativeController.Instance.EventsController;
        var signs = Array.FindAll(datingCharacterInfo, info => info.characterId == (characterId ?? ""));
        return signs.Length > 0 && signs.All(sign => flags.GetEventStatus(sign.eventIdToCheck) == sign.checkConditionBool);
    }
}
