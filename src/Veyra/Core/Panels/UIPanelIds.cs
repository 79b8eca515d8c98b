using Larkspur.UIPanels;

namespace Veyra.Core;

/// <summary>The screens, as their templates name them. Odd spellings are part of the names.</summary>
public static class UIPanelIds
{
    public static readonly PanelID HubWorldMenu = "HubWorld_Menu";
    public static readonly PanelID HubWorldEnvironmentDecorations = "HubWorld_EnvironmentDecorations";
    public static readonly PanelID Header = "Header";
    public static readonly PanelID Settings = "Settings";
    public static readonly PanelID Currency = "Currency";
    public static readonly PanelID Splash = "Splash";
    public static readonly PanelID Loading = "Loading";
    public static readonly PanelID UnobtrusiveLoadingIcon = "UnobtrusiveLoadingIcon";
    public static readonly PanelID SceneTransitionOverlay = "SceneTransitionOverlay";
    public static readonly PanelID RapidSceneTranstionEffect = "RapidSceneTranstionEffect";
    public static readonly PanelID Darkenator = "Darkenator";
    public static readonly PanelID FTUEDialogue = "FTUEDialogue";
    public static readonly PanelID Match3 = "Match3";
    public static readonly PanelID Match3Background = "Match3Background";
    public static readonly PanelID Match3SectionBorder = "Match3SectionBorder";
    public static readonly PanelID EORLose = "EORLose";
    public static readonly PanelID Rewards = "Rewards";
    public static readonly PanelID PreGame = "PreGame";
    public static readonly PanelID ExitMatch3 = "ExitMatch3";
    public static readonly PanelID TaskSelection = "TaskSelection";
    public static readonly PanelID CustomisationTaskSelection = "CustomisationTaskSelection";
    public static readonly PanelID Narrative = "Narrative";
    public static readonly PanelID NarrativeDebugMenu = "NarrativeDebugMenu";
    public static readonly PanelID APIViewer = "APIViewer";
    public static readonly PanelID Style = "Style";
    public static readonly PanelID StylesFTUEVersion = "StylesFTUEVersion";
    public static readonly PanelID StylesFTUEPresets = "StylesFTUEPresets";
    public static readonly PanelID CourtCaseLose = "CourtCaseLose";
    public static readonly PanelID CourtCaseWon = "CourtCaseWon";
    public static readonly PanelID CourtCaseAcedIt = "CourtCaseAcedIt";
    public static readonly PanelID CourtCaseVerdictGuilty = "CourtCaseVerdictGuilty";
    public static readonly PanelID CourtCaseVerdictNotGuilty = "CourtCaseVerdictNotGuilty";
    public static readonly PanelID ChapterComplete = "ChapterComplete";
    public static readonly PanelID TaskCompletedRewards = "TaskCompletedRewards";
    public static readonly PanelID DailyRewards = "DailyRewards";
    public static readonly PanelID Mailbox = "Mailbox";
    public static readonly PanelID VisitFriend = "VisitFriend";
    public static readonly PanelID Store = "Store";
    public static readonly PanelID PhotoMode = "PhotoMode";
    public static readonly PanelID Decoration = "Decoration";
    public static readonly PanelID CharacterCreate = "CharacterCreate";
    public static readonly PanelID ApartmentSelection = "ApartmentSelection";
    public static readonly PanelID ApartmentCustomisation = "ApartmentCustomisation";
    public static readonly PanelID Phone = "Phone";
    public static readonly PanelID NewJob = "NewJob";
    public static readonly PanelID FashionBoost = "FashionBoost";
    public static readonly PanelID PiggyBank = "PiggyBank";
    public static readonly PanelID ReputationCard = "ReputationCard";
    public static readonly PanelID IntroBoosters = "IntroBoosters";
}
