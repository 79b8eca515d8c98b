using Veyra.Core;
using static Veyra.StoryScenes.EventClothingSelectionNode;
using static Veyra.StoryScenes.MultipleChoiceBase;

namespace Veyra.StoryScenes;

// Questions and their answers.
public sealed partial class SceneBuilder
{
    const string Right = "right", Free = "free";

    /// <summary>The path of each answer, which is only offered if the path leads somewhere.</summary>
    readonly List<(Statement Answer, Exit Exit)> answerWays = [];

    static List<Statement> AnswersOf(Statement question, int least, int most)
    {
        if (question.Block.Find(inner => inner.Keyword != Statement.Answer) is { } other)
            throw other.Fault("Only answers, which begin with *, can be indented below a question.");
        return question.Block.Count >= least && question.Block.Count <= most ? question.Block
            : throw question.Fault($"{question.Keyword} has {least} to {most} answers.");
    }

    static SelectedChoice RightAnswerOf(Statement question) =>
        question.Block.Count(answer => answer.Directions.Contains(Right)) == 1
            ? AllChoices[question.Block.FindIndex(answer => answer.Directions.Contains(Right))]
            : throw question.Fault("Mark exactly one answer as (right).");

    void Ask(Statement question, MultipleChoiceBase node, Directions directions)
    {
        node.questionDialogueLocHandler = play.HandlerOf(question);
        node.talkingCharacterId = TakeTheFloor(question, directions);
        if (stage.CallMood != null && node.talkingCharacterId != names.PlayerId) throw question.Fault("In a call, you ask the questions.");
        (node.talkingCharacterMoodID, node.playerCharacterMoodID) = (stage.MoodOf(node.talkingCharacterId), stage.MoodOf(names.PlayerId));
        // The person who asks stands on the right, so a third person who asks replaces the one there.
        if (node.talkingCharacterId != stage.Third)
            node.bystanders = [.. Others.Where(actor => actor.actorId != node.talkingCharacterId)];
        node.speechBubbleType = directions.Bubble;
        if (node is TextChoiceBase withTexts)
            foreach (var (index, answer) in question.Block.Index()) withTexts.choiceLocHandlers[index] = play.HandlerOf(answer);
        node.premiumCurrencyCosts.AsSpan().Clear();
        Add(question, node);
        open = [];
    }

    /// <summary>
    /// Adds an answer's block. From its end, the scene continues below the question, unless the answer returns to the question.
    /// </summary>
    void AddAnswer(Statement answer, Exit way, bool returns = false)
    {
        answerWays.Add((answer, way));
        var ends = AddBlock(answer, [way], isEnclosed: returns);
        if (!returns) open = [.. open, .. ends];
    }

    void AddAnswers(Statement question, MultipleChoiceBase node, Func<SelectedChoice, bool> returns)
    {
        foreach (var (answer, choice) in question.Block.Zip(AllChoices))
            AddAnswer(answer, new(node, OutputPortOf(choice)), returns(choice));
    }

    void FindAnswersThatLeadNowhere()
    {
        foreach (var (answer, _) in answerWays.Where(way => !way.Exit.Node.IsConnected(way.Exit.Port)))
            faults.Add(answer.Fault("This answer leads nowhere, so it would never be offered. Add a line below it."));
    }

    int PriceOf(Statement answer, string price) => enclosure is null ? answer.WholeNumber(price)
        : throw answer.Fault(
            $"A scene can't be resumed inside the block of line {enclosure.LineNumber}, so nothing may cost credits there.");

    void AddChoice(Statement question)
    {
        var answers = AnswersOf(question, 2, 4);
        var node = new MultipleChoiceNode();
        Ask(question, node, DirectionsOf(question));
        AddAnswers(question, node, _ => false);
        foreach (var (answer, choice) in answers.Zip(AllChoices))
        {
            foreach (string option in answer.Directions) ApplyOption(node, choice, answer, option);
            node.premiumBubbleCounts[(int)choice] = answer.Block.Count(inner => inner.Keyword == Statement.Line);
        }
        if (!AllChoices.Take(answers.Count).Any(choice => !node.IsPaidChoice(choice) && !node.IsConnected(ConditionPortOf(choice))))
            throw question.Fault("One answer must be free and without a condition.");
    }

    void ApplyOption(MultipleChoiceNode node, SelectedChoice choice, Statement answer, string option)
    {
        switch (option.Split(' ', 2))
        {
            case ["if", var condition]: ConditionOf(answer, condition).Feed(node, ConditionPortOf(choice)); break;
            case [Free, var price] when choice == SelectedChoice.Choice01:
                (node.choice01FreePremium, node.premiumCurrencyCosts[0]) = (true, answer.WholeNumber(price));
                break;
            case [Free, _]: throw answer.Fault("Only the first answer can be (free 15).");
            case [var price]: node.premiumCurrencyCosts[(int)choice] = PriceOf(answer, price); break;
            default: throw answer.Unlike("* (15) words #7", "* (free 15) words #7", "* (if c0_kind) words #7");
        }
    }

    void AddRound(Statement question)
    {
        if (AnswersOf(question, 2, 3).Find(answer => answer.Directions.Length > 0) is { } odd)
            throw odd.Fault("Answers of @ask have no options.");
        var node = new UnorderedSequenceNode();
        Ask(question, node, DirectionsOf(question));
        AddAnswers(question, node, _ => true);
        open = [new(node, UnorderedSequenceNode.FinishedPort)];
    }

    void AddQuiz(Statement question)
    {
        foreach (var answer in AnswersOf(question, 2, 3))
            foreach (string option in answer.Directions) answer.OneOf(option, "an option of a quiz", [Right]);
        var node = new CorrectAnswerOnlyMultipleChoiceNode { correctChoice = RightAnswerOf(question) };
        Ask(question, node, DirectionsOf(question));
        AddAnswers(question, node, choice => choice != node.correctChoice);
    }

    void AddOutfitChoice(Statement question)
    {
        var answers = AnswersOf(question, 2, 4);
        string[] events = Enum.GetNames<NarrativeStoryEvents>();
        var directions = DirectionsOf(question, [Free, .. events]);
        SelectedChoice? right = answers.Exists(answer => answer.Directions.Contains(Right)) ? RightAnswerOf(question) : null;
        var node = right is { } correct
            ? new EventClothingCorrectChoiceOnlySelectionNode { correctChoice = correct }
            : new EventClothingSelectionNode();
        node.forceAllOptionsFree = directions.Others.Contains(Free);
        node.narrativeEventType = directions.Others.FirstOrDefault(events.Contains, "None");
        Ask(question, node, directions);
        AddAnswers(question, node, choice => right != null && choice != right);
        foreach (var (answer, choice) in answers.Zip(AllChoices)) DescribeOutfit(node, choice, answer);
    }

    void DescribeOutfit(EventClothingSelectionNode node, SelectedChoice choice, Statement answer)
    {
        if (answer.Directions.Length == 0)
            throw answer.Unlike("* (pyjamas) words #7", "* (keep) words #7", "* (without AccessoryEyewear) words #7");
        var info = node.GetSelectedClothingData(choice);
        info.locHandler = play.HandlerOf(answer);
        foreach (string option in answer.Directions.Where(option => option != Right))
            switch (option.Split(' ', 2))
            {
                case ["if", var condition]: ConditionOf(answer, condition).Feed(node, ConditionPortOf(choice)); break;
                case ["keep"]: info.clothingChoice = ClothingChoice.KeepCurrentClothes; break;
                case ["without", var slots]:
                    (info.clothingChoice, info.categoriesToRemove) = (ClothingChoice.RemoveClothingCategories, slots.Split(' '));
                    info.styleIconCategory = info.categoriesToRemove[0];
                    break;
                default:
                    var outfit = names.Outfit(answer, option);
                    (info.styleCardIdsFemale, info.styleCardIdsMale) = (outfit.FemaleStyles, outfit.MaleStyles);
                    info.styleIconCategory = outfit.female.Keys.First();
                    break;
            }
    }

    void AddApartments(Statement question)
    {
        var answers = AnswersOf(question, 1, 3);
        var node = Add(question, new ApartmentSelectionNode());
        open = [];
        foreach (var (index, answer) in answers.Index())
        {
            var type = answer.Member<EnvironmentSettings.ApartmentType>(answer.Directions.FirstOrDefault(""), "an apartment");
            node.apartmentData.Add(new() { apartmentType = type });
            AddAnswer(answer, new(node, ApartmentSelectionNode.PortOf(index)));
        }
    }
}
