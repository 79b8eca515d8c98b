using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;

namespace Veyra.UI;

/// <summary>Saves the player's look in their generic data, or restores it.</summary>
public sealed class ClothingRestorePointScreenHandler : UnseenScreenHandler<ClothingRestorePointNode>
{
    const string SaveKey = "ClothingRestorePoint";

    public override int Order => 0;

    /// <summary>The player has changed clothes outside the scene: from now on, this is the look to restore.</summary>
    internal static void NoteAnew(string look)
    {
        if (SaveData.GetString(SaveKey) != "") SaveData.SetString(SaveKey, look);
    }

    public override async Task OnAfterResolvedNodeAsync()
    {
        if (Service.Get<NarrativeCharactersService>().PlayerCharacterModel is not { } player) return;
        var look = player.CharacterSkinsSaveData;
        if (HandledNode!.restorePointResolution == ClothingRestorePointNode.RestorePointResolution.SaveClothing)
            SaveData.SetString(SaveKey, look.GetSaveDataAsJson());
        else if (SaveData.GetString(SaveKey, "") is { Length: > 0 } noted)
        {
            look.SetSaveDataViaJson(noted);
            look.Save();
            await player.GenerateSkin(new CharacterSkinHandler.SkinGenerationRules { forceDefaultSkinGeneration = false });
        }
    }
}

public sealed class SetTempPlayerClothingScreenHandler : UnseenScreenHandler<SetTempPlayerClothingNode>
{
    public override int Order => 0;

    public override Task OnAfterResolvedNodeAsync()
    {
        var styles = PlayerFigure.Rig == PlayerFigure.Male ? HandledNode!.styleCardIdsMale : HandledNode!.styleCardIdsFemale;
        var player = Service.Get<NarrativeCharactersService>().PlayerCharacterModel;
        return player?.ShowPreviewStyle(styles.Select(style => style.styleId)) ?? Task.CompletedTask;
    }
}

/// <summary>Sends the player off to create their character, and continues when they are back.</summary>
public sealed class NarrativeCustomiseCharacterScreenHandler : WaitingScreenHandler<CustomiseCharacterNode>
{
    public override int Order => 2;

    protected override async Task Play(CustomiseCharacterNode node)
    {
        await GameFSM.FSM.ChangeStateAsync(FSM_Styles.Creation);
        await Wait.Until(() => GameFSM.FSM.IsInState(FSM_Narrative.StateName));
        if (Service.Get<NarrativeCharactersService>().PlayerCharacterModel is { } player) await player.LoadPlayerSkin();
        string place = Service.Get<EnvironmentService>().CurrentEnvironmentId ?? "";
        EventManager.Fire(this, new EnvironmentLoadedEvent { EnvironmentId = place, IsInNarrative = true });
    }
}
