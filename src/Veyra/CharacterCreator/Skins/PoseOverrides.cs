using Larkspur.GameFramework;
using Veyra.StoryScenes;

namespace Veyra.CharacterCreator;

/// <summary>Plays, while it applies, the animations whose names have an ending in place of those without it.</summary>
public abstract class PoseAnimationOverride(string ending) : CharacterSkinHandler.SpecialisedCharacterAnimationHandler
{
    protected abstract bool Applies { get; }

    public override bool CheckForAnimationOverride(string animationPath, out string newAnimationPath)
    {
        newAnimationPath = "";
        if (!Applies) return false;
        string wanted = $"{CharacterCustomisationConsts.ShortName(animationPath)}{ending}";
        var names = CharacterSkinHandler.SkeletonData!.AnimationNames;
        newAnimationPath = names.FirstOrDefault(name => name.EndsWith(wanted, StringComparison.Ordinal), "");
        return newAnimationPath.Length > 0;
    }
}

/// <summary>Whoever carries a bag in the hand keeps that arm down.</summary>
public sealed class BagPoseAnimationOverride() : PoseAnimationOverride("_wBag")
{
    protected override bool Applies => CharacterSkinHandler.IsWearingSkin(CustomisationSlotCategory.AccessoryBag);
}

/// <summary>Nora has her own way to stand.</summary>
public sealed class NoraVanePoseAnimationOverride() : PoseAnimationOverride("_NoraV")
{
    protected override bool Applies =>
        Service.TryGet<NarrativeAssetsService>()?.ActorDatabase?.GetCharacterDataAsVeyraCharacter(CharacterSkinHandler.ActorId)
            is { specialCharacterType: NarrativeActorDatabaseOverride.SpecialCharacterType.NoraVane };
}
