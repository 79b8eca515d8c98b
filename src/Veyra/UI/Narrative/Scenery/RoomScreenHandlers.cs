using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.StoryScenes;

namespace Veyra.UI;

/// <summary>A first look at the decoration screen, with its lesson; once per player.</summary>
public sealed class ShowEnvironmentCustomisationFTUEScreenHandler : WaitingScreenHandler<ShowEnvironmentCustomisationFTUE>
{
    const FTUESectionId Lesson = FTUESectionId.EnvironmentCustomisation_Flower;

    public override int Order => 3;

    protected override async Task Play(ShowEnvironmentCustomisationFTUE node)
    {
        var (tutorial, panels) = (Service.Get<IFTUEService>(), Service.Get<UIPanelService>());
        if (tutorial.HasCompletedFTUE(Lesson)) return;
        var stage = GetComponentInParent<PNL_VeyraNarrative>()!;
        stage.MakeWayForRoom(true);
        try
        {
            panels.Show(UIPanelIds.HubWorldEnvironmentDecorations);
            await tutorial.RunFTUE(Lesson, runIfAlreadyCompleted: false, saveCoreDataOnComplete: true);
        }
        finally
        {
            panels.Hide(UIPanelIds.HubWorldEnvironmentDecorations);
            stage.MakeWayForRoom(false);
        }
    }
}

public sealed class UnlockEnvironmentCustomisationScreenHandler : UnseenScreenHandler<UnlockEnvironmentCustomisationNode>
{
    public override int Order => 3;
}

/// <summary>The player stands and thinks beside the board of keys.</summary>
public sealed class ApartmentSelectionNodeScreenHandler : WaitingScreenHandler<ApartmentSelectionNode>
{
    [Authored] NarrativeCharacterController characterPlayerRef = null!;

    public override int Order => 12;

    public override void ExitHandler()
    {
        characterPlayerRef.Hide();
        Service.Get<UIPanelService>().Hide(UIPanelIds.Currency);
    }

    protected override async Task Play(ApartmentSelectionNode node)
    {
        var stage = GetComponentInParent<PNL_VeyraNarrative>()!;
        characterPlayerRef.ShowPlayerCharacter(nameof(ActorMood.Thinking));
        stage.MakeWayForRoom(true);
        try { node.SetSelectedApartment(await Service.Get<UIPanelService>().GetPanel<PNL_ApartmentSelection>().ShowGetSelection()); }
        finally { stage.MakeWayForRoom(false); }
    }
}

public sealed class ApartmentResultsNodeScreenHandler : NarrativeScreenHandler<ApartmentResultsNode>
{
    [Authored] UI_ApartmentReveal apartmentRevealUI = null!;

    public override int Order => 12;
    public override bool IsReadyToMoveOn => apartmentRevealUI.IsReadyToMoveOn;

    public bool WaitingUserClick => apartmentRevealUI.ReadyForUserClick;

    public void ManualTap() => apartmentRevealUI.ManualTap();

    public override void UpdateHandler()
    {
        if (StoryTap.Take()) ManualTap();
    }

    protected override void SetNode(ApartmentResultsNode node) => apartmentRevealUI.Setup(node.selectedApartment);
}

// Scenes no longer place furniture. One that still asks for it is reported, and goes on.

public sealed class PlaceEnvironmentItemNodeScreenHandler : UnseenScreenHandler<PlaceEnvironmentItemNode>
{
    public override int Order => 10;

    protected override void SetNode(PlaceEnvironmentItemNode node) =>
        EngineLog.Exception(new NotImplementedException("Disabled for 2.0.0"), this);
}

public sealed class CustomiseEnvironmentNodeScreenHandler : UnseenScreenHandler<CustomiseEnvironmentNode>
{
    protected override void SetNode(CustomiseEnvironmentNode node) => EngineLog.Exception(node.environmentType switch
    {
        HubWorldEnvironments.Home => new NotImplementedException("Removed for 2.0.0"),
        HubWorldEnvironments.Office => new NotImplementedException("Disabled in 2.0.0"),
        var other => new InvalidOperationException($"Environment [{other}] is undefined. Please fill me in."),
    }, this);
}
