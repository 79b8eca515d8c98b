using Larkspur.Localisation;
using Veyra.Core;

namespace Veyra.StoryScenes;

// Nodes that are only seen or heard: they hold what their screen handler shows, and change nothing permanently.

public sealed class SetBackgroundEnvironmentNode : NarrativeNodeBase
{
    public string environmentId = "";

    /// <summary>For furnished rooms, which have no second picture in another light.</summary>
    public bool isNight;
}

public sealed class ScreenEffectNode : NarrativeNodeBase
{
    public enum ScreenEffect { FadeToBlack = 0, FadeInScreen = 1 }

    public ScreenEffect screenEffect;

    /// <summary>Seconds.</summary>
    public float screenEffectDuration = 0.5f;
}

public sealed class DreamSequenceNode : NarrativeNodeBase
{
    public enum DreamSequenceFlow { StartDream = 0, EndDream = 1 }

    public string dreamSequenceFlowChoice = nameof(DreamSequenceFlow.StartDream);

    public DreamSequenceFlow DreamSequenceFlowType => Enum.TryParse(dreamSequenceFlowChoice, out DreamSequenceFlow flow) ? flow : default;
}

public enum AudioFlag { Play = 0, PlayIfNotAlreadyPlaying = 1, PauseMusic = 2, Stop = 3 }

public sealed class AudioNode : NarrativeNodeBase
{
    public AudioFlag audioFlag;
    public string audioId = "";

    public override bool RequiresScreenHandler => false;

    public override void ResolveNode()
    {
        if (audioId.Length == 0) return;
        switch (audioFlag)
        {
            case AudioFlag.Play:
            case AudioFlag.PlayIfNotAlreadyPlaying when !Audio.IsPlaying(audioId): Audio.Play(audioId); break;
            case AudioFlag.PauseMusic when Audio.IsMusicPaused: Audio.ResumeMusic(); break;
            case AudioFlag.PauseMusic: Audio.PauseMusic(); break;
            case AudioFlag.Stop: Audio.Stop(audioId); break;
        }
    }
}

public sealed class ShowItemNode : NarrativeNodeBase
{
    public string itemType = NarrativeItemsDatabaseOverride.ClothingItemType, itemId = "";

    /// <summary>Who stands next to the item and says the line; empty for nobody.</summary>
    public string visibleCharacterId = "";

    public NarrativeLocHandler dialogueLocHandler = NarrativeLocHandler.Written();

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers() => new() { [""] = dialogueLocHandler };
}

public sealed class ShowTooltipNode : NarrativeNodeBase
{
    public LocID Text = 0;
    public bool AutoHide = true;
}

public sealed class HideTooltipNode : NarrativeNodeBase;

/// <summary>Runs a lesson of the tutorial.</summary>
public sealed class FTUENode : NarrativeNodeBase
{
    public FTUESectionId ftueSectionId = FTUESectionId.TasksMenuTask01Introduction;
}

/// <summary>Dresses the player temporarily, without saving anything.</summary>
public sealed class SetTempPlayerClothingNode : NarrativeNodeBase
{
    public NarrativeTrackingService.IndividualStyleInfo[] styleCardIdsMale = [], styleCardIdsFemale = [];
}

/// <summary>Saves what the player wears, or restores it, even if the scene is skipped.</summary>
public sealed class ClothingRestorePointNode : NarrativeNodeBase
{
    public enum RestorePointResolution { SaveClothing = 0, RestoreClothing = 1 }

    public RestorePointResolution restorePointResolution;

    public override NodeExecutionRequirement NodeExecutionRequirement => NodeExecutionRequirement.Essential;
}

/// <summary>Sends the player to customise their character.</summary>
public sealed class CustomiseCharacterNode : NarrativeNodeBase;

/// <summary>Shows the apartment that was chosen.</summary>
public sealed class ApartmentResultsNode : NarrativeNodeBase
{
    public EnvironmentSettings.ApartmentType selectedApartment;
}

public sealed class PlaceEnvironmentItemNode : NarrativeNodeBase
{
    public string itemId = "", hideItemCategory = "";
}

/// <summary>A first look at the decoration screen.</summary>
public sealed class ShowEnvironmentCustomisationFTUE : NarrativeNodeBase;

/// <summary>Shows all moods of some actors.</summary>
public sealed class DebugNode_ShowAllActorMoods : NarrativeNodeBase
{
    public string[] charactersToShow = [];
}

/// <summary>A marker in a scene, without any effect.</summary>
public sealed class AnalyticsNode : NarrativeNodeBase
{
    public string analyticsEventName = "";
}

/// <inheritdoc cref="AnalyticsNode"/>
public sealed class EnterCharacterNameNode : NarrativeNodeBase;
