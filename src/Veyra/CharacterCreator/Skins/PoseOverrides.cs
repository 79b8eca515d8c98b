using Larkspur.GameFramework;
using Veyra.StoryScenes;

namespace Veyra.CharacterCreator;

/// <summary>While it applies, replaces animations with those whose names have an extra ending.</summary>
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

/// <summary>A character who carries a handbag keeps that arm down.</summary>
public sealed class BagPoseAnimationOverride() : PoseAnimationOverride("_wBag")
{
    protected override bool Applies => CharacterSkinHandler.IsWearingSkin(CustomisationSlotCategory.AccessoryBag);
}

/// <summary>Nora has her own way of standing.</summary>
public sealed class NoraVanePoseAnimationOverride() : PoseAnimationOverride("_NoraV")
{
    protected override bool Applies =>
        Service.TryGet<NarrativeAssetsService>()?.ActorDatabase?.GetCharacterDataAsVeyraCharacter(CharacterSkinHandler.ActorId)
            is { specialCharacterType: NarrativeActorDatabaseOverride.SpecialCharacterType.NoraVane };
}
