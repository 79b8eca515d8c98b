using Larkspur.Utilities;
using Veyra.Analytics;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;

namespace Veyra.CharacterCreator;

// Each worn slot can loop animations, one per track. A one-shot replaces them for a while.
partial class CharacterSkinHandler
{
    public enum OneShotAnimationResolution { ReturnToDefaultAnimations, PauseOnLastFrame }

    /// <summary>An add-on on the character that replaces some animations with others.</summary>
    public abstract class SpecialisedCharacterAnimationHandler : BaseBehaviour
    {
        [NotAuthored] public CharacterSkinHandler CharacterSkinHandler { get; internal set; } = null!;

        public abstract bool CheckForAnimationOverride(string animationPath, out string newAnimationPath);
    }

    /// <summary>Seconds in which a track fades out when it is no longer needed.</summary>
    const float FadeOutTime = 0.1f;

    /// <summary>The animations to play instead of a slot's default, by slot category id.</summary>
    protected readonly Dictionary<string, List<string>> animationsToPlayForCategory = [];

    /// <summary>The one-shots that haven't finished yet.</summary>
    readonly List<TrackEntry> oneShotAnimationsPlaying = [];
    OneShotAnimationResolution oneShotResolution;
    Action? callbackWhenOneShotAnimationsCompleted;
    List<SpecialisedCharacterAnimationHandler>? specialisedCharacterAnimationHandlers;

    IReadOnlyDictionary<string, string> DefaultAnimations =>
        rigTypeToDefaultRigInfoDict.GetValueOrDefault(CharacterRigTypeId)?.defaultAnimations ?? [];

    /// <summary>Plays the animations of all worn slots.</summary>
    /// <param name="force">Restarts them even if they are all playing.</param>
    public void PlayAllAssignedAnimations(bool force = false)
    {
        if (CharacterRigTypeId.Length > 0) Loop(AllSlotCategoryIds.Where(IsWearingSkin).SelectMany(AnimationsOf), force);
    }

    /// <summary>Plays the rig's default animations, whatever has been assigned to its slots.</summary>
    public void PlayDefaultAnimations() => Loop(DefaultAnimations.Values.Where(CanPlay), force: false);

    void Loop(IEnumerable<string> paths, bool force)
    {
        if (IsDestroyed || SkeletonAnimationState is not { } state) return;
        var chosen = paths.Distinct().Select(WithOverrides).ToList();
        var playing = Enumerable.Range(0, state.TrackCount).Select(state.GetCurrent).Where(entry => entry?.Loop == true).ToList();
        bool isAllPlaying = playing.Count == chosen.Count && chosen.All(path => playing.Exists(entry => entry!.Animation!.Name == path));
        if (force || !isAllPlaying) SetTracks(chosen, loop: true, CharacterCustomisationConfig.GetAnimationBlendTime());
    }

    public void PlayAnimationForCategory(CustomisationSlotCategory category, string path) =>
        PlayAnimationForCategory(category.ToString(), path);

    /// <summary>Adds an animation to those of a slot; "N\A" removes them all.</summary>
    public void PlayAnimationForCategory(string categoryId, string path)
    {
        if (!animationsToPlayForCategory.TryGetValue(categoryId, out var paths)) animationsToPlayForCategory[categoryId] = paths = [];
        if (path == None) paths.Clear();
        else if (!paths.Contains(path)) paths.Add(path);
        if (!IsGeneratingSkin) PlayAllAssignedAnimations();
    }

    public void RemoveAnimationFromCategory(CustomisationSlotCategory category, string path) =>
        RemoveAnimationFromCategory(category.ToString(), path);

    public void RemoveAnimationFromCategory(string categoryId, string path)
    {
        if (animationsToPlayForCategory.GetValueOrDefault(categoryId)?.Remove(path) == true && !IsGeneratingSkin)
            PlayAllAssignedAnimations();
    }

    /// <inheritdoc cref="PlayOneShotAnimations"/>
    public void PlayOneShotAnimation(string path, OneShotAnimationResolution resolution = default, Action? onComplete = null) =>
        PlayOneShotAnimations([path], resolution, onComplete);

    /// <param name="onComplete">Called after the last one has finished; never if something else is played before that.</param>
    /// <exception cref="ArgumentException">The rig has no such animation.</exception>
    public void PlayOneShotAnimations(
        IReadOnlyList<string> paths, OneShotAnimationResolution resolution = default, Action? onComplete = null)
    {
        if (paths.Count == 0) return;
        var entries = SetTracks([.. paths.Concat(OnOneShotAnimationsSet()).Select(WithOverrides)], loop: false);
        (oneShotResolution, callbackWhenOneShotAnimationsCompleted) = (resolution, onComplete);
        oneShotAnimationsPlaying.AddRange(entries);
        foreach (var entry in entries) entry.Complete += OnOneShotAnimCompleted;
    }

    public void ClearAllAnimations() => SetTracks([], loop: true);

    public void SetAnimation(string path) => SetAnimations([path]);

    /// <summary>Loops these, one per track, ignoring slots and add-ons. "N\A" leaves a track empty.</summary>
    public void SetAnimations(IReadOnlyList<string> paths)
    {
        try { SetTracks(paths, loop: true); }
        catch (ArgumentException error)
        {
            EngineLog.Exception(error, this);
            AnalyticsManager.ReportException(error);
        }
    }

    /// <summary>"N\A", then the names of the skeleton's animations; nothing at all without a skeleton.</summary>
    public string[] GetAllAssignableAnimationsForCurrentRig() =>
        !IsDestroyed && SkeletonData is { } data ? [None, .. data.AnimationNames] : [];

    public string[] GetAllAssignableAnimationsForRigType(CharacterRigType rig) => GetAllAssignableAnimationsForRigType(rig.ToString());

    public string[] GetAllAssignableAnimationsForRigType(string rigId)
    {
        string prefix = CharacterCustomisationConfig.GetRigDataInfo(rigId).animationPathIdentifier;
        var names = GetCachedSkeletonDataAsset(rigId).AnimationNames;
        return [None, .. names.Where(name => name.StartsWith(prefix, StringComparison.Ordinal))];
    }

    /// <summary>The full path of one of the current rig's animations, from its name without the rig's prefix, such as "Wave".</summary>
    public string AnimationPath(string ending) =>
        CharacterCustomisationConfig.GetRigDataInfo(CharacterRigTypeId).animationPathIdentifier + ending;

    /// <summary>The animations to play along with every one-shot.</summary>
    protected virtual IEnumerable<string> OnOneShotAnimationsSet() => [];

    IEnumerable<string> AnimationsOf(string categoryId)
    {
        var assigned = animationsToPlayForCategory.GetValueOrDefault(categoryId)?.FindAll(CanPlay) ?? [];
        return assigned.Count == 0 && DefaultAnimations.GetValueOrDefault(categoryId) is { } usual && CanPlay(usual) ? [usual] : assigned;
    }

    bool CanPlay(string path) => SkeletonData?.FindAnimation(path) != null;

    /// <summary>The first add-on that has something else to play wins.</summary>
    string WithOverrides(string path)
    {
        foreach (var addOn in specialisedCharacterAnimationHandlers ??= GetComponentsInChildren<SpecialisedCharacterAnimationHandler>(true))
        {
            addOn.CharacterSkinHandler = this;
            if (addOn.CheckForAnimationOverride(path, out string other) && CanPlay(other)) return other;
        }
        return path;
    }

    /// <summary>Replaces everything that is playing, including one-shots, with these.</summary>
    List<TrackEntry> SetTracks(IReadOnlyList<string> paths, bool loop, float blendTime = -1)
    {
        oneShotAnimationsPlaying.Clear();
        var entries = new List<TrackEntry>();
        if (SkeletonAnimationState is not { } state) return entries;
        for (int track = 0; track < Math.Max(paths.Count, state.TrackCount); track++)
        {
            if (track >= paths.Count || paths[track] == None) state.SetEmptyAnimation(track, FadeOutTime);
            else
            {
                entries.Add(state.SetAnimation(track, paths[track], loop));
                if (blendTime >= 0) entries[^1].MixDuration = blendTime;
            }
        }
        return entries;
    }

    void OnOneShotAnimCompleted(TrackEntry entry)
    {
        if (!oneShotAnimationsPlaying.Remove(entry) || oneShotAnimationsPlaying.Count > 0) return;
        // Cleared first, as it may start the next one-shot.
        var callback = callbackWhenOneShotAnimationsCompleted;
        callbackWhenOneShotAnimationsCompleted = null;
        if (oneShotResolution == OneShotAnimationResolution.ReturnToDefaultAnimations) PlayAllAssignedAnimations();
        callback?.Invoke();
    }
}
