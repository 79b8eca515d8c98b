using System.Numerics;
using Veyra.UI;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;

namespace Veyra.CharacterCreator;

/// <summary>Plays one animation from each of the skeleton's folders, all at once, until the character is next dressed.</summary>
public sealed class AnimationsPanel : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject animationDropdownParentObjRef = null!, animationdropdownTemplateRef = null!;

    readonly List<AnimationDropdownHandler> existingAnimationDropdowns = [];

    public void Show()
    {
        Object.SetActive(true);
        Refresh();
    }

    public void Hide() => Object.SetActive(false);

    /// <summary>Each rig has animations of its own.</summary>
    public override void Refresh()
    {
        string[] names = [.. Model.GetAllAssignableAnimationsForCurrentRig().Where(IsValidAnimationPath)];
        string[] folders = [.. names.Select(name => name[..(name.LastIndexOf('/') + 1)]).Distinct()];
        existingAnimationDropdowns.Fill(folders.Length, animationdropdownTemplateRef, animationDropdownParentObjRef);
        foreach (var (row, folder) in existingAnimationDropdowns.Zip(folders)) row.Show(this, folder, names);
    }

    public void OnAnimationDropdownOptionToggle()
    {
        var picks = existingAnimationDropdowns.Where(row => row.Object.ActiveSelf).Select(row => row.FullSelectedAnmationPath);
        Model.SetAnimations([.. picks.Where(IsValidAnimationPath).Distinct()]);
    }
}

/// <summary>The animations of one folder.</summary>
public sealed class AnimationDropdownHandler : Component
{
    [Authored] Label labelTextRef = null!;
    [Authored] Dropdown dropdownSelectorRef = null!;

    AnimationsPanel animationsPanel = null!;
    List<string> assignableAnimations = [None];

    public string FullSelectedAnmationPath => assignableAnimations[dropdownSelectorRef.Value];

    /// <summary>Selects the first of them that is playing.</summary>
    public void Show(AnimationsPanel panel, string folder, IEnumerable<string> allAnimationNames)
    {
        animationsPanel = panel;
        labelTextRef.Text = $"{ShortName(folder.TrimEnd('/'))}";
        assignableAnimations = [None, .. allAnimationNames.Where(name => name.StartsWith(folder, StringComparison.Ordinal))];
        dropdownSelectorRef.Options = assignableAnimations.ConvertAll(name => name == None ? name : name[folder.Length..]);
        var state = CharacterCreatorMenu.CharacterModel.SkeletonAnimationState!;
        var playing = Enumerable.Range(0, state.TrackCount).Select(track => state.GetCurrent(track)?.Animation?.Name ?? "");
        dropdownSelectorRef.SetWithoutNotify(playing.Select(name => assignableAnimations.IndexOf(name)).FirstOrDefault(index => index > 0));
    }

    public void UI_SelectNewAnimation() => animationsPanel.OnAnimationDropdownOptionToggle();
}

/// <summary>Selects the animation that the body plays, even while its clothes change.</summary>
public sealed class CharacterAnimSelector : UICharacterCustomisationComponentBase
{
    [Authored] Dropdown dropDownMenu = null!;

    List<string> animationNames = [];
    string currentAnimName = "";

    public override void Refresh()
    {
        animationNames = [.. Model.SkeletonData!.AnimationNames];
        dropDownMenu.Options = animationNames.ConvertAll(name => $"{ShortName(name)}");
        dropDownMenu.SetWithoutNotify(0);
        SelectAnimation(0);
    }

    public void SelectAnimation(int index)
    {
        if (index < 0 || index >= animationNames.Count) return;
        Model.RemoveAnimationFromCategory(CustomisationSlotCategory.Body, currentAnimName);
        Model.PlayAnimationForCategory(CustomisationSlotCategory.Body, currentAnimName = animationNames[index]);
    }

    public void UI_SelectAnimation() => SelectAnimation(dropDownMenu.Value);
}

/// <summary>Zooms between the whole figure, at 0, and the face, at 1.</summary>
public sealed class CameraZoomHandler : Component
{
    [Authored] Slider zoomSlider = null!;
    [Authored] Camera currentCamera = null!;
    [Authored] float minZoomCameraSize = 9, maxZoomCameraSize = 1.56f, defaultCameraSize = 9;
    [Authored] Vector3 minZoomPosition = new(0, 5.5f, -10), maxZoomPosition = new(-8.19f, 11.36f, -10);

    protected override void Awake() => UI_ResetZoom();

    public void UI_ResetZoom() => SetZoom((minZoomCameraSize - defaultCameraSize) / (minZoomCameraSize - maxZoomCameraSize));

    public void UI_MaxZoom() => SetZoom(1);

    public void UI_UpdateZoom() => SetZoom(zoomSlider.Value);

    public void SetZoom(float zoom)
    {
        float share = Math.Clamp(zoom, 0, 1);
        zoomSlider.SetWithoutNotify(share);
        currentCamera.OrthographicSize = float.Lerp(minZoomCameraSize, maxZoomCameraSize, share);
        currentCamera.Transform.Position = Vector3.Lerp(minZoomPosition, maxZoomPosition, share);
    }
}
