using Backend.Transport;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.TaskSystem;
using Version = Larkspur.Server.Version;

namespace Veyra.UI;

/// <summary>Shows a friend's room with the friend in it, and restores the player's own afterwards, whatever went wrong.</summary>
public sealed class VisitFriendsService : IService
{
    public readonly record struct FriendCustomisationInfo(
        Customisation customisation, CharacterSkinSaveData playerSkins, bool hasFullHubUnlocked, int roomID);

    const int NobodyAtHome = -1948307239, OlderVersion = -1082845917, NewerVersion = 552710504;

    /// <summary>Whether the rooms are, or may be, a friend's.</summary>
    bool roomsAreLent;

    /// <summary>Null outside a visit; level and chapter are then 0.</summary>
    public IFriend? CurrentFriend { get; private set; }

    public int CurrentFriendMatch3Level { get; private set; }
    public int CurrentFriendStoryChapter { get; private set; }
    public FriendCustomisationInfo CurrentFriendCustomisationInfo { get; private set; }

    static EnvironmentService Rooms => Service.Get<EnvironmentService>();
    static ILoadingTransitionService Transitions => Service.Get<ILoadingTransitionService>();

    public async Task VisitFriend(IFriend friend)
    {
        int? obstacle = null;
        await Transitions.ShowLoadingTransition(async () =>
        {
            try { obstacle = await Enter(friend); }
            catch (Exception error)
            {
                Log.Warning(nameof(VisitFriendsService), $"Failed to visit a friend: {error.Message}");
                obstacle = NobodyAtHome;
                await RestoreOwnRooms();
            }
        }, LoadingTransitionId.VisitFriendHouse);
        if (obstacle is not { } why) return;
        var popup = Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupDefault);
        popup.SetTitle(FailureTexts.ErrorTitle).SetBodyText(why, [PlainText.Of(PlainText.NameOf(friend.Name))]).ShowPopupOnTop();
    }

    public Task ExitFriends() => Transitions.ShowLoadingTransition(async () =>
    {
        await RestoreOwnRooms();
        await FSM_HubWorld.FSM.ChangeStateAsync("Mailbox");
    }, LoadingTransitionId.VisitFriendHouse);

    internal async Task RestoreOwnRooms()
    {
        if (!roomsAreLent) return;
        (roomsAreLent, CurrentFriend, CurrentFriendMatch3Level, CurrentFriendStoryChapter) = (false, null, 0, 0);
        Rooms.ClearCustomCustomisation();
        Rooms.ClearAllEnvironments();
        await Rooms.ShowHubWorldEnvironmentAsync(reloadHome: true);
    }

    /// <returns>The id of the text that explains a failure; null on success.</returns>
    async Task<int?> Enter(IFriend friend)
    {
        var answer = await ServerService.Server.ServerScript.ExecuteFunctionAsync("Entity-GetUserCustomisationData",
            new() { ["userId"] = friend.Id });
        if (answer["customisation"] is not JObject { HasValues: true } rooms
            || answer["playerSkin"] is not JObject { HasValues: true } skin)
            return NobodyAtHome;
        string theirs = (string?)answer["appVersion"] ?? "", ours = CurrentBundleVersion.Version;
        if (theirs != ours) return theirs == "" || new Version(theirs) < new Version(ours) ? OlderVersion : NewerVersion;

        // This comes from another player: it is read into fixed types, and the room is only looked up.
        var home = new FriendCustomisationInfo(rooms.ToObject<Customisation>()!, CharacterSkinSaveData.FromJson(skin.ToText()),
            (bool?)answer["fullHubWorldUnlocked"] ?? false, (int?)answer["roomID"] ?? 0);
        var room = Service.Get<TaskSystemService>().GetFirstRoomCustomisationTask(home.roomID)
            ?? throw new InvalidOperationException($"Cannot find task for room ID {home.roomID}");
        roomsAreLent = true;
        Rooms.SetCustomCustomisation(home.customisation);
        Rooms.ClearAllEnvironments();
        await Rooms.ShowEnvironmentAsync(
            room.environmentType, new EnvironmentIndex(room.environmentIndex).ToLevel(), showCharacter: true, forceReload: true);
        if (Rooms.CurrentEnvironmentScene?.Character is { } host)
        {
            host.CharacterSkinsSaveData = home.playerSkins;
            await host.SetCharacterRigType(home.playerSkins.CharacterRigTypeID);
            await host.GenerateSkin();
            host.PlayBodyMoodAnimation(host.AnimationPath(EnvironmentScene.RestingMood));
        }
        (CurrentFriend, CurrentFriendCustomisationInfo) = (friend, home);
        (CurrentFriendMatch3Level, CurrentFriendStoryChapter) = ((int?)answer["match3Level"] ?? 0, (int?)answer["storyChapter"] ?? 0);
        await FSM_HubWorld.FSM.ChangeStateAsync("VisitFriend");
        return null;
    }
}

/// <summary>Says whose room this is and how far that friend has come, and leads back.</summary>
public sealed class PNL_VisitFriend : UIPanel_Validated
{
    [Authored] Label playerName = null!;
    [Authored] UILocLabelBase chapterLabel = null!, levelLabel = null!;
    [Authored] SceneObject friendInfoContainer = null!;
    [Authored] UI_SocialProfilePicture socialProfilePicture = null!;

    readonly PressGuard guard = new();

    static VisitFriendsService Visit => Service.Get<VisitFriendsService>();

    public void UI_Back() => guard.Run(Visit.ExitFriends);

    protected override void OnTurnOn()
    {
        friendInfoContainer.SetActive(Visit.CurrentFriend != null);
        if (Visit.CurrentFriend is not { } friend) return;
        playerName.Text = PlainText.NameOf(friend.Name);
        chapterLabel.SetSubstituteStrings(new LocSubstring($"{Visit.CurrentFriendStoryChapter}"));
        levelLabel.SetSubstituteStrings(new LocSubstring($"{Math.Max(1, Visit.CurrentFriendMatch3Level)}"));
        socialProfilePicture.SetProfilePicture(friend);
    }
}
