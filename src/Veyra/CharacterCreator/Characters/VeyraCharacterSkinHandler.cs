using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;

namespace Veyra.CharacterCreator;

/// <summary>Any character in the game: the player, an actor in the story, or a flat picture in place of a figure.</summary>
public sealed partial class VeyraCharacterSkinHandler : CharacterSkinHandler
{
    public const string PlayerCharacterID = "PlayerCharModel";

    /// <summary>The prefix of the ids of flat characters.</summary>
    public const string SpriteCharacterPrefix = "SpriteChar_";

    /// <summary>Whether it changes its rig when the game asks the characters at home to.</summary>
    [Authored] bool isHubWorldCharacter;

    /// <summary>Whether it faces left from the start.</summary>
    [Authored] bool flipCharacter;
    [Authored] Vector2 maleCharacterScale = new(1.15f), femaleCharacterScale = Vector2.One;
    [Authored] SceneObject? spriteCharacterContainer;
    [Authored] SpriteRenderer? spriteCharacterBaseSprite, spriteCharacterAnimationSprite;

    Vector3 defaultCharacterScale = Vector3.One;
    NarrativeSpriteCharacter? spriteCharacter;
    SceneObject? currentSpawnSpriteCharacterTemplate;

    /// <summary>Null for a player who has none yet.</summary>
    static CharacterSkinSaveData? PlayerLook => TryLoad(PlayerCharacterID, isDebug: false, readOnly: true);

    public static bool HasPlayerLook => PlayerLook is not null;

    public static string PlayerCharacterRigTypeId => PlayerLook?.characterRigType ?? Female;

    public static CharacterRigType PlayerCharacterRigType =>
        PlayerCharacterRigTypeId == Female ? CharacterRigType.Female : CharacterRigType.Male;

    public bool IsSpriteCharacter => spriteCharacter != null;

    public bool IsVisible => Object.ActiveSelf;

    public override async Task Initialise(CancellationToken cancellationToken = default)
    {
        if (IsInitialised) return;
        await Service.OnInitialisedAsync<CharacterCustomisationService>();
        if (IsInitialised || IsDestroyed) return;
        defaultCharacterScale = Transform.LocalScale;
        await base.Initialise(cancellationToken);
        if (flipCharacter) FlipCharacterHorizontally();
        if (isHubWorldCharacter)
            EventManager.Listen<RequestRigChangeEvent>((_, request) => ChangeRigForGood(request.rigTypeId).Forget(), this);
    }

    /// <summary>Dresses it in the player's saved look.</summary>
    public Task LoadPlayerSkin(CancellationToken cancellationToken = default)
    {
        (spriteCharacter, canSaveSkinChanges) = (null, true);
        return LoadSkin(PlayerCharacterID, cancellationToken);
    }

    /// <param name="creatorCharacterId">
    /// A name from the characters file, "SpriteChar_" plus a flat character's name, or null or empty for the player.
    /// </param>
    public async Task LoadCharacterSkin(string? creatorCharacterId, CancellationToken cancellationToken = default)
    {
        spriteCharacter = null;
        if (creatorCharacterId is null or "" or PlayerCharacterID) await LoadPlayerSkin(cancellationToken);
        else if (creatorCharacterId.StartsWith(SpriteCharacterPrefix, StringComparison.Ordinal))
        {
            spriteCharacter = await Service.Get<NarrativeCharactersService>().GetSpriteCharacter(creatorCharacterId.Split('_')[1]);
            (actorId, canSaveSkinChanges) = (creatorCharacterId, false);
        }
        else
        {
            var character = Styles.GetCharacterWithCreatorId(creatorCharacterId) ?? throw new InvalidOperationException(
                $"Character with ID [{creatorCharacterId}] could not be located in the CharacterCustomisationService.");
            (actorId, canSaveSkinChanges) = (character.characterName, false);
            CharacterSkinsSaveData = new(actorId, character.rigTypeId, character.appliedSkinsPerCustomisationCategory, isDebugCharacter);
            await GenerateSkin(null, cancellationToken);
        }
    }

    /// <summary>A copy of the player's record, or the look of a new player. The character's own record isn't touched.</summary>
    public static CharacterSkinSaveData LoadPlayerSkinData(VeyraCharacterSkinHandler character) =>
        TryLoad(PlayerCharacterID, isDebug: false) is { } record && !record.HasInvalidSaveData()
            ? record
            : new(PlayerCharacterID, Female, character.GetDefaultSkins(Female), character.isDebugCharacter);

    public override void ShowCharacter()
    {
        if (IsDestroyed) return;
        spriteCharacterContainer.OrNull()?.SetActive(false);
        Destroy(currentSpawnSpriteCharacterTemplate);
        if (spriteCharacter is { } flat && spriteCharacterContainer is { } container) ShowSprite(flat, container);
        else base.ShowCharacter();
        var factor = CharacterRigTypeId == Male && !IsSpriteCharacter ? maleCharacterScale : femaleCharacterScale;
        Transform.LocalScale = defaultCharacterScale * new Vector3(factor, 1);
    }

    /// <summary>Sets the object's scale, from the next time it is shown.</summary>
    public void SetDefaultScale(Vector3 scale) => defaultCharacterScale = scale;

    /// <summary>Makes the figure face left. Its object stays as it is.</summary>
    public void FlipCharacterHorizontally() => SkeletonAnimation.Skeleton?.ScaleX = -1;

    public void UnflipCharacterHorizontally() => SkeletonAnimation.Skeleton?.ScaleX = 1;

    public override async Task SetCharacterRigType(string rigId, CancellationToken cancellationToken = default)
    {
        await base.SetCharacterRigType(rigId, cancellationToken);
        EventManager.Fire(this, new OnCharacterRigChangedEvent { newRigTypeId = rigId });
    }

    public override bool CheckForUnisexVariant(string skinPath, out string variant) =>
        CharacterCustomisationService.CheckForUnisexOptionVariant(this, skinPath, out variant)
        || CanAssignSkinForCurrentRig(variant = CharacterCustomisationService.GetSkinVariantForOtherRig(skinPath));

    public void PlayFaceMoodAnimation(string path) => PlayMood(nameof(CustomisationSlotCategory.Face), path);

    public void PlayBodyMoodAnimation(string path) => PlayMood(nameof(CustomisationSlotCategory.Body), path);

    public void PlayDefaultFaceAnimation() => PlayFaceMoodAnimation(None);

    public void PlayDefaultBodyAnimation() => PlayBodyMoodAnimation(None);

    /// <summary>Shows one of a flat character's other pictures, or its plain one if there is none of that name.</summary>
    public void PlaySpriteCharacterAnimation(string? animationName)
    {
        if (spriteCharacter is null || spriteCharacterBaseSprite is not { } plain || spriteCharacterAnimationSprite is not { } other)
            return;
        var animation = spriteCharacter.Animations.Find(candidate => candidate.AnimationName == animationName);
        plain.Enabled = spriteCharacter.CharacterTemplate == null && animation?.ReplaceBase != true;
        other.Sprite = animation?.AnimationSprite;
        other.Object.SetActive(animation != null);
        if (animation is null) return;
        other.Transform.LocalScale = new(animation.SpriteScale, 1);
        other.Transform.LocalPosition = new(animation.SpriteOffset, 0);
    }

    protected override IEnumerable<string> OnOneShotAnimationsSet()
    {
        if (GetComponent<ShoesSkinHandler>() is not { } shoes) return [];
        shoes.GetAnimationOutputs(
            this, GetSkinDataForCustomisationCategory(CustomisationSlotCategory.ClothingShoes, true), out string pose, out _);
        return IsValidAnimationPath(pose) ? [pose] : [];
    }

    void PlayMood(string categoryId, string path)
    {
        animationsToPlayForCategory.Remove(categoryId);
        PlayAnimationForCategory(categoryId, path);
    }

    void ShowSprite(NarrativeSpriteCharacter flat, SceneObject container)
    {
        HideCharacter();
        container.SetActive(true);
        if (flat.CharacterTemplate is { } template)
        {
            var place = (currentSpawnSpriteCharacterTemplate = template.Instantiate(container)).Transform;
            (place.LocalPosition, place.LocalScale) = (new(flat.Position, 0), place.LocalScale * flat.Scale);
        }
        else if (spriteCharacterBaseSprite is { } plain && flat.CharacterSprite is { } picture)
        {
            plain.Sprite = picture;
            (plain.Transform.LocalPosition, plain.Transform.LocalScale) = (new(flat.Position, 0), new(flat.Scale / picture.Size.X));
        }
        PlaySpriteCharacterAnimation(null);
        Object.SetActive(true);
    }

    async Task ChangeRigForGood(string rigId)
    {
        await SetCharacterRigType(rigId);
        CharacterSkinsSaveData.Save();
    }
}
