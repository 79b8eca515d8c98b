using Larkspur.Events;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Events;
using Veyra.Utilities;

namespace Veyra.Server;

/// <summary>
/// The record of the logged-in player, and the only class that writes it to the server. Loads and the answers of cloud functions replace
/// whole parts: always read a part from here, and never keep one across an await.
/// </summary>
public sealed partial class User : IVeyraUser
{
    const string DeveloperStatistic = "isDev";

    /// <summary>Each of these disables one kind of call.</summary>
    public readonly bool BackendFileSavingDisabled = false, BackendObjectSavingDisabled = false, BackendCloudscriptDisabled = false;

    /// <summary>The account.</summary>
    public readonly IUser UserData;

    readonly IServerInterface server;

    /// <summary>Creates the record that the answers of cloud functions update from now on.</summary>
    public User(IUser userData, IServerInterface serverInterface)
    {
        (UserData, server) = (userData, serverInterface);
        Currency = new(this);
        Store.ClearDataCache();
        TakeAnswers();
        EventManager.Listen<CloudscriptErrorEvent>(OnCloudscriptError);
    }

    public IInventory? Inventory { get; private set; }
    public Currency Currency { get; }
    public UserCoreData CoreData { get; private set => field = Succeed(field, value); } = new();
    public UserSecondaryData SecondaryData { get; private set => field = Succeed(field, value); } = new();
    public GenericData GenericData { get; private set => field = Succeed(field, value); } = new();
    public Monetisation Monetisation { get; private set; } = new();
    public Narrative Narrative { get; private set => field = Succeed(field, value); } = new();
    public GoalData Goals { get; private set => field = Succeed(field, value); } = new();
    public DevData DevData { get; private set; } = new();
    public GiftedLives GiftedLives { get; private set; } = new();
    public Notifications Notifications { get; private set; } = new();
    public Customisation Customisation { get; private set => field = Succeed(field, value); } = new();
    public SavedObjectVersions SavedObjectVersions { get; private set; } = new();
    public StartedNarrativeTasks StartedNarrativeTasks { get; private set; } = new();

    public bool IsDevUser { get; private set; } = CurrentBundleVersion.IsDebugBuild;

    public int CurrentMatch3Level => CoreData.Match3Level;

    /// <summary>Regardless of the branch that is being played.</summary>
    public int CurrentMainStoryChapter => Narrative.DefaultNarBranch.StoryChapter;

    public int ReputationRank => VeyraServerSettings.Settings.NarrativeSettings.GetRankFromReputation(Currency.Reputation);

    /// <summary>Whether the first task of the story is still to be done.</summary>
    public bool IsNewUser => Narrative.NarrativeDialogueMode == Narrative.InitialDialogueMode
        && Narrative.CurrentNarBranch.StoryChapter == 0 && !Narrative.HasBegunThisChapter;

    IUserDataInterface Store => server.UserData;

    public void SetDeveloperUser() => IsDevUser = true;

    /// <summary>Resets the core data and the secondary data, without saving them.</summary>
    public void ResetCoreData() => (CoreData, SecondaryData) = (new(), new());

    /// <summary>Asks the server. If that fails, the player doesn't count as a developer.</summary>
    public async Task<bool> CheckIfDeveloperUser(CancellationToken cancellationToken = default)
    {
        try { NoteDeveloperStatistic(await Store.GetStatisticValue(DeveloperStatistic).WaitAsync(cancellationToken)); }
        catch (Exception) { IsDevUser = false; }
        return IsDevUser;
    }

    public Task GiftFriendLife(IFriend friend) => RunGenericUpdateServerScript("Entity-GiftLife", new() { ["friendId"] = friend.Id });

    public Task RequestGift(IFriend friend) => RunGenericUpdateServerScript("Entity-RequestGift", new() { ["friendId"] = friend.Id });

    /// <returns>Whether a missing life was restored. Otherwise, the gift still waits.</returns>
    public async Task<bool> AcceptGift(IFriend friend)
    {
        await RunGenericUpdateServerScript("Entity-AcceptGift", new() { ["friendId"] = friend.Id, ["LivesData"] = CoreData.Lives });
        return !GiftedLives.HasReceivedGift(friend);
    }

    /// <summary>Called when another player's record replaces this one.</summary>
    internal void Retire() => EventManager.RemoveListener<CloudscriptErrorEvent>(OnCloudscriptError);

    void OnCloudscriptError(object sender, CloudscriptErrorEvent failure) => FetchInventoryOnError();

    void NoteDeveloperStatistic(int value)
    {
        IsDevUser = value > 0;
        if (IsDevUser) RuntimeAddressableVariables.FlagAsDeveloper();
    }

    /// <summary>
    /// A save may still be in progress with the version of the replaced object. If the new one's were lower, the next save would mistake
    /// that for a save by another device.
    /// </summary>
    static T Succeed<T>(T old, T successor) where T : SafeSaveObject
    {
        successor.ObjVer = Math.Max(old.ObjVer, successor.ObjVer);
        return successor;
    }
}
