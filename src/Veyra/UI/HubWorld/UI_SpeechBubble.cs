using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>What the player's figure would do if there were enough stars. Pressing it says where to get them.</summary>
public sealed class UI_SpeechBubble : Component
{
    const int ButtonMilliseconds = 250;

    [Authored] SceneObject bubble = null!;
    [Authored] UILocLabelBase speechText = null!;
    [Authored] LocID defaultLocId = 0;

    /// <summary>Offset from the figure's upper right corner, in multiples of the figure's size.</summary>
    [Authored] Vector2 playerTopRightOffset;

    readonly PressGuard guard = new();
    CharacterSkinHandler? character;

    /// <summary>In the figure's own space. Measured only once, so that the bubble doesn't move as the figure breathes.</summary>
    Vector2? place;

    bool hasThought;

    static EnvironmentService Rooms => Service.Get<EnvironmentService>();

    public void RefreshUI()
    {
        (character, place) = (Rooms.CurrentEnvironmentScene.OrNull()?.GetComponentInChildren<CharacterSkinHandler>(), null);
        var next = Service.Get<TaskSystemService>().NextTask;
        hasThought = ServerService.User.CurrentMainStoryChapter > 0 && next != null && !UI_StoryButton.IsReady;
        if (!hasThought) return;
        var task = next!.GetOverriddenTask();
        if (task.taskDescription == 0) EngineLog.Error("No task description loc id specified for task: " + task.AnalyticsIdentifier);
        speechText.Set(task.taskDescription == 0 ? defaultLocId : task.taskDescription);
    }

    public void UI_Clicked() => guard.Run(async () =>
    {
        PNL_Hub.Clicked("player_speech_bubble");
        await Wait.Milliseconds(ButtonMilliseconds);
        if (!FSM_HubWorld.InMainMenu || PNL_Hub.IsChangingState) return;        // another button was pressed meanwhile
        Service.Get<UIPanelService>().GetPanel(UIPopupIds.PopupNotEnoughStars).ShowPopupOnTop();
    });

    protected override void OnEnable()
    {
        if (ServerService.UserLoggedIn) Rooms.OnCharacterVisibilityToggled += RefreshUI;
    }

    protected override void OnDisable()
    {
        if (Service.TryGet<EnvironmentService>() is { } rooms) rooms.OnCharacterVisibilityToggled -= RefreshUI;
    }

    protected override void LateUpdate()
    {
        bool shows = hasThought && character != null && character.Object.ActiveInHierarchy && !Service.Get<IFTUEService>().FTUEActive;
        if (shows && place is null && character!.MeshRenderer.LocalBounds is { } body) place = body.Max + playerTopRightOffset * body.Size;
        bubble.SetActive(shows && place != null);
        if (bubble.ActiveSelf)
            Transform.Position = character!.MeshRenderer.Transform.TransformPoint(new(place!.Value, 0)) with { Z = Transform.Position.Z };
    }
}
