using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.VeyraCharacterSkinHandler;

namespace Veyra.UI;

/// <summary>Quick character creation: roll the dice until a face pleases, then go on with the story or customise the details.</summary>
public sealed class PNL_CharacterCreate : UIPanel
{
    [Authored] CharacterSpot spot = null!;
    [Authored] string mood = "";

    readonly PressGuard guard = new();

    public void UI_RandomizeButtonClicked() =>
        guard.Run(
            () => spot.Character?.RandomiseStyle(StyleCollectionType.Appearance, RandomisationConstraints.None) ?? Task.CompletedTask);

    public void UI_StartButtonClicked() => guard.Run(() => SaveAndGo("Character create 'start'", FSM_Narrative.StateName));

    public void UI_StyleButtonClicked() => guard.Run(() => SaveAndGo("Character create 'style'", FSM_Styles.Creation));

    protected override void OnTurnOn()
    {
        spot.Show(null, mood).Forget();
        EventManager.Fire(this, new CharacterCreationStartEvent());
    }

    protected override void OnTurnOff() => spot.Clear();

    async Task SaveAndGo(string reason, string state)
    {
        if (spot.Character is not { } character) return;
        character.SaveCharacterSkinsData();
        await AsyncCall.Try(SaveData.SaveAsync(reason, onlySaveIfChanged: false));
        await GameFSM.FSM.ChangeStateAsync(state);
    }
}
