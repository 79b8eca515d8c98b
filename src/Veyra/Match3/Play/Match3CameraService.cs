using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Match3;

/// <summary>Frames the section in play, pans to the next one, and shakes the camera on explosions.</summary>
[DependsOn(typeof(Match3Service))]
public sealed class Match3CameraService : Component, IServiceStandard
{
    /// <summary>What the camera shows, in cells: the largest section, and the padding around it.</summary>
    static readonly Vector2 MaxBoardViewSize = new(12, 9), BoardPadding = new(5, 1);

    Match3Service match3Service = null!;
    Camera? mainCamera;
    Transform? levelPanel;

    BoardController? followed;

    /// <summary>The camera's position without any shake.</summary>
    Vector3 cameraRootPosition;

    /// <summary>The screen area of the section in play, in pixels.</summary>
    public Rectangle ActiveSectionBounds { get; private set; }

    /// <exception cref="InvalidOperationException">No level is being played.</exception>
    public BoardUI BoardUI => match3Service.BoardUI ?? throw new InvalidOperationException("No match-3 level currently playing");

    /// <inheritdoc cref="BoardUI"/>
    public BoardController BoardController =>
        match3Service.BoardController ?? throw new InvalidOperationException("No match-3 level currently playing");

    Camera MainCamera => mainCamera.OrNull() ?? throw new InvalidOperationException("Service has not been initialised");

    public void InitEssentials()
    {
        mainCamera = Camera.Main;
        EventManager.Listen<LevelBoardCreatedEvent>(UpdateCameraPositionAndZoom, this);
        EventManager.Listen<LevelBoardDestroyedEvent>(LeaveBoard, this);
        Screen.Resized += Refit;
    }

    public void InitFinal() => levelPanel = Service.Get<UIPanelService>().GetPanel(UIPanelIds.Match3).Transform;

    protected override void OnDestroy() => Screen.Resized -= Refit;

    /// <summary>Frames a new board.</summary>
    public void UpdateCameraPositionAndZoom()
    {
        MainCamera.Transform.Position = cameraRootPosition = GetActiveSectionCameraPos();
        cameraShakeEnabled = true;
        Zoom();
        UpdateActiveSectionBounds();
        FollowSections(BoardController);
    }

    /// <summary>The centre of those squares of the section in play that can hold tiles.</summary>
    public Vector3 GetActiveSectionCameraPos()
    {
        var (min, max) = FindSection(cell => cell.CellArchetype.AllowTiles);
        var middle = (BoardUI.BoardToLocalPosition(min) + BoardUI.BoardToLocalPosition(max)) / 2;
        return middle with { Z = MainCamera.Transform.Position.Z };
    }

    public void UpdateActiveSectionBounds()
    {
        if (mainCamera == null) return;
        var (min, max) = FindSection(_ => true);
        var corner = new Vector3(-0.5f, 0.5f, 0);
        var upperLeft = mainCamera.WorldToScreen(BoardUI.BoardToLocalPosition(min) + corner);
        var lowerRight = mainCamera.WorldToScreen(BoardUI.BoardToLocalPosition(max + Int2.One) + corner);
        ActiveSectionBounds = new(upperLeft.X, lowerRight.Y, lowerRight.X - upperLeft.X, upperLeft.Y - lowerRight.Y);
    }

    public void PanToNextSection() => PanToNextSectionAsync().Forget();

    async Task PanToNextSectionAsync()
    {
        var camera = MainCamera.Transform;
        DisableCameraShake();
        var target = GetActiveSectionCameraPos();
        var before = camera.Position;
        camera.Position = target;
        UpdateActiveSectionBounds();
        camera.Position = before;
        var settings = BoardController.BoardView.AnimationSettings;
        var cancel = BoardController.BoardCancelTokenSource.Token;
        await Wait.Seconds(settings.PanToNextSectionDelay, cancel);
        await camera.TweenPosition(target, settings.PanToNextSectionTime).WithOwner(MainCamera).Wait(cancel);
        cameraRootPosition = target;
        cameraShakeEnabled = true;
    }

    void LeaveBoard()
    {
        DisableCameraShake();
        FollowSections(null);
    }

    /// <summary>A removed board may still complete a section, which mustn't affect the next board.</summary>
    void FollowSections(BoardController? controller)
    {
        if (followed is not null) followed.OnSectionComplete -= PanToNextSection;
        followed = controller;
        if (followed is not null) followed.OnSectionComplete += PanToNextSection;
    }

    void Refit()
    {
        if (mainCamera == null || match3Service.BoardUI is null) return;
        Zoom();
        UpdateActiveSectionBounds();
    }

    /// <summary>Fits the whole view on the screen, whatever the aspect ratio.</summary>
    void Zoom()
    {
        var view = MaxBoardViewSize + BoardPadding;
        MainCamera.OrthographicSize = view.Y / 2 * MathF.Max(1, view.X / view.Y / Screen.Aspect);
    }

    /// <exception cref="InvalidOperationException">The section in play has no such cell.</exception>
    (Int2 Min, Int2 Max) FindSection(Predicate<Cell> counts)
    {
        var board = BoardController.BoardState;
        var first = board.ActiveSection.Position + Int2.One;
        var last = board.ActiveSection.Position + BoardState.SectionSize - new Int2(2, 2);
        Int2 min = new(int.MaxValue, int.MaxValue), max = new(int.MinValue, int.MinValue);
        foreach (var cell in board.AllCells)
        {
            var (x, y, _) = cell.Position;
            if (x < first.X || y < first.Y || x > last.X || y > last.Y || !counts(cell)) continue;
            min = new(Math.Min(min.X, x), Math.Min(min.Y, y));
            max = new(Math.Max(max.X, x), Math.Max(max.Y, y));
        }
        return max.X >= min.X ? (min, max) : throw new InvalidOperationException("The active section has no cells that hold tiles.");
    }

    // Explosions add to the trauma, which decays over time. The shake grows with its cube, so small ones hardly show.

    [Authored] float maxAngularShake;
    [Authored] float angularShakeFrequency;
    [Authored] float maxTranslationalShake;
    [Authored] float translationalShakeFrequency;
    [Authored] float shakeTraumaReduceRate = 1;

    /// <summary>From 0 to 1.</summary>
    float currentShakeTrauma;
    bool cameraShakeEnabled, isShaken;

    public void ShakeCamera(float amount) => currentShakeTrauma = Math.Clamp(currentShakeTrauma + amount, 0, 1);

    public void DisableCameraShake()
    {
        cameraShakeEnabled = false;
        currentShakeTrauma = 0;
        SetShakeCameraOffset(Vector3.Zero, 0);
    }

    protected override void Update()
    {
        if (Input.WasPressed(Key.S) && ServerService.UserLoggedIn && DebugTools.AreAllowed) ShakeCamera(0.3f);
        if (!cameraShakeEnabled || mainCamera == null) return;
        currentShakeTrauma = Math.Max(0, currentShakeTrauma - Clock.DeltaTime * shakeTraumaReduceRate);
        if (currentShakeTrauma == 0)
        {
            if (isShaken) SetShakeCameraOffset(Vector3.Zero, 0);
            return;
        }
        float strength = currentShakeTrauma * currentShakeTrauma * currentShakeTrauma, time = (float)Clock.Time;
        float Shake(float most, float frequency, float row) => strength * most * (2 * Noise.Perlin(time * frequency, row) - 1);
        SetShakeCameraOffset(
            new(Shake(maxTranslationalShake, translationalShakeFrequency, 1000.5f),
                Shake(maxTranslationalShake, translationalShakeFrequency, 2000.5f), 0),
            Shake(maxAngularShake, angularShakeFrequency, 0.5f));
    }

    void SetShakeCameraOffset(Vector3 offset, float angle)
    {
        isShaken = offset != Vector3.Zero || angle != 0;
        if (mainCamera == null) return;
        mainCamera.Transform.Position = cameraRootPosition + offset;
        mainCamera.Transform.LocalRotation = angle;
        if (levelPanel.OrNull() is not { } panel) return;
        // The camera doesn't move the interface, so the panel around the board has to be shaken along with it.
        panel.LocalRotation = -angle / 2;
        panel.LocalPosition = -offset / panel.WorldScale.X;
    }
}
