using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tutorial;

// Steps for the screens around the board.

/// <summary>Opens a booster's button, and gives one to a player who has none.</summary>
public sealed class GrantInGameBoosters_FTUEStep : FTUEStep
{
    [Authored] BoosterType boosterType;

    [NotAuthored] public bool ItemGranted { get; private set; }

    public override bool GrantsServerItems => true;

    static Match3BoosterService Boosters => Service.Get<Match3BoosterService>();

    protected override async Task Run(CancellationToken cancellationToken)
    {
        ItemGranted = false;
        AllowInput(false);
        try
        {
            Boosters.SetBoosterFTUEActive(boosterType);
            if (Boosters.GetTotalOwnedBooster(boosterType) <= 0) await AsyncCall.TrySaveProgress(Grant);
            Panels.GetPanel<PNL_Match3>().RefreshBoostersCount();
            ItemGranted = true;
        }
        finally { AllowInput(true); }
    }

    Task Grant() => ServerService.User.RunInventoryUpdateServerScript("Entity-GrantFTUEInGameBooster", new()
    {
        ["boosterId"] = Boosters.GetSingularBoosterItem(boosterType).ItemId,
        ["catalogVersion"] = ServerService.Server.CatalogVersion,
    });

    static void AllowInput(bool isAllowed)
    {
        Service.Get<Match3Service>().BoardUI?.ToggleInputEnabled(isAllowed);
        Panels.GetPanel<PNL_Match3>().ToggleBoosterButtonsInteractable(isAllowed);
    }
}

public sealed class DisableMatch3CloseButton_FTUEStep : FTUEStep
{
    protected override Task Run(CancellationToken cancellationToken)
    {
        Panels.GetPanel<PNL_Match3>().ToggleCloseButtonEnabled(false);
        return Task.CompletedTask;
    }
}

/// <summary>Starts the level for the player.</summary>
public sealed class ClosePreGamePopupWindow_FTUEStep : FTUEStep
{
    protected override Task Run(CancellationToken cancellationToken)
    {
        Panels.GetPanel<PNL_PreGame>().UI_StartLevel();
        return Task.CompletedTask;
    }
}
