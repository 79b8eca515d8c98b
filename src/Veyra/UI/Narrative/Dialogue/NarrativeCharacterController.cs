using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.CharacterCreator;
using Veyra.EnvironmentCustomisation;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.ActorStandingPositions;

namespace Veyra.UI;

/// <summary>
/// A place on one of the story's screens for one actor at a time, whose feet are at this object. Each actor has a single figure,
/// which the places hand over to each other: an actor who is already in sight walks on from there instead of entering again.
/// </summary>
public sealed class NarrativeCharacterController : BaseBehaviour
{
    const string PhoneMoodPrefix = "Phone";

    /// <summary>The distance from a place to where its actor is out of sight, in any window.</summary>
    const float SidewaysOut = 1250, DownwardsOut = 1150;

    /// <summary>Seconds.</summary>
    [Authored] float actorRevealSpawnDuration = 0.34f;

    /// <summary>The skin that goes with the phone moods, by rig.</summary>
    [Authored] Dictionary<string, string> phonePropsPerRig = [];

    [Authored] ActorNotice? relationshipNotice, professionalismNotice;

    Dictionary<string, JsonSaveDataClasses.SkinData> restorePointSkins = [];
    Vector3 walkStart, walkEnd, startScale;
    float walked = 1;
    bool isLeaving, isWaiting;
    EnvironmentScene? placeLeft;

    public string NarrativeCharacterId { get; private set; } = "";
    public string CurrentMood { get; private set; } = nameof(ActorMood.Idle);
    public ActorStandingPositions CurrentStancePos { get; private set; } = LeftSide;

    public NarrativeCharacterContainer CharacterContainer => field ??= GetComponentInChildren<NarrativeCharacterContainer>(true)
        ?? throw new InvalidOperationException($"{Name} is missing a component in children: NarrativeCharacterContainer");

    public bool IsVisible => Object.ActiveSelf && CharacterContainer.HasVisibleCharacter;

    /// <summary>Seconds until the actor stands still.</summary>
    public float TimeToArrive => (1 - walked) * WalkDuration;

    VeyraCharacterSkinHandler Figure => CharacterContainer.CurrentCharacter;
    Transform Feet => CharacterContainer.Transform;
    float WalkDuration => actorRevealSpawnDuration / (PNL_VeyraNarrative.FastForwardNarrative ? 5 : 1);

    Vector3 Offstage => CurrentStancePos switch
    {
        LeftSide => new(-SidewaysOut, 0, 0),
        RightSide => new(SidewaysOut, 0, 0),
        _ => new(0, -DownwardsOut, 0),
    };

    /// <summary>An actor who enters from the right has the whole stage to cross to a place on the left.</summary>
    Vector3 Crossing => CurrentStancePos == RightSide ? new(Math.Max(0, -2 * Transform.LocalPosition.X), 0, 0) : default;

    static EnvironmentScene? Place => Service.Get<EnvironmentService>().CurrentEnvironmentScene.OrNull();

    static NarrativeActorDatabase Actors => NarrativeController.Instance.ActorDatabase;

    /// <summary>Brings an actor here, who must have been loaded with the scene. The previous actor leaves.</summary>
    public void Show(string narrativeCharacterId, string moodId, ActorStandingPositions stance) =>
        RevealCharacter(narrativeCharacterId, moodId, stance, stance);

    /// <inheritdoc cref="Show"/>
    /// <param name="from">The side from which the actor comes in, unless they are in sight.</param>
    public void RevealCharacter(string narrativeCharacterId, string moodId, ActorStandingPositions stance, ActorStandingPositions from)
    {
        if (narrativeCharacterId.Length == 0)
        {
            EngineLog.Warning("No valie character Id was passed in. So we will show the Player as a fallback.", this);
            narrativeCharacterId = Actors.PlayerCharacter!.characterId;
        }
        if (!IsVisible || NarrativeCharacterId != narrativeCharacterId)
        {
            Hide();
            CurrentStancePos = from;
            if (!TakeOver(narrativeCharacterId)) return;
        }
        SetStance(stance);
        SetMood(moodId);
        SetBrightness(1);
    }

    public void ShowPlayerCharacter(string moodId, ActorStandingPositions stance = LeftSide) =>
        Show(Actors.PlayerCharacter!.characterId, moodId, stance);

    /// <summary>Frees the place at once. Its actor walks off, unless another place wants them.</summary>
    public void Hide()
    {
        if (IsVisible && Object.ActiveInHierarchy && !isLeaving) GetComponentInParent<StageWings>()?.FindFreePlace()?.SeeOff(this);
        CharacterContainer.HideCharacter();
        HideActorChangeStatusImmediate();
        (NarrativeCharacterId, walked, isLeaving, isWaiting) = ("", 1, false, false);
        Object.SetActive(false);
    }

    /// <summary>Figures are drawn looking to the right: all but those on the left are mirrored.</summary>
    public void SetStance(ActorStandingPositions standPos)
    {
        CurrentStancePos = standPos;
        if (standPos == LeftSide) Figure.UnflipCharacterHorizontally();
        else Figure.FlipCharacterHorizontally();
    }

    public void SetMood(string moodId)
    {
        CurrentMood = moodId;
        if (Figure.IsSpriteCharacter) Figure.PlaySpriteCharacterAnimation(moodId);
        else
        {
            string pose = Figure.AnimationPath(moodId);
            if (Figure.SkeletonData?.FindAnimation(pose) != null) Figure.PlayBodyMoodAnimation(pose);
            else Figure.PlayDefaultBodyAnimation();
            ResolvePropItems(Figure, moodId).Forget();
        }
    }

    public void SetBrightness(float brightness) => Figure.SetBrightness(brightness);

    /// <summary>Afterwards the actor returns to their mood.</summary>
    /// <returns>False if they know no such gesture; the callback is then never called.</returns>
    public bool PlayGesture(string gesture, Action? onComplete = null)
    {
        if (gesture.Length == 0 || Figure.IsSpriteCharacter) return false;
        string path = Figure.AnimationPath(char.ToUpperInvariant(gesture[0]) + gesture[1..]);
        if (Figure.SkeletonData?.FindAnimation(path) is null) return false;
        Figure.PlayOneShotAnimation(path, onComplete: onComplete);
        return true;
    }

    public void ShowRelationshipChangeStatus(ModifyRelationshipNode node)
    {
        if (Actors.GetCharacterData(node.characterId) is { } actor) relationshipNotice?.Show(node.relationshipPoints, actor.characterName);
    }

    public void ShowProfessionalismChangeStatus(ModifyPlayerProfessionalismScoreNode node)
    {
        if (node.scoreModifierType == ModifyPlayerProfessionalismScoreNode.ScoreModifierType.ModifyScore)
            professionalismNotice?.Show(node.value);
    }

    /// <summary>Shrinks both notices out of sight.</summary>
    public void HideActorChangeStatus()
    {
        relationshipNotice?.Hide();
        professionalismNotice?.Hide();
    }

    public void HideActorChangeStatusImmediate()
    {
        relationshipNotice?.Object.SetActive(false);
        professionalismNotice?.Object.SetActive(false);
    }

    // Trying on clothes. Each attempt starts from the restore point.

    public void CreateRestorePointForCurrentSkinChoices() => restorePointSkins = Figure.CreateRestorePointForCurrentSkinChoices();

    public Task ShowStylePreview(IEnumerable<string> styleIds) => Figure.ShowPreviewStyle(restorePointSkins, styleIds);

    public Task ShowStylePreview(NarrativeTrackingService.IndividualStyleInfo[] styleCardIds) =>
        ShowStylePreview(styleCardIds.Select(style => style.styleId));

    /// <summary>Tries on an item of the story; one that can't be worn returns to the restore point.</summary>
    public Task ShowStylePreview(string itemId) =>
        ShowStylePreview(
            NarrativeController.Instance.NarrativeItemsDatabase.GetItemData(itemId) as NarrativeItemsDatabaseOverride.ClothingItemData);

    /// <inheritdoc cref="ShowStylePreview(string)"/>
    public Task ShowStylePreview(NarrativeItemsDatabaseOverride.ClothingItemData? clothingData) =>
        clothingData is null ? HideStylePreview() : ShowStylePreview([clothingData.styleId]);

    public Task ShowEmptyPreviewStyle(string[] categoriesToRemove)
    {
        Figure.CharacterSkinsSaveData.ApplySkins(restorePointSkins);
        return Figure.ShowEmptyPreviewStyle(categoriesToRemove);
    }

    public Task HideStylePreview() => IsVisible ? Figure.RestoreSkinsViaRestorePoint(restorePointSkins) : Task.CompletedTask;

    public void SaveAppliedSkins() => Figure.SaveCharacterSkinsData();

    protected override void Update()
    {
        if (walked >= 1) return;
        walked = Math.Min(1, walked + Clock.DeltaTime / WalkDuration);
        PlaceFeet();
        if (walked >= 1 && isLeaving) Hide();
    }

    bool TakeOver(string actorId)
    {
        NarrativeCharacterId = actorId;
        string? figureId = Actors.IsPlayerCharacter(actorId)
            ? NarrativeCharactersService.PlayerCharacterId
            : Service.Get<NarrativeAssetsService>().NarrativeToCharacterSkinId(actorId);
        if (figureId is null) return false;

        var figure = Service.Get<NarrativeCharactersService>().GetCharacter(figureId);
        var from = figure.Object.ActiveInHierarchy ? figure.Transform.Parent : LeaveOtherClothes();
        Object.SetActive(true);
        walkStart = from is null ? Offstage + Crossing : Transform.InverseTransformPoint(from.Position);
        startScale = new(from is null ? 1 : from.WorldScale.Y / Transform.WorldScale.Y);
        (walkEnd, walked) = (Vector3.Zero, walkStart.Length() < 1 ? 1 : 0);
        CharacterContainer.ShowCharacter(figureId);
        PlaceFeet();
        return true;
    }

    /// <summary>The same person in other clothes is a separate actor, who disappears as this one appears.</summary>
    /// <returns>Where the other one stood, if there was one.</returns>
    Transform? LeaveOtherClothes()
    {
        static int? NameAt(NarrativeCharacterController place) => Actors.GetCharacterData(place.NarrativeCharacterId)?.characterName.locId;
        var others = GetComponentInParent<StageWings>(includeInactive: true)?.GetComponentsInChildren<NarrativeCharacterController>();
        var other = others?.Find(place => place != this && place.IsVisible && NameAt(place) == NameAt(this));
        if (other is null) return null;
        other.isLeaving = true;     // without a walk
        other.Hide();
        return other.Feet;
    }

    /// <summary>Makes an actor wait here until it is known whether the next line needs them.</summary>
    void SeeOff(NarrativeCharacterController place)
    {
        CurrentStancePos = place.CurrentStancePos;
        TakeOver(place.NarrativeCharacterId);
        SetStance(place.CurrentStancePos);
        if (Figure.IsSpriteCharacter) SetMood(place.CurrentMood);
        (walkEnd, walked, isLeaving, isWaiting, placeLeft) = (walkStart, 1, true, true, Place);
        PlaceFeet();
    }

    /// <summary>Makes a waiting actor walk off, or just vanish if the scene has moved to another place.</summary>
    internal void GoOff()
    {
        if (!isWaiting) return;
        isWaiting = false;
        if (placeLeft == Place) (walkEnd, walked) = (walkStart + Offstage, 0);
        else Hide();
    }

    void PlaceFeet()
    {
        float share = Eases.Apply(isLeaving ? Ease.InQuad : Ease.OutCubic, walked);
        Feet.LocalPosition = Vector3.Lerp(walkStart, walkEnd, share);
        Feet.LocalScale = isLeaving ? startScale : Vector3.Lerp(startScale, Vector3.One, share);
    }

    /// <summary>Checks the figure and not the last mood, since it may have come from another place with a phone in its hand.</summary>
    Task ResolvePropItems(VeyraCharacterSkinHandler figure, string mood)
    {
        bool needsPhone = mood.StartsWith(PhoneMoodPrefix, StringComparison.Ordinal);
        if (needsPhone == figure.IsWearingSkin(CustomisationSlotCategory.Prop)) return Task.CompletedTask;
        if (!needsPhone) return figure.RemoveSkin(CustomisationSlotCategory.Prop);
        return phonePropsPerRig.TryGetValue(figure.CharacterRigTypeId, out string? phone)
            ? figure.AddSkin(CustomisationSlotCategory.Prop, new JsonSaveDataClasses.SkinData { skinName = phone })
            : Task.CompletedTask;
    }
}

/// <summary>
/// Places that belong to no screen, for actors without a place on the current one. If that screen only overlays the stage, they stay
/// where they are, ready for the next line; otherwise they walk off.
/// </summary>
public sealed class StageWings : Component
{
    [Authored] NarrativeCharacterController[] places = [];

    static bool IsStageKept => NarrativeController.Instance.CurrentScreenHandlers
        .Exists(static tracker => tracker.screenHandler is { KeepsStage: true, Object.ActiveSelf: true });

    public NarrativeCharacterController? FindFreePlace() => Array.Find(places, static place => !place.IsVisible);

    protected override void LateUpdate()
    {
        if (IsStageKept) return;
        foreach (var place in places) place.GoOff();
    }
}
