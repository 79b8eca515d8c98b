using Larkspur.NodeGraphs;
using Veyra.Core;
using Veyra.Progression;
using static Veyra.StoryScenes.CourtCaseFlowNode;
using static Veyra.StoryScenes.NarrativeNodeBase;

namespace Veyra.StoryScenes;

// Places, items, the court and rewards: everything that is a step of its own.
public sealed partial class SceneBuilder
{
    static readonly string[] stepKeywords =
    [
        "@fade", "@clothes", "@wear", "@wardrobe", "@lock", "@contact", "@court", "@jury",
        "@reward", "@key", "@unlock", "@decorate", "@tutorial", "@nextchapter", "@parade",
    ];

    /// <summary>A lesson below "@jury" joins its batch, because the jury is visible at no other time.</summary>
    void AddSteps(Statement statement)
    {
        RefuseBlock(statement);
        var entries = open;
        foreach (var step in StepsOf(statement))
            if (juryAbove is null) Add(statement, step);
            else Attach(statement, step, juryAbove);
        juryAbove = statement.Keyword == "@jury" ? entries : null;
    }

    IEnumerable<NarrativeNodeBase> StepsOf(Statement at) => (at.Keyword, at.Words) switch
    {
        ("@fade", [var way and ("out" or "in"), var seconds]) =>
        [
            new ScreenEffectNode
            {
                screenEffect = way == "out" ? ScreenEffectNode.ScreenEffect.FadeToBlack : ScreenEffectNode.ScreenEffect.FadeInScreen,
                screenEffectDuration = at.Number(seconds),
            },
        ],
        ("@fade", _) => throw at.Unlike("@fade out 1", "@fade in 0.5"),

        ("@clothes", ["save"]) => [new ClothingRestorePointNode()],
        ("@clothes", ["restore"]) =>
            [new ClothingRestorePointNode { restorePointResolution = ClothingRestorePointNode.RestorePointResolution.RestoreClothing }],
        ("@clothes", _) => throw at.Unlike("@clothes save", "@clothes restore"),
        ("@wear", _) when names.Outfit(at, at.Subject) is var outfit =>
            [new SetTempPlayerClothingNode { styleCardIdsFemale = outfit.FemaleStyles, styleCardIdsMale = outfit.MaleStyles }],

        ("@lock", _) => [LockScreenOf(at)],
        ("@contact", _) => [ContactOf(at)],

        ("@court", _) =>
        [
            new CourtCaseFlowNode { FlowTypeForThisNode = FlowType.BeginCourtCase },
            new CourtCaseFlowNode { FlowTypeForThisNode = FlowType.SetJuryConfidence, setJuryFavourabilityPoints = at.Number(at.Subject) },
        ],
        ("@jury", _) =>
            [new CourtCaseFlowNode { FlowTypeForThisNode = FlowType.UpdateJury, juryFavourabilityChange = at.Number(at.Subject) }],

        ("@reward", _) => [RewardOf(at)],
        ("@key", _) when at.Member<EnvironmentSettings.ApartmentType>(at.Subject, "an apartment") is var apartment =>
            [new ApartmentResultsNode { selectedApartment = apartment }, new UnlockApartmentNode { UnlockApartmentType = apartment }],
        ("@unlock", _) => [new UnlockEnvironmentCustomisationNode { UnlockEnvironmentId = names.Place(at, at.Subject).environmentId }],
        ("@tutorial", _) => [new FTUENode { ftueSectionId = at.Member<FTUESectionId>(at.Subject, "a lesson") }],
        ("@parade", var actors) =>
            [new DebugNode_ShowAllActorMoods { charactersToShow = [.. actors.Select(actor => names.Actor(at, actor).characterId)] }],

        ("@wardrobe", []) => [new CustomiseCharacterNode()],
        ("@decorate", []) => [new ShowEnvironmentCustomisationFTUE()],
        ("@nextchapter", []) when play.Head.Count > 0 =>
            throw at.Fault("A chapter ends by itself with its last task, and then shows its rewards."),
        ("@nextchapter", []) => [new GoToNextChapterNode()],
        _ => throw at.Unlike(at.Keyword),
    };

    GrantRewardsNode RewardOf(Statement statement)
    {
        // Money and boosters have an amount, outfits don't.
        var gifts = Statement.SplitList(statement.Subject).ToLookup(gift => gift.Contains(' '));
        try
        {
            return new()
            {
                Identifier = play.Name,
                Rewards = RewardsContainer.Parse(string.Join(',', gifts[true])),
                styleItems = [.. gifts[false].SelectMany(outfit => names.Outfit(statement, outfit).AsRewards())],
            };
        }
        catch (ContentException fault) { throw statement.Fault(fault.Fault); }
    }

    void AddPlace(Statement statement)
    {
        RefuseBlock(statement);
        if (statement.Directions is not ([] or ["night"])) throw statement.Unlike("@place Court", "@place Home (night)");
        stage = stage.Emptied();
        if (statement.Subject != StoryNames.Home)
        {
            Show(statement.Subject);
            return;
        }
        var branch = Add(statement, new NarrativeBranchNode());
        graph.AddNode(new EventFlagConditionalNode { eventFlagId = StoryNames.MovedFlag }).Feed(branch, NarrativeBranchNode.ConditionPort);
        var moved = Show(StoryNames.SecondHome);
        open = [new(branch, NarrativeBranchNode.FalsePort)];
        open = [new(moved, NextPort), new(Show(StoryNames.FirstHome), NextPort)];

        NarrativeNodeBase Show(string place) => Add(statement, new SetBackgroundEnvironmentNode
        {
            environmentId = names.Place(statement, place).environmentId, isNight = statement.Directions.Length > 0,
        });
    }

    void AddDream(Statement statement)
    {
        Add(statement, new DreamSequenceNode());
        open = AddBlock(statement, open, isEnclosed: true);
        Add(statement, new DreamSequenceNode { dreamSequenceFlowChoice = nameof(DreamSequenceNode.DreamSequenceFlow.EndDream) });
    }

    void AddItem(Statement statement)
    {
        var item = names.Item(statement, statement.Subject);
        string type = item is NarrativeItemsDatabaseOverride.EvidenceItemData
            ? NarrativeItemsDatabaseOverride.EvidenceItemType : NarrativeItemsDatabaseOverride.MiscItemType;
        var (speaker, words) = RemarkOf(statement);
        var change = statement.Keyword == "@give" ? AddOrRemoveItemNode.AddOrRemoveItem.Add : AddOrRemoveItemNode.AddOrRemoveItem.Remove;
        Add<NarrativeNodeBase>(statement, statement.Keyword == "@show"
            ? new ShowItemNode { itemId = item.itemId, itemType = type, visibleCharacterId = speaker, dialogueLocHandler = words }
            : new AddOrRemoveItemNode { itemId = item.itemId, itemType = type, addOrRemove = change, itemsChangedLocHandler = words });
    }

    /// <summary>The only line that can be said about an item; speaker and text are empty if there is none.</summary>
    (string Speaker, NarrativeLocHandler Words) RemarkOf(Statement statement)
    {
        if (statement.Block is []) return ("", NarrativeLocHandler.Written());
        if (statement.Block is not [{ Keyword: Statement.Line, Directions: [], Block: [] } line])
            throw statement.Block[0].Fault($"{statement.Keyword} can have only one line below it, without directions.");
        string speaker = names.Actor(line, line.Subject).characterId;
        bool maySpeak = speaker == names.PlayerId || statement.Keyword == "@show" && (speaker == stage.Right || speaker == stage.Third);
        return maySpeak
            ? (speaker, play.HandlerOf(line))
            : throw line.Fault("This line must be yours or, below @show, that of somebody on stage.");
    }

    void AddVerdict(Statement statement)
    {
        var node = Add(statement, new CourtCaseFlowNode { FlowTypeForThisNode = FlowType.ShowVerdict });
        switch (statement.Subject.Split(" if ", 2))
        {
            case ["innocent" or "gavel"]:
                RefuseBlock(statement);
                node.useGavelOnlyAnimation = statement.Subject == "gavel";
                break;
            case ["guilty", var condition]:
                (open, otherwise) = (AddBlock(statement, [new(node, GuiltyPort)]), open);
                ConditionOf(statement, condition).Feed(node, GuiltyConditionPort);
                break;
            default: throw statement.Unlike("@verdict innocent", "@verdict gavel", "@verdict guilty if c4_guilty");
        }
    }

    void AddFee(Statement statement)
    {
        static CurrencyRewardInfo[] Coins(Statement at, string amount) => [new() { currencyAmount = at.WholeNumber(amount) }];

        var node = Add(statement, new CourtCaseFlowNode { FlowTypeForThisNode = FlowType.ShowCourtCaseResults });
        open = [new(node, NextPort), new(node, WonPort), new(node, AcedPort)];
        node.rewardsForWonCase = Coins(statement, statement.Subject);
        foreach (var outcome in statement.Block)
            switch (outcome.Keyword, outcome.Subject.Split(" if ", 2))
            {
                case ("@aced", [var amount, var condition]):
                    node.rewardsForAcedCase = Coins(outcome, amount);
                    ConditionOf(outcome, condition).Feed(node, AcedConditionPort);
                    break;
                case ("@lost", [var amount, var condition]):
                    node.rewardsForLostCase = Coins(outcome, amount);
                    graph.Not(ConditionOf(outcome, condition)).Feed(node, WonConditionPort);
                    break;
                default: throw outcome.Unlike("@aced 100 if c0_ace", "@lost 20 if c4_guilty");
            }
        if (!node.IsConnected(WonConditionPort)) graph.AddNode(new TrueNode()).Feed(node, WonConditionPort);
    }
}
