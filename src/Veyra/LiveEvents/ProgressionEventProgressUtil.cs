using Larkspur.GameFramework;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.LiveEvents;

/// <summary>Counts a level towards the live events ahead of the server, so that screens can show it at once.</summary>
public static class ProgressionEventProgressUtil
{
    static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    public static void AddLevelGoalProgress(int levels)
    {
        if (Events.ProgressionEventChestData.IsEventActive) ServerService.User.CoreData.ProgressionEventLevelPoints += levels;
    }

    /// <summary>Whether it is a gem of the colour that the current tier counts, and that tier hasn't been reached yet.</summary>
    public static bool IsTileNeededForCurrentGemRequiredProgress(Tile tile) =>
        Events.CascadeEventChestData is { IsEventActive: true, CurrentEventTier: { } tier } chest
        && chest.Points < tier.RequiredLevelGemPoints
        && tile is StandardColour_Tile gem && gem.Colour == chest.GetCascadeEventTileType(chest.CurrentEventTierNumber);

    public static void AttemptAddTileDestroyedGoalProgress(Tile tile)
    {
        if (IsTileNeededForCurrentGemRequiredProgress(tile)) LevelServices.LevelFlow.RewardedCasadePoints += LevelServices.EventMultiplier;
    }
}
