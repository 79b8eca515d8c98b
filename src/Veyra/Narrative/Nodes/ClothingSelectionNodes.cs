using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using static Veyra.StoryScenes.NarrativeTrackingService;

namespace Veyra.StoryScenes;

/// <summary>What scenes need to know about the player's figure.</summary>
static class PlayerFigure
{
    public const string Female = "Female", Male = "Male";

    public static string Rig => VeyraCharacterSkinHandler.PlayerCharacterRigTypeId;

    /// <summary>Rewards contain a garment for each figure.</summary>
    public static bool CanWear(Reward style) =>
        Service.Get<CharacterCustomisationService>().GetStyleDataFromStyleId(style.Id, out var rig, out _, out _) && rig.ToString() == Rig;

    public static StyleData? FindStyle(string styleId) =>
        Service.Get<CharacterCustomisationService>().GetStyleDataFromStyleId(styleId, out _, out _, out var style) ? style : null;
}

/// <summary>A question whose answers are outfits. An outfit costs as much as its first garment, unless the player owns that.</summary>
public class EventClothingSelectionNode : MultipleChoiceBase
{
    public enum ClothingChoice { KeepCurrentClothes = 0, NewClothing = 1, RemoveClothingCategories = 2 }

    public sealed class ClothingChoiceInfo
    {
        public ClothingChoice clothingChoice = ClothingChoice.NewClothing;
        public NarrativeLocHandler locHandler = NarrativeLocHandler.Written();
        public string styleIconCategory = "";
        public string[] categoriesToRemove = [];
        public IndividualStyleInfo[] styleCardIdsMale = [], styleCardIdsFemale = [];

        public IndividualStyleInfo[] StylesForPlayer => PlayerFigure.Rig == PlayerFigure.Male ? styleCardIdsMale : styleCardIdsFemale;
    }

    /// <summary>The story event that is active while the player wears the chosen outfit.</summary>
    public string narrativeEventType = nameof(NarrativeStoryEvents.Bedtime);

    public bool forceAllOptionsFree;

    /// <summary>By answer.</summary>
    public ClothingChoiceInfo[] AllClothingChoices { get; } = [new(), new(), new(), new()];

    public static bool HasValidStyleCards(ClothingChoiceInfo info)
    {
        static bool IsFilled(IndividualStyleInfo[] styles) => styles.Length > 0 && styles.All(style => style.styleId.Length > 0);
        if (!IsFilled(info.styleCardIdsFemale)) return false;
        if (IsFilled(info.styleCardIdsMale)) return true;
        EngineLog.Error("Has Female styles selected, but Male styles have not been added.");
        return false;
    }

    public ClothingChoiceInfo GetSelectedClothingData(SelectedChoice choice) => AllClothingChoices[(int)choice];

    public StyleData? GetFirstStyleDataForChoice(SelectedChoice choice) =>
        GetSelectedClothingData(choice).StylesForPlayer is [var first, ..] ? PlayerFigure.FindStyle(first.styleId) : null;

    public List<StyleData> GetStyleDatasForChoice(SelectedChoice choice) =>
        [.. GetSelectedClothingData(choice).StylesForPlayer.Select(style => PlayerFigure.FindStyle(style.styleId)).OfType<StyleData>()];

    public override bool HasChoice(SelectedChoice choice) =>
        GetSelectedClothingData(choice) is var info && (info.clothingChoice != ClothingChoice.NewClothing || HasValidStyleCards(info));

    public override NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice) => GetSelectedClothingData(choice).locHandler;

    public override string GetCurrencyCodeForChoice(SelectedChoice choice) =>
        GetFirstStyleDataForChoice(choice)?.PurchaseCurrencyType ?? "CN";

    public override int GetCurrencyCostForChoice(SelectedChoice choice)
    {
        if (forceAllOptionsFree || GetSelectedClothingData(choice).clothingChoice != ClothingChoice.NewClothing) return 0;
        return GetFirstStyleDataForChoice(choice) is { } style && !style.IsOwned() ? style.PurchaseCost : 0;
    }

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers()
    {
        var texts = base.GetNarrativeLocHandlers();
        foreach (var (index, info) in AllClothingChoices.Index()) texts[$"Clothing0{index + 1}"] = info.locHandler;
        return texts;
    }

    public override void ResolveNode()
    {
        bool hasChanged = GetSelectedClothingData(selectedChoice).clothingChoice != ClothingChoice.KeepCurrentClothes;
        Service.Get<NarrativeTrackingService>().SetNarrativeEventStatus(narrativeEventType, hasChanged);
    }
}

/// <summary>A choice of outfits that repeats until the right one is chosen.</summary>
public sealed class EventClothingCorrectChoiceOnlySelectionNode : EventClothingSelectionNode
{
    public SelectedChoice correctChoice;

    bool selectedCorrectChoice;
    List<SelectedChoice> choicesRemaining = [];

    public override bool FallbackToThisNodeWhenDialogueIsOver => !selectedCorrectChoice;

    public bool HasChoiceBeenSelectedPreviously(SelectedChoice choice) => !choicesRemaining.Contains(choice);

    public int GetRemainingChoicesCount() => choicesRemaining.Count;

    public override void InitialiseNode() => (choicesRemaining, selectedCorrectChoice) = ([.. AllChoices.Where(CanSelectChoice)], false);

    public override void OnChoiceSelected(SelectedChoice choice)
    {
        base.OnChoiceSelected(choice);
        selectedCorrectChoice = choice == correctChoice;
    }

    public override void ResolveNode()
    {
        choicesRemaining.Remove(selectedChoice);
        base.ResolveNode();
    }

    public override List<NarrativeNodeBase> GetNextNodesWhenSkipped() => NodesOn(OutputPortOf(correctChoice));
}
