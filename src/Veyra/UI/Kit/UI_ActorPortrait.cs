using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.StoryScenes.NarrativeActorDatabaseOverride;

namespace Veyra.UI;

/// <summary>
/// Shows a story character's face in the image on its object: their own picture, or else a headshot of their figure.
/// </summary>
public sealed class UI_ActorPortrait : Component
{
    int latestRequest;

    static NarrativeActorDatabaseOverride Cast => Service.Get<NarrativeAssetsService>().ActorDatabase;

    public void Show(string actorId) => Show(Cast.GetCharacterDataAsVeyraCharacter(actorId)).Forget();

    /// <summary>Compares English names, as that is how a task names its giver.</summary>
    public void ShowGiverOf(TaskNode task) => Show(Array.Find(Cast.narrativeCharacters,
        actor => LocManager.GetTextViaLocHashID(actor.characterName.locId, LocLanguages.English) == task.taskCharacterDisplay)).Forget();

    /// <summary>Any picture in place of a face; null for none.</summary>
    public void ShowPicture(Sprite? picture)
    {
        latestRequest++;
        var image = GetComponent<Image>()!;
        (image.Sprite, image.Enabled) = (picture, picture != null);
    }

    async Task Show(OverrideCharacterData? actor)
    {
        ShowPicture(actor?.phoneIcon);
        if (actor is not { phoneIcon: null, creatorCharacterId.Length: > 0 }) return;
        int request = latestRequest;
        var headshot = await Service.Get<HeadShotRenderService>().GetActorHeadshot(actor.creatorCharacterId);
        if (request == latestRequest && !IsDestroyed) ShowPicture(headshot);
    }
}
