using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

/// <summary>The player's progress in furnishing. A task's cost is the rank that it requires.</summary>
static class DecorationTasks
{
    /// <summary>The tasks of all rooms, in the order in which they are done.</summary>
    public static List<TaskNode> All => Tasks.GetAllTasksForChapter(0, NarrativeMode.CustomisationNarrative);

    /// <summary>The next task, if the player's rank is high enough for it.</summary>
    public static TaskNode? Open => Tasks.GetNextCustomisationTask() is { } next && IsWithinRank(next) ? next : null;

    /// <summary>The task that unlocks next: with a higher rank, or after the one that is open.</summary>
    public static TaskNode? Coming
    {
        get
        {
            var next = Tasks.GetNextCustomisationTask();
            return next is null || !IsWithinRank(next) ? next : All.ElementAtOrDefault(All.IndexOf(next) + 1) ?? next;
        }
    }

    /// <summary>How many unfinished tasks the player's rank allows.</summary>
    public static int OpenCount => All.Count(task => IsWithinRank(task) && !task.CheckIfHasBeenCompleted());

    public static NarrativeSettings Ranks => VeyraServerSettings.Settings.NarrativeSettings;

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    public static List<TaskNode> Of(EnvironmentCustomisationItemsDatabase room) =>
        All.FindAll(task => task.environmentType == room.EnvironmentType && task.environmentIndex == room.EnvironmentLevelID);

    /// <summary>The first task in furnishing an apartment.</summary>
    public static TaskNode FirstOf(EnvironmentSettings.ApartmentType apartment)
    {
        int home = EnvironmentSettings.GetApartmentData(apartment).GetHomeIndex();
        return All.Find(task => task.environmentType == HubWorldEnvironments.Home && task.environmentIndex == home)!;
    }

    public static bool IsWithinRank(TaskNode task) => ServerService.User.ReputationRank >= task.CurrencyCost;

    /// <summary>What has to be furnished before a task within the player's rank: a place in the same room, or else another room.</summary>
    public static LocID FindWhatComesFirst(int roomId)
    {
        var next = Tasks.GetNextCustomisationTask()!;
        var rooms = VeyraServerSettings.Settings.EnvironmentSettings.RoomsSettings;
        return next.roomID == roomId ? next.taskDisplayName : rooms[next.roomID].Name;
    }

    /// <summary>The ids of all pieces that tasks have offered so far, or are offering now.</summary>
    public static HashSet<string> FindOfferedItems()
    {
        var done = All.TakeWhile(task => task.CheckIfHasBeenCompleted());
        return [.. done.SelectMany(task => task.availableItems), .. Open?.availableItems ?? []];
    }
}
