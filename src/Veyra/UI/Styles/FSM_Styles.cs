using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>The two modes for dressing the player: the wardrobe, and character creation. Other modes lead into them.</summary>
public static class FSM_Styles
{
    public const string Wardrobe = "Style", Creation = "StylesFTUE";

    const string LeavingCreation = "Close Style from initial Character Creation";

    static UIPanelService Panels => Service.Get<UIPanelService>();

    [FSMContructor]
    static void ConstructNarrativeFSM(StateMachineConstructor root) => root
        .AddState(new State(Wardrobe, (_, _) => ShowWardrobe()))
        .AddState(new State(Creation, (_, _) => ShowCreation()))
        .AddTransition(Wardrobe, "HubWorld", name: "Transition To Hub From Styles Menu")
        .AddTransition(Wardrobe, "Match3", null, () => Cover(LoadingTransitionId.EnterMatch3), "Transition To Match3 From Styles Menu")
        .AddTransition(Creation, "CreateCharactor", null, () => Cover(LoadingTransitionId.ExitStyleCustomisation), LeavingCreation)
        .AddTransition(Creation, FSM_Narrative.StateName, name: LeavingCreation);

    static void ShowWardrobe()
    {
        Panels.ShowOnly(UIPanelIds.Style);
        Panels.Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(
            coins: true, coinTokens: true, stars: false, lives: false, medals: false, plusIconsShowing: true);
    }

    /// <summary>Players who left the first scene early keep the look they had, which a ready-made one would replace.</summary>
    static void ShowCreation() =>
        Panels.ShowOnly(VeyraCharacterSkinHandler.HasPlayerLook ? UIPanelIds.StylesFTUEVersion : UIPanelIds.StylesFTUEPresets);

    static Task Cover(LoadingTransitionId transition) => Service.Get<ILoadingTransitionService>().ShowTransition(transition);
}
