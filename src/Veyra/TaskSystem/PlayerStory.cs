using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.TaskSystem;

/// <summary>
/// The parts of the player's record that scenes and tasks use all the time. Fetched anew each time, since a response from the
/// server replaces them.
/// </summary>
static class PlayerStory
{
    public static bool IsLoggedIn => ServerService.UserLoggedIn;

    public static IServerInterface Server => ServerService.Server;

    public static User User => ServerService.User;

    public static Narrative Narrative => User.Narrative;

    /// <summary>The branch of the story that is being played.</summary>
    public static Narrative.NarrativeBranchSaveDataContainer Branch => Narrative.CurrentNarBranch;

    public static int MainChapter => Narrative.DefaultNarBranch.StoryChapter;

    public static int Stars => User.Currency.Stars;

    /// <summary>Null if it isn't set.</summary>
    public static RemoteConfigValue? RemoteValue(string key) =>
        Service.TryGet<IRemoteConfigService>()?.ConfigValues.TryGetValue(key, out var value) == true ? value : default(RemoteConfigValue?);

    /// <summary>False if it isn't set.</summary>
    public static bool IsSwitchedOn(string key) => RemoteValue(key)?.BooleanValue ?? false;
}
