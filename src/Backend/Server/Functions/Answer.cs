using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>The parts of the game's record that an answer replaces. The numbers are stored with remembered requests.</summary>
[Flags]
enum Parts
{
    None = 0,
    CoreData = 1,
    SecondaryData = 2,
    GoalData = 4,
    GenericData = 8,
    Notifications = 16,
    GiftedLives = 32,

    /// <summary>The chests that the call changed.</summary>
    ChangedChests = 64,

    /// <summary>All stored chests: after a lost answer, the retry changes none, but the game still needs them.</summary>
    Chests = 128,
    Leaderboard = 256,
    Inventory = 512,
    InventoryChanges = 1024,
}

/// <summary>What a function returns. The game fails on any unknown key.</summary>
sealed record Answer(Parts Parts, JToken? ReturnData = null)
{
    /// <summary>The whole answer of a function whose caller reads it itself.</summary>
    JObject? Unrouted { get; init; }

    public static implicit operator Answer(Parts parts) => new(parts);

    public static implicit operator Answer(JObject unrouted) => new(Parts.None) { Unrouted = unrouted };

    /// <summary>The game takes the keys in this order. The inventory comes late: it refreshes screens and counts towards goals.</summary>
    public JObject ToJson(Call call)
    {
        var json = Unrouted ?? [];
        Add(Parts.CoreData, "coreData", () => call.Saves.Open(SaveKey.CoreData).ForAnswer());
        Add(Parts.SecondaryData, "secondaryData", () => call.Saves.Open(SaveKey.SecondaryData).ForAnswer());
        Add(Parts.GoalData, "goalData", () => call.Saves.Open(SaveKey.Goals).ForAnswer());
        Add(Parts.GenericData, "genericData", () => call.Saves.Open(SaveKey.GenericData).ForAnswer());
        Add(Parts.Notifications, "notificationData", () => call.Mailbox.Describe());
        Add(Parts.GiftedLives, "giftedLives", () => call.Friends.DescribeGiftedLives());
        if ((Parts & (Parts.Chests | Parts.ChangedChests)) != 0) AddChests(json, call);
        Add(Parts.Leaderboard, "competitionLeaderboard", () => Competition.DescribeLeaderboard(call));
        Add(Parts.Inventory, "inventory", () => Wire.ToJson(call.Inventory.Describe()));
        Add(Parts.InventoryChanges, "inventoryChanges", () => call.Inventory.DescribeChanges());
        if (ReturnData != null) json["returnData"] = ReturnData;
        return json;

        void Add(Parts part, string key, Func<JObject> describe)
        {
            if (Parts.HasFlag(part)) json[key] = describe();
        }
    }

    void AddChests(JObject json, Call call)
    {
        foreach (var kind in EventKind.All)
        {
            var chest = call.Saves.Open(kind.Chest);
            if (chest.HasChanged || (chest.IsStored && Parts.HasFlag(Parts.Chests))) json[kind.AnswerKey] = chest.Json.DeepClone();
        }
    }
}
