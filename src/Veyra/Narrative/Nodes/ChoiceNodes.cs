using Larkspur.Localisation;

namespace Veyra.StoryScenes;

/// <summary>A question with up to four answers, each with its own path and possibly a condition and a price.</summary>
public abstract class MultipleChoiceBase : NarrativeNodeBase
{
    public enum SelectedChoice { Choice01 = 0, Choice02 = 1, Choice03 = 2, Choice04 = 3 }

    public const string PremiumCurrency = "GM";

    public static readonly IReadOnlyList<SelectedChoice> AllChoices = Enum.GetValues<SelectedChoice>();

    static readonly string[] outputPorts = ["choice01Output", "choice02Output", "choice03Output", "premiumChoiceOutput"];
    static readonly string[] conditionPorts =
        ["choice01ConditionalInput", "choice02ConditionalInput", "choice03ConditionalInput", "premiumChoiceConditionalInput"];

    public NarrativeLocHandler questionDialogueLocHandler = NarrativeLocHandler.Written();
    public string talkingCharacterId = "";
    public SpeechBubbleType speechBubbleType;
    public string talkingCharacterMoodID = nameof(ActorMood.Idle), playerCharacterMoodID = nameof(ActorMood.Idle);

    /// <summary>The other actors on stage.</summary>
    public DialogueNode.ActorStatus[] bystanders = [];

    /// <summary>In credits, by answer.</summary>
    public readonly int[] premiumCurrencyCosts = [0, 0, 0, 5];

    /// <summary>How many lines after each answer are shown as paid for.</summary>
    public readonly int[] premiumBubbleCounts = new int[4];

    /// <summary>The first answer looks like a paid one, but is free.</summary>
    public bool choice01FreePremium;

    public SelectedChoice selectedChoice;

    public static string OutputPortOf(SelectedChoice choice) => outputPorts[(int)choice];

    public static string ConditionPortOf(SelectedChoice choice) => conditionPorts[(int)choice];

    public abstract bool HasChoice(SelectedChoice choice);

    public abstract NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice);

    /// <summary>Whether an answer is available: it exists, leads somewhere, and its condition holds.</summary>
    public virtual bool CanSelectChoice(SelectedChoice choice) =>
        HasChoice(choice) && IsConnected(OutputPortOf(choice)) && GetCondition(ConditionPortOf(choice)) != false;

    public virtual string GetCurrencyCodeForChoice(SelectedChoice choice) => PremiumCurrency;

    public virtual int GetCurrencyCostForChoice(SelectedChoice choice) => premiumCurrencyCosts[(int)choice];

    public bool IsPaidChoice(SelectedChoice choice) => GetCurrencyCostForChoice(choice) >= 1 && !IsFreePremium(choice);

    public bool IsFreePremium(SelectedChoice choice) => choice == SelectedChoice.Choice01 && choice01FreePremium;

    public int GetPremiumBubbleCountForChoice(SelectedChoice choice) =>
        GetCurrencyCostForChoice(choice) != 0 || IsFreePremium(choice) ? premiumBubbleCounts[(int)choice] : 0;

    public virtual void OnChoiceSelected(SelectedChoice choice) => selectedChoice = choice;

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers() =>
        new() { ["Question"] = questionDialogueLocHandler };

    public override IEnumerable<string> GetVisibleActorIds() => [talkingCharacterId, .. bystanders.Select(actor => actor.actorId)];

    public override List<NarrativeNodeBase> GetNextNodes() => NodesOn(OutputPortOf(selectedChoice));
}

/// <summary>A question with text answers.</summary>
public abstract class TextChoiceBase : MultipleChoiceBase
{
    /// <summary>By answer. Answers without a text don't exist.</summary>
    public readonly NarrativeLocHandler[] choiceLocHandlers = [.. AllChoices.Select(_ => NarrativeLocHandler.Written())];

    public override bool HasChoice(SelectedChoice choice) => GetLocIDForChoice(choice).HasTextToDisplay;

    public override NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice) => choiceLocHandlers[(int)choice];

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers()
    {
        var texts = base.GetNarrativeLocHandlers();
        foreach (var choice in AllChoices) texts[choice.ToString()] = GetLocIDForChoice(choice);
        return texts;
    }
}

public sealed class MultipleChoiceNode : TextChoiceBase
{
    public Sprite? NameSprite;
}

/// <summary>A choice between items of the story; the player receives the chosen one.</summary>
public sealed class MultipleChoiceItemNode : MultipleChoiceBase
{
    /// <summary>By answer.</summary>
    public readonly string[] itemIds = ["", "", "", ""];

    public string GetSelectedItemId(SelectedChoice choice) => itemIds[(int)choice];

    public override bool HasChoice(SelectedChoice choice) => ItemOf(choice) != null;

    public override NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice) =>
        new(ItemOf(choice)?.itemName ?? new LocID(), NarrativeLocHandler.HandleType.UseLocId);

    public override void ResolveNode()
    {
        if (ItemOf(selectedChoice) is { } item) NarrativeController.Instance.ItemsController.AddItem(item.itemId, 1);
    }

    NarrativeItemsDatabase.ItemData? ItemOf(SelectedChoice choice) =>
        NarrativeController.Instance.NarrativeItemsDatabase.GetItemData(GetSelectedItemId(choice));
}

/// <summary>A question that repeats until every answer has been chosen, and then once more to move on.</summary>
public class UnorderedSequenceNode : TextChoiceBase
{
    public const string FinishedPort = "whenFinishedAllSelectionsOutput";

    List<SelectedChoice> choicesRemaining = [];
    string nextNodeConnectionName = "";

    public override bool FallbackToThisNodeWhenDialogueIsOver => nextNodeConnectionName is not ("" or FinishedPort);

    public int GetRemainingChoicesCount() => choicesRemaining.Count;

    public override bool CanSelectChoice(SelectedChoice choice) => base.CanSelectChoice(choice) && choicesRemaining.Contains(choice);

    public override void InitialiseNode() => choicesRemaining = [.. AllChoices.Where(base.CanSelectChoice)];

    public override void ResolveNode()
    {
        nextNodeConnectionName = choicesRemaining.Count > 0 ? OutputPortOf(selectedChoice) : FinishedPort;
        choicesRemaining.Remove(selectedChoice);
    }

    public override List<NarrativeNodeBase> GetNextNodes() => NodesOn(nextNodeConnectionName);

    public override List<NarrativeNodeBase> GetNextNodesWhenSkipped() => NodesOn(FinishedPort);
}

/// <summary>A question that repeats, without the answers already tried, until the right one is chosen.</summary>
public sealed class CorrectAnswerOnlyMultipleChoiceNode : UnorderedSequenceNode
{
    public SelectedChoice correctChoice;

    bool selectedCorrectChoice;

    public override bool FallbackToThisNodeWhenDialogueIsOver => !selectedCorrectChoice && base.FallbackToThisNodeWhenDialogueIsOver;

    public override void InitialiseNode()
    {
        base.InitialiseNode();
        selectedCorrectChoice = false;
    }

    public override void OnChoiceSelected(SelectedChoice choice)
    {
        base.OnChoiceSelected(choice);
        selectedCorrectChoice = choice == correctChoice;
    }

    public override List<NarrativeNodeBase> GetNextNodesWhenSkipped() => NodesOn(OutputPortOf(correctChoice));
}
