using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>The game mode for the story's scenes. It doesn't end by itself: a script decides where the player goes after a scene.</summary>
public static class FSM_Narrative
{
    public const string StateName = "Narrative";

    const string CreateCharacter = "CreateCharactor";

    static UIPanelService Panels => Service.Get<UIPanelService>();

    [FSMContructor]
    static void ConstructNarrativeFSM(StateMachineConstructor root) => root
        .AddState(new State(StateName, (_, _) => ShowStage(), _ => AskToQuitOnEscape(), _ => Panels.Hide(UIPanelIds.Narrative)))
        .AddState(new State(CreateCharacter, (_, _) => Panels.ShowOnly(UIPanelIds.CharacterCreate)))
        .AddTransition(StateName, "Match3", name: "Transition to Match 3 from Narrative due to insufficient currency")
        .AddTransition(StateName, FSM_TaskMenu.StateName, null, Leave, "Transition To Tasks Menu From Narrative Scene")
        .AddTransition(StateName, "HubWorld", null, Leave, "Transition To Hub World after Intro Narrative")
        .AddTransition(StateName, CreateCharacter, null, () => Cover(LoadingTransitionId.Other), "Create Character from Narrative")
        .AddTransition(StateName, "StylesFTUE", name: "Create Character from Narrative")
        .AddTransition(CreateCharacter, StateName, name: "Return to Narrative after creating character");

    static void ShowStage()
    {
        if (!Panels.PanelIsActive(UIPanelIds.Narrative)) Panels.ShowOnly(UIPanelIds.Narrative);
    }

    static void AskToQuitOnEscape()
    {
        if (BackKey.Take()) VeyraHelpers.AskUserIfWantCloseApp();
    }

    static Task Leave() => Cover(LoadingTransitionId.ExitNarrativeTask);

    static Task Cover(LoadingTransitionId transition) => Service.Get<ILoadingTransitionService>().ShowTransition(transition);
}
