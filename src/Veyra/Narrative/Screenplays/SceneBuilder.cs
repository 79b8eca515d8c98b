using Larkspur.NodeGraphs;
using Veyra.TaskSystem;
using static Veyra.StoryScenes.NarrativeNodeBase;

namespace Veyra.StoryScenes;

/// <summary>
/// Converts a screenplay to the graph that is played. Works from top to bottom and keeps a list of open exits, to which it connects
/// each new node. This file handles the paths through a scene, the others handle statements by subject.
/// </summary>
public sealed partial class SceneBuilder
{
    readonly record struct Exit(NarrativeNodeBase Node, string Port);

    readonly Screenplay play;
    readonly NarrativeGraph graph;
    readonly StoryNames names = new();
    readonly Dictionary<string, Action<Statement>> statements;
    readonly List<ContentException> faults = [];

    readonly Dictionary<string, int> wordings = [];
    readonly Dictionary<Statement, (string Id, int Count)> nodeIds = [];
    readonly Dictionary<string, List<(Statement Jump, Exit Exit)>> jumps = [];

    List<Exit> open = [];

    /// <summary>What leads to the line above; null if there is no line for effects to join.</summary>
    List<Exit>? lineAbove;

    /// <summary>What leads to the "@jury" directly above.</summary>
    List<Exit>? juryAbove;

    /// <summary>What leads to an "@elif" or "@else" that may follow; null if none may.</summary>
    List<Exit>? otherwise;

    /// <summary>The block that must be played to its end: that of a call, a dream or an answer that returns to its question.</summary>
    Statement? enclosure;

    SceneBuilder(Screenplay play)
    {
        this.play = play;
        graph = new() { Name = play.Name };
        statements = new()
        {
            [Statement.Line] = AddLine, ["@centre"] = SetThird, ["@beside"] = SetThird,
            [Statement.Label] = AddLabel, ["@goto"] = AddJump, ["@end"] = AddJump, ["@if"] = AddIf, ["@elif"] = AddIf, ["@else"] = AddElse,
            ["@choice"] = AddChoice, ["@ask"] = AddRound, ["@quiz"] = AddQuiz, ["@outfit"] = AddOutfitChoice,
            ["@apartment"] = AddApartments,
            ["@place"] = AddPlace, ["@dream"] = AddDream, ["@item"] = _ => { },
            ["@chat"] = AddChat, ["@reply"] = AddReply, ["@call"] = AddCall,
            ["@verdict"] = AddVerdict, ["@fee"] = AddFee, ["@show"] = AddItem, ["@give"] = AddItem, ["@take"] = AddItem,
        };
        foreach (string keyword in effectKeywords) statements[keyword] = AddEffects;
        foreach (string keyword in stepKeywords) statements[keyword] = AddSteps;
    }

    /// <exception cref="ContentException">Contains every error in the scene.</exception>
    public static NarrativeGraph Build(Screenplay play) => new SceneBuilder(play).Build();

    NarrativeGraph Build()
    {
        open = [new(graph.AddNode(new StartingNode { nodeId = "start" }), NextPort)];
        AddAll(play.Body);
        var labels = play.Body.Where(statement => statement.Keyword == Statement.Label).Select(label => label.Subject);
        foreach (var (jump, _) in jumps.Values.SelectMany(waiting => waiting).DistinctBy(waiting => waiting.Jump))
            faults.Add(jump.Unknown(jump.Subject, "a label further down", labels));
        if (faults.Count == 0) FindAnswersThatLeadNowhere();
        if (faults.Count > 0) throw ContentException.Of(faults);
        SendAbsentActorsAway();
        return graph;
    }

    void AddAll(List<Statement> block)
    {
        foreach (var statement in block)
        {
            if (statement.Keyword is not ("@elif" or "@else")) CloseIf();
            if (!effectKeywords.Contains(statement.Keyword)) lineAbove = null;
            if (statement.Keyword != "@tutorial") juryAbove = null;
            try
            {
                if (!statements.TryGetValue(statement.Keyword, out var add)) throw Misplaced(statement);
                add(statement);
            }
            catch (ContentException fault) { faults.Add(fault); }
        }
        CloseIf();
        (lineAbove, juryAbove) = (null, null);
    }

    ContentException Misplaced(Statement statement) =>
        statement.Keyword == Statement.Answer ? statement.Fault("An answer must be indented below its question.")
        : Screenplay.HeadKeywords.Contains(statement.Keyword) ? statement.Fault($"{statement.Keyword} belongs at the top of the scene.")
        : statement.Unknown(statement.Keyword, "a statement", statements.Keys.Concat(Screenplay.HeadKeywords));

    /// <summary>Adds a statement's block after these exits. The stage is the same afterwards as before.</summary>
    /// <returns>Where the block ends.</returns>
    List<Exit> AddBlock(Statement head, List<Exit> entries, bool isEnclosed = false)
    {
        var before = (open, otherwise, enclosure, stage);
        (open, otherwise, enclosure) = (entries, null, isEnclosed ? head : enclosure);
        AddAll(head.Block);
        var ends = open;
        (open, otherwise, enclosure, stage) = before;
        return ends;
    }

    /// <summary>Adds a node as the next step, from which the scene continues.</summary>
    T Add<T>(Statement statement, T node) where T : NarrativeNodeBase
    {
        bool isReached = open.Count > 0;
        Attach(statement, node, open);
        open = [new(node, NextPort)];
        return isReached ? node : throw statement.Fault("The scene never gets here. Put a label above this line, or remove it.");
    }

    void Attach(Statement statement, NarrativeNodeBase node, List<Exit> entries)
    {
        node.nodeId = NextNodeId(statement);
        graph.AddNode(node);
        foreach (var (from, port) in entries) from.Connect(port, node, InputPort);
    }

    /// <summary>Ids don't depend on a statement's position, so that saved progress survives edits to the scene.</summary>
    string NextNodeId(Statement statement)
    {
        if (nodeIds.TryGetValue(statement, out var given))
        {
            nodeIds[statement] = given with { Count = given.Count + 1 };
            return $"{given.Id}/{given.Count + 1}";
        }
        bool ownsTextsBelow = statement.Keyword is "@chat" or "@reply" or "@show" or "@give" or "@take";
        string? id = (statement.TextNumber ?? (ownsTextsBelow ? statement.Block.Min(inner => inner.TextNumber) : null))?.ToString();
        if (id is null)
        {
            int count = wordings[statement.Wording] = wordings.GetValueOrDefault(statement.Wording) + 1;
            id = count == 1 ? statement.Wording : $"{statement.Wording}~{count}";
        }
        nodeIds[statement] = (id, 1);
        return id;
    }

    static void RefuseBlock(Statement statement)
    {
        if (statement.Block is [var first, ..]) throw first.Fault($"Nothing can be indented below \"{statement.Wording}\".");
    }

    void AddLabel(Statement label)
    {
        RefuseBlock(label);
        if (!play.Body.Contains(label)) throw label.Fault("A label can't be indented.");
        if (jumps.Remove(label.OwnName(label.Subject), out var arriving)) open = [.. open, .. arriving.Select(jump => jump.Exit)];
    }

    void AddJump(Statement jump)
    {
        RefuseBlock(jump);
        if (enclosure != null) throw jump.Fault($"Nothing can jump out of the block that begins in line {enclosure.LineNumber}.");
        if (jump.Keyword == "@goto")
            jumps[jump.Subject] = [.. jumps.GetValueOrDefault(jump.Subject, []), .. open.Select(exit => (jump, exit))];
        open = [];
    }

    // From an "@if" to its last "@else", the open exits are the ends of the blocks so far.
    void AddIf(Statement statement)
    {
        List<Exit> ends = [];
        if (statement.Keyword == "@elif") (ends, open) = (open, TakeOtherwise(statement));
        var branch = Add(statement, new NarrativeBranchNode());
        open = [.. ends, .. AddBlock(statement, open)];
        otherwise = [new(branch, NarrativeBranchNode.FalsePort)];
        ConditionOf(statement, statement.Subject).Feed(branch, NarrativeBranchNode.ConditionPort);
    }

    void AddElse(Statement statement) => open = [.. open, .. AddBlock(statement, TakeOtherwise(statement))];

    List<Exit> TakeOtherwise(Statement statement)
    {
        var exits = otherwise ?? throw statement.Fault($"{statement.Keyword} must follow the block of an @if.");
        otherwise = null;
        return exits;
    }

    void CloseIf() => (open, otherwise) = (otherwise is null ? open : [.. open, .. otherwise], null);

    ConditionalNode ConditionOf(Statement at, string condition) =>
        graph.AnyOf(condition.Split(" or ").Select(all => graph.AllOf(all.Split(" and ").Select(test => TestOf(at, test.Split(' '))))));

    ConditionalNode TestOf(Statement at, string[] words) => words is ["not", not "not", ..] ? graph.Not(TestOf(at, words[1..]))
        : graph.AddNode<ConditionalNode>(words switch
        {
            ["woman"] => new CheckPlayerGenderConditionalNode(),
            ["has", var item] => new HasItemInInventoryConditionalNode { itemId = names.Item(at, item).itemId },
            ["done", var task] => new TaskCompletedConditionalNode { taskId = TaskNode.IdOf(task) },
            ["pro", var sign, var points] =>
                new CheckPlayerProfessionalismConditionalNode { checkType = CheckOf(at, sign), pointsToCheck = at.WholeNumber(points) },
            ["trust", var actor, var sign, var points] => new RelationshipConditionalNode
            {
                characterId = names.Actor(at, actor).characterId,
                relationshipCheckType = CheckOf(at, sign),
                relationshipPointsToCheck = at.WholeNumber(points),
            },
            [var variable, "=", var value] => new CheckVariableNode { variable = at.OwnName(variable), expectedValue = value },
            [{ Length: > 0 } flag] => new EventFlagConditionalNode { eventFlagId = at.OwnName(flag) },
            _ => throw at.Unlike("c0_kind", "guest = ines", "has ticket_7", "trust Maren >= 20", "pro >= 30", "woman", "done 3-4"),
        });

    static CheckType CheckOf(Statement at, string sign) => sign switch
    {
        "=" => CheckType.EqualTo,
        "<=" => CheckType.LessThanOrEqualTo,
        ">=" => CheckType.GreaterThanOrEqualTo,
        _ => throw at.Fault($"\"{sign}\" isn't a comparison: write =, <= or >=."),
    };
}
