using Backend.Server;
using Larkspur.Localisation;
using Larkspur.Widgets;

namespace Veyra.Framework;

/// <summary>Tells the player why the game can't start and what to do, as a game started with a click has no terminal.</summary>
public sealed class StartFailure : Component
{
    const string Languages = "framework/languages";

    /// <summary>Needs no services, so it can be shown instead of the first scene.</summary>
    public static void Show(Exception error)
    {
        if (Scenes.Find<LocManager>() is null) ContentCatalogue.Load<SceneObject>(Languages).Instantiate();
        FullScreenError.ShowErrorMessage($"{Describe(error)}\n\n{Text("Error_EscapeQuits")}");
        new SceneObject(nameof(StartFailure)).AddComponent<StartFailure>();
    }

    protected override void Update()
    {
        if (Input.TakePress(Key.Escape)) GameLoop.Quit();
    }

    static string Describe(Exception error) => error switch
    {
        DatabaseException { Fault: DatabaseFault.Unreadable } => Text("Error_SaveUnreadable", AppFolders.Data),
        DatabaseException { Fault: DatabaseFault.Newer } => Text("Error_SaveNewer"),
        DatabaseException => Text("Error_SaveOutOfReach", AppFolders.Data),
        _ => $"{Text("Error_FullScreen")}\n\n{(error as ContentException ?? error.GetBaseException()).Message}",
    };

    static string Text(string id, string folder = "") => LocManager.GetTextViaLocHashID(new LocStruct(new(id), [new(folder)]));
}
