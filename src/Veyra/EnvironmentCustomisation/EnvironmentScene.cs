using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.EnvironmentCustomisation;

/// <summary>The root of a backdrop, in which the player's figure may stand.</summary>
public class EnvironmentScene : Component
{
    /// <summary>The mood of figures that just stand in a place.</summary>
    public const string RestingMood = "Glad";

    /// <summary>Between the furniture behind the figure and in front of it.</summary>
    const int CharacterSortingOrder = 2;

    /// <summary>The position of the figure's feet, and its size. If null, the place never has a figure.</summary>
    [Authored] Transform? characterPosMarker = null;

    [Authored] SpriteRenderer backdrop = null!;

    readonly MainThreadLock toggleLock = new();
    BakedLayer? blurred;

    public bool CharacterVisible { get; private set; }

    /// <summary>Null until it is first shown.</summary>
    [NotAuthored] public VeyraCharacterSkinHandler? Character { get; private set; }

    /// <summary>What the camera may show, in world coordinates.</summary>
    public Rectangle CustomBounds => backdrop.WorldBounds!.Value;

    protected static EnvironmentService Environments => Service.Get<EnvironmentService>();

    public virtual Task LoadEnvironmentAsync(bool showCharacter, Customisation? customCustomisation) =>
        ToggleCharacterVisible(showCharacter);

    public virtual async Task ToggleCharacterVisible(bool showCharacter)
    {
        if (showCharacter == CharacterVisible || characterPosMarker is null) return;
        CharacterVisible = showCharacter;
        using (await toggleLock.Lock("Toggle environment character"))
        {
            // Waiting calls continue in any order, so each applies the latest request.
            if (CharacterVisible && !IsDestroyed) await LoadCharacter(characterPosMarker);
            if (IsDestroyed) return;
            if (CharacterVisible) Character!.ShowCharacter();
            else Character.OrNull()?.HideCharacter();
            blurred?.Refresh();
        }
        await Wait.NextFrame();
        Service.TryGet<EnvironmentService>()?.RaiseCharacterVisibilityToggled();
    }

    /// <summary>Shows a blurred still picture of itself behind what the player reads; null restores the sharp one.</summary>
    public void SetBlur(BlurredRoom? wish)
    {
        if (wish is not { Blur: > 0, Strength: > 0 })
        {
            blurred?.Enabled = false;
            return;
        }
        blurred ??= Object.AddComponent<BakedLayer>();
        blurred.Area = backdrop.LocalBounds!.Value.Transform(Matrix4x4.CreateTranslation(backdrop.Transform.LocalPosition));
        (blurred.Blur, blurred.Strength, blurred.Enabled) = (wish.Blur / Sprite.UsualPixelsPerUnit, wish.Strength, true);
    }

    /// <summary>Releases the figure and all pixels, and destroys itself.</summary>
    public virtual void Unload()
    {
        if (Character != null) Service.Get<CharacterPoolService>().ReleaseCharacter(Character);
        Character = null;
        backdrop.Sprite.OrNull()?.Picture.ForgetPixels();
        Destroy(Object);
    }

    protected override void Start() => Service.TryGet<EnvironmentService>()?.RaiseCharacterVisibilityToggled();

    async Task LoadCharacter(Transform marker)
    {
        if (Character == null)
        {
            var pool = Service.Get<CharacterPoolService>();
            var character = await pool.GetCharacter(marker.LocalScale / Sprite.UsualPixelsPerUnit, GameLayers.Characters, Transform);
            if (IsDestroyed)
            {
                pool.ReleaseCharacter(character);
                return;
            }
            Character = character;
            character.Transform.Position = marker.Position;
            character.FlipCharacterHorizontally();
            var group = character.GetComponent<SortingGroup>()!;
            (group.Enabled, group.SortingLayer, group.SortingOrder) = (true, SortingLayer.Default, CharacterSortingOrder);
        }
        await Character.LoadPlayerSkin();
        if (Character != null) Character.PlayBodyMoodAnimation(Character.AnimationPath(RestingMood));
    }
}

/// <summary>A furnished room, which the player can drag sideways.</summary>
public sealed class Customised_EnvironmentScene : EnvironmentScene
{
    /// <summary>Room units per notch of the mouse wheel.</summary>
    const float WheelStep = 0.8f;

    /// <summary>How close to the screen's edge buttons may be in the way, in room units.</summary>
    const float ViewMargin = 2.2f;

    static readonly PanelID[] CoveringPanels =
        [UIPanelIds.Mailbox, UIPanelIds.CustomisationTaskSelection, UIPanelIds.Settings, UIPanelIds.Store];

    /// <summary>Where the pointer was in the last frame of a drag, in pixels.</summary>
    float? lastTouchXPos;

    public ICustomisedEnvironment Room =>
        GetComponent<ICustomisedEnvironment>()
        ?? throw new InvalidOperationException($"{Name} is missing a ICustomisedEnvironment component");

    public override Task LoadEnvironmentAsync(bool showCharacter, Customisation? customCustomisation)
    {
        if (customCustomisation is null) Room.ClearCustomCustomisationData();
        else Room.SetCustomCustomisationData(customCustomisation);
        return Task.WhenAll(ToggleCharacterVisible(showCharacter), Room.LoadEnvironment());
    }

    public override void Unload()
    {
        GetComponent<ICustomisedEnvironment>()?.Unload();
        base.Unload();
    }

    /// <summary>Moves the room sideways, but never past its edges.</summary>
    public void Pan(float by)
    {
        Rectangle view = Environments.StartView, room = CustomBounds;
        by = MathF.Max(MathF.Min(by, view.Left - room.Left), view.Right - room.Right);
        if (by != 0) Transform.Position += new Vector3(by, 0, 0);
    }

    /// <summary>Moves the room just far enough to bring one of its points well into the camera's initial view.</summary>
    public void BringIntoView(float x)
    {
        float reach = Environments.StartView.Width / 2 - ViewMargin, at = Transform.Position.X + x;
        Pan(Math.Clamp(at, -reach, reach) - at);
    }

    protected override void OnEnable() => Screen.Resized += KeepEdgesOut;

    protected override void OnDisable()
    {
        Screen.Resized -= KeepEdgesOut;
        Transform.LocalPosition = default;
    }

    protected override void Update()
    {
        bool isHeld = Input.IsPointerHeld();
        float wheel = Input.Wheel.Y - Input.Wheel.X;
        if ((!isHeld && wheel == 0) || !CanPan())
        {
            lastTouchXPos = null;
            return;
        }
        float x = Input.PointerPosition.X, unitsPerPixel = 2 * Camera.Main!.OrthographicSize / Screen.Height;
        Pan((x - (lastTouchXPos ?? x)) * unitsPerPixel + wheel * WheelStep);
        lastTouchXPos = isHeld ? x : null;
    }

    void KeepEdgesOut()
    {
        Pan(0);
        Environments.KeepFocusWithin(CustomBounds);
    }

    static bool CanPan()
    {
        var panels = Service.Get<UIPanelService>();
        bool IsOpen(PanelID id) => panels.IsKnown(id) && panels.PanelIsActive(id);

        if (Environments.CameraCustomFocus || panels.AnyPanelIsActive<UIPanel_Popup>() || Array.Exists(CoveringPanels, IsOpen))
            return false;
        return IsOpen(UIPanelIds.HubWorldEnvironmentDecorations) || (IsOpen(UIPanelIds.HubWorldMenu) && !EnvironmentService.IsInNarrative);
    }
}

/// <summary>Blurs the backdrop for as long as its object is active.</summary>
public sealed class BlurredRoom : Component
{
    /// <summary>In pixels of the backdrop.</summary>
    public float Blur = 6;

    /// <summary>From 0, sharp, to 1.</summary>
    [NotAuthored]
    public float Strength
    {
        get;
        set
        {
            field = value;
            Service.TryGet<EnvironmentService>()?.ApplyBlur();
        }
    } = 1;

    protected override void OnEnable() => Service.TryGet<EnvironmentService>()?.AddBlur(this);

    protected override void OnDisable() => Service.TryGet<EnvironmentService>()?.RemoveBlur(this);
}
