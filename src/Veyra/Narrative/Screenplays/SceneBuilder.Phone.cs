using System.Globalization;
using static Veyra.StoryScenes.PhoneNode;

namespace Veyra.StoryScenes;

// The player's phone.
public sealed partial class SceneBuilder
{
    const string PhoneIdle = nameof(ActorMood.Phone_Idle), Alarm = "alarm";

    /// <summary>The chat that a reply answers.</summary>
    PhoneNode? lastChat;

    static string TimeOfDay(Statement at, string time) =>
        TimeOnly.TryParseExact(time, ["HH:mm", "H:mm"], CultureInfo.InvariantCulture, default, out _) ? time
        : throw at.Fault($"\"{time}\" isn't a time of day, such as 02:14.");

    PhoneNode Phone(PhoneMenuOptions menu, string? mood) =>
        new() { phoneMenuTypeId = menu.ToString(), phoneOwnerId = names.PlayerId, playerStartMood = mood ?? PhoneIdle,
            useDefaultPhoneBG = true };

    PhoneNode LockScreenOf(Statement statement)
    {
        var directions = DirectionsOf(statement, [Alarm, .. statement.Directions.Where(name => names.FindActor(name) != null)]);
        var node = Phone(PhoneMenuOptions.Show_Time, directions.Mood);
        (node.displayTimeString, node.phoneShowAlarm) = (TimeOfDay(statement, statement.Subject), directions.Others.Contains(Alarm));
        if (directions.Others.FirstOrDefault(other => other != Alarm) is { } pictured)
            (node.useDefaultPhoneBG, node.phoneBackgroundCharId) = (false, names.Actor(statement, pictured).characterId);
        return node;
    }

    PhoneNode ContactOf(Statement statement)
    {
        if (statement.Words is not [var actor, _, ..]) throw statement.Unlike("@contact Maren 555 0114");
        var node = Phone(PhoneMenuOptions.Show_Contact, DirectionsOf(statement).Mood);
        (node.contactId, node.newContactPhoneNumber) = (names.Actor(statement, actor).characterId, string.Join(' ', statement.Words[1..]));
        return node;
    }

    void AddChat(Statement chat)
    {
        var node = Phone(PhoneMenuOptions.Show_Messages, DirectionsOf(chat).Mood);
        node.correspondentSpeakerIds = [names.Actor(chat, chat.Subject).characterId];
        node.phoneMessages = [.. chat.Block.Select(MessageOf)];
        lastChat = Add(chat, node);
    }

    PhoneMessage MessageOf(Statement line)
    {
        RefuseBlock(line);
        var directions = DirectionsOf(line);
        if (line.Keyword != Statement.Line
            || line.Directions.Length > 0 && (directions.Listener != names.PlayerId || line.Directions.Length > 1))
            throw line.Unlike("Lou: words #7", "Lou (to You Phone_Sad): words #7");
        var sender = names.Actor(line, line.Subject);
        return new()
        {
            characterID = sender.characterId,
            headerLocId = sender.characterName,
            messageLocId = play.IdOf(line),
            playerMoodChange = directions.ListenerMood is null ? PlayerMoodChange.RetainPrevious : PlayerMoodChange.SetNewMood,
            newPlayerMood = directions.ListenerMood ?? PhoneIdle,
        };
    }

    void AddReply(Statement reply)
    {
        var answers = AnswersOf(reply, 1, 2);
        var chat = lastChat ?? throw reply.Fault("A reply must follow a @chat.");
        string? moodAfterChat =
            chat.phoneMessages.LastOrDefault(message => message.playerMoodChange == PlayerMoodChange.SetNewMood)?.newPlayerMood;
        var node = Phone(PhoneMenuOptions.Show_Choice, DirectionsOf(reply).Mood ?? moodAfterChat ?? chat.playerStartMood);
        node.correspondentSpeakerIds = chat.correspondentSpeakerIds;
        node.phoneChoices = [.. answers.Select(answer => new PhoneChoice
        {
            choiceLoc = play.IdOf(answer),
            choiceCost = answer.Directions.Length > 0 ? PriceOf(answer, string.Join(", ", answer.Directions)) : 0,
        })];
        if (node.phoneChoices.Count(choice => choice.choiceCost < 1) != 1)
            throw reply.Fault("A reply has one free answer, and at most one priced one.");

        Add(reply, node);
        open = [];
        foreach (var (answer, choice) in answers.Zip(node.phoneChoices))
            if (choice.choiceCost > 0) AddAnswer(answer, new(node, PremiumPort));
            else open = [.. open, .. AddBlock(answer, [new(node, NarrativeNodeBase.NextPort)])];
    }

    void AddCall(Statement call)
    {
        if (call.Words is not [var caller, var time]) throw call.Unlike("@call Odile 02:20");
        string mood = DirectionsOf(call).Mood ?? PhoneIdle;
        AddCallNode(PhoneCallState.Start_Call);
        var before = stage;
        stage = Stage.Empty with { CallMood = mood };
        open = AddBlock(call, open, isEnclosed: true);
        stage = before;
        AddCallNode(PhoneCallState.End_Call);

        void AddCallNode(PhoneCallState state)
        {
            var node = Phone(PhoneMenuOptions.Phone_Call, mood);
            node.contactId = caller == Stranger ? Stranger : names.Actor(call, caller).characterId;
            (node.phoneCallState, node.displayTimeString) = (state.ToString(), TimeOfDay(call, time));
            Add(call, node);
        }
    }
}
