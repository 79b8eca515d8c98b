namespace Veyra.StoryScenes;

/// <summary>A stand-in for all screens of a scene: reads a batch a frame, unseen, and gives the first answer that is free.</summary>
public sealed class StandInReader : NarrativeScreenHandlerBase
{
    public override Type[] NodeTypesToHandle => [typeof(NarrativeNodeBase)];

    public override bool IsReadyToMoveOn => true;

    public override int Order => int.MaxValue;

    public override void StartHandler()
    {
        if (GetNodeOfType<MultipleChoiceBase>(NodesToResolve) is not { } question) return;
        question.OnChoiceSelected(question is EventClothingCorrectChoiceOnlySelectionNode outfits ? outfits.correctChoice
            : MultipleChoiceBase.AllChoices.FirstOrDefault(choice => question.CanSelectChoice(choice) && !question.IsPaidChoice(choice)));
    }
}
