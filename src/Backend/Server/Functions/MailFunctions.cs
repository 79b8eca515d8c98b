using Backend.Transport;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>The call only identifies the letter: the reward is taken from the server's own copy.</summary>
sealed class ClearNotification : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        var named = args.Object("notification");
        if (named.OptionalText("GUID") is { Length: > 0 } guid)
        {
            var letter = call.Content.GlobalMail.FirstOrDefault(one => one.Guid == guid && one.Expires > call.Now);
            if (letter != null && call.Mailbox.TryClearGlobal(guid)) letter.Reward?.Grant(call.Inventory);
        }
        else if (named.Object("Data").OptionalText("MailId") is { } id && call.Mailbox.Letters().Find(one => one.Id == id) is { } letter)
        {
            call.Mailbox.Delete(letter);
            if (letter.Type == MailType.Reward) Reward.Read(Wire.Parse(letter.Data) as JObject)?.Grant(call.Inventory);
        }
        return Parts.Notifications | Parts.Inventory;
    }
}

/// <summary>Doesn't cost the giver a life.</summary>
sealed class GiftLife : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        string friend = call.Friends.Named(args, "friendId");
        if (call.Friends.TryNoteGift(friend))
        {
            if (call.Friends.FindNeighbour(friend) == null) call.Mailbox.Send(MailType.Gift, call.PlayerId, friend);
            if (call.Mailbox.Find(MailType.Request, friend) is { } request) call.Mailbox.Delete(request);
        }
        return Parts.Notifications | Parts.GiftedLives;
    }
}

/// <summary>Neighbours answer without a timer: the gift is stored at once, but arrives later.</summary>
sealed class RequestGift : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        string friend = call.Friends.Named(args, "friendId");
        if (!call.Friends.TryNoteRequest(friend)) return Parts.GiftedLives;
        if (call.Friends.FindNeighbour(friend) is not { } neighbour) call.Mailbox.Send(MailType.Request, call.PlayerId, friend);
        else call.Mailbox.Send(MailType.Gift, friend, call.PlayerId, TimeSpan.FromMinutes(neighbour.AnswersAfterMinutes));
        return Parts.GiftedLives;
    }
}

/// <summary>
/// Removes the gift from the mailbox, and restores the life that would return last. If the call brings no lives, the game does that itself.
/// </summary>
sealed class AcceptGift : CloudFunction
{
    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        string friend = call.Friends.Named(args, "friendId");
        var gift = call.Mailbox.Find(MailType.Gift, friend) ?? throw new Refusal(Reason.NoGift, $"No gift from {friend} waits.");
        if (!args.Has("LivesData"))
        {
            call.Mailbox.Delete(gift);
            return Parts.Notifications;
        }
        var lives = Lives.From(args.Object("LivesData"));
        if (lives.IsRecharging(call.Now))       // otherwise the life would be wasted, so the gift waits
        {
            call.Mailbox.Delete(gift);
            lives = lives.WithOneMore(call.Now);
        }
        call.Core.Lives = lives;
        return Parts.CoreData | Parts.Notifications;
    }
}

/// <summary>What a visitor sees of a friend.</summary>
sealed class GetUserCustomisationData : CloudFunction
{
    public static IEnumerable<Product> FurnitureOf(Neighbour neighbour, ServerContent content) => content.Catalogue.Items.Where(item =>
        item.ItemClass == RoomFiles.ItemClass && item.CustomData!.Int("roomID") == neighbour.RoomID
        && item.ItemId.StartsWith(neighbour.Furniture, StringComparison.Ordinal));

    public override Answer Run(Call call, Arguments args)
    {
        string friend = call.Friends.Named(args, "userId");
        return call.Friends.FindNeighbour(friend) is { } neighbour ? Describe(call, neighbour) : Describe(call.Sql, friend);
    }

    static JObject Describe(Sql sql, string player)
    {
        var saves = new SavedObjects(sql, player);
        var core = new CoreData(saves.Open(SaveKey.CoreData).Json);
        string? looks = saves.Open(SaveKey.GenericData).Json.Child("StringSaveData").Text("CharSkinData_PlayerCharModel");
        var rooms = saves.Open(SaveKey.Customisation).Json;
        return Visit(rooms, looks, Players.AppVersionOf(sql, player), core.CurrentRoom, core.Match3Level, StoryProgress.MainChapter(saves));
    }

    /// <summary>With the visitor's own version, or the game would refuse the visit, and the visitor's chapter, to avoid spoilers.</summary>
    static JObject Describe(Call call, Neighbour neighbour)
    {
        var places = new JObject();
        foreach (var piece in FurnitureOf(neighbour, call.Content))
            places[$"{piece.CustomData!["category"]}"] = RoomFiles.HashOf(piece.ItemId);
        var rooms = new JObject { [call.Settings.EnvironmentSettings.RoomsSettings[neighbour.RoomID].SavedMap] = places };
        int level = call.Core.Match3Level + neighbour.LevelsAhead, chapter = StoryProgress.MainChapter(call.Saves);
        return Visit(rooms, call.Content.Looks.GetValueOrDefault(neighbour.Id), call.AppVersion, neighbour.RoomID, level, chapter);
    }

    static JObject Visit(JObject rooms, string? looks, string appVersion, int room, int level, int chapter) => new()
    {
        ["customisation"] = rooms,
        ["playerSkin"] = ObjectIn(looks),
        ["appVersion"] = appVersion,
        ["roomID"] = room,
        ["fullHubWorldUnlocked"] = chapter > 0,
        ["match3Level"] = level,
        ["storyChapter"] = chapter,
    };

    static JObject ObjectIn(string? text)
    {
        try { return Wire.Parse(text ?? "{}") as JObject ?? []; }
        catch (JsonReaderException) { return []; }
    }
}
