using Larkspur.Localisation;
using Veyra.Core;
using static Veyra.Core.EnvironmentSettings;

namespace Veyra.StoryScenes;

// Nodes other than questions that decide how a scene continues.

public sealed class StartingNode : NarrativeNodeBase;

/// <summary>Continues as usual unless its condition is false.</summary>
public sealed class NarrativeBranchNode : NarrativeNodeBase
{
    public const string ConditionPort = "inputResultNode", FalsePort = "connectionWhenFalse";

    public override bool RequiresScreenHandler => false;

    public override List<NarrativeNodeBase> GetNextNodes() => NodesOn(GetCondition(ConditionPort) == false ? FalsePort : NextPort);
}

public sealed class RelationshipBranchNode : NarrativeNodeBase
{
    public const string FailPort = "nextNodeWhenFailCondition";

    public string characterId = "";
    public int relationshipPointsToCheck = 1;
    public CheckType relationshipCheckType = CheckType.GreaterThanOrEqualTo;

    public override List<NarrativeNodeBase> GetNextNodes()
    {
        int points = NarrativeController.Instance.RelationshipController.GetRelationshipPoints(characterId);
        return NodesOn(relationshipCheckType.Holds(points, relationshipPointsToCheck) ? NextPort : FailPort);
    }
}

/// <summary>A choice between the keys to several apartments.</summary>
public sealed class ApartmentSelectionNode : NarrativeNodeBase
{
    public sealed class ApartmentData
    {
        public ApartmentType apartmentType;
    }

    public List<ApartmentData> apartmentData = [];

    public ApartmentType SelectedApartmentType { get; private set; }

    public static string PortOf(int index) => $"apptOutput{index}";

    public void SetSelectedApartment(ApartmentType type) => SelectedApartmentType = type;

    public override void InitialiseNode() => SelectedApartmentType = ApartmentType.Level1;

    public override List<NarrativeNodeBase> GetNextNodes() => apartmentData.Count == 0
        ? base.GetNextNodes()
        : NodesOn(PortOf(Math.Max(0, apartmentData.FindIndex(apartment => apartment.apartmentType == SelectedApartmentType))));
}

/// <summary>A choice of furniture. Each piece except the first can have its own path, and so can choosing none.</summary>
public sealed class CustomiseEnvironmentNode : NarrativeNodeBase
{
    public HubWorldEnvironments environmentType;
    public int environmentLevel, customisationCategoryType, selectedChoice;

    public EnvironmentLevel EnvironmentLevel => new(Math.Max(1, environmentLevel));

    public static string PortOf(int itemIndex) => itemIndex switch
    {
        -1 => "choiceNoneSelectedOuput",
        >= 1 and <= 4 => $"choice0{itemIndex + 1}SelectedOuput",
        _ => NextPort,
    };

    public void OnEnvironmentItemSelected(int itemIndex) => selectedChoice = itemIndex;

    public override List<NarrativeNodeBase> GetNextNodes() =>
        NodesOn(IsConnected(PortOf(selectedChoice)) ? PortOf(selectedChoice) : NextPort);
}

/// <summary>One screen of the player's phone.</summary>
public sealed class PhoneNode : NarrativeNodeBase
{
    public enum PhoneMenuOptions { Show_Messages = 0, Show_Choice = 1, Show_Contact = 2, Show_Time = 3, Phone_Call = 4 }

    public enum PhoneCallState { Start_Call = 0, End_Call = 1 }

    public enum PlayerMoodChange { RetainPrevious = 0, SetNewMood = 1 }

    public sealed class PhoneMessage
    {
        public string characterID = "";
        public LocID headerLocId = 0, messageLocId = 0;
        public PlayerMoodChange playerMoodChange;
        public string newPlayerMood = nameof(ActorMood.Angry);
    }

    public sealed class PhoneChoice
    {
        public string currencyCode = MultipleChoiceBase.PremiumCurrency;
        public int choiceCost;
        public LocID choiceLoc = 0;
    }

    public const string PremiumPort = "premiumChoiceOutput";

    public string phoneMenuTypeId = nameof(PhoneMenuOptions.Show_Messages);
    public string phoneOwnerId = "", playerStartMood = nameof(ActorMood.Concerned);

    public bool useDefaultPhoneBG, phoneShowAlarm;
    public string phoneBackgroundCharId = "", displayTimeString = "09:42";

    public string[] correspondentSpeakerIds = [""];
    public PhoneMessage[] phoneMessages = [];

    public PhoneChoice[] phoneChoices = [];
    public bool premiumChoiceSelected;

    public string contactId = "", newContactPhoneNumber = "";
    public string phoneCallState = nameof(PhoneCallState.Start_Call);

    public PhoneMenuOptions PhoneMenuConfiguration => Enum.TryParse(phoneMenuTypeId, out PhoneMenuOptions menu) ? menu : default;

    public string ContactId => contactId;

    public int PremiumChoiceCost =>
        Array.Find(phoneChoices, choice => choice is { currencyCode: MultipleChoiceBase.PremiumCurrency, choiceCost: > 0 })?.choiceCost
            ?? 0;

    public void SetPremiumChoiceSelected(bool selected) => premiumChoiceSelected = selected;

    public override List<NarrativeNodeBase> GetNextNodes() => NodesOn(premiumChoiceSelected ? PremiumPort : NextPort);
}
