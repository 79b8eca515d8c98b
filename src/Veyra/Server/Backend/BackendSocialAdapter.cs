using System.Runtime.CompilerServices;
using Backend.Client;

namespace Veyra.Server;

public sealed class BackendSocialAdapter(BackendServerAdapter serverAdapter) : ISocialInterface
{
    /// <summary>A server error is logged, and leaves the player without friends for now.</summary>
    public async IAsyncEnumerable<IFriend> GetFriends([EnumeratorCancellation] CancellationToken cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var answer = await BackendServerAdapter.ClientAPI.GetFriendsAsync();
        if (cancellationToken.IsCancellationRequested) yield break;
        foreach (var friend in FriendsIn(answer))
        {
            yield return new BackendFriend(friend);
            if (cancellationToken.IsCancellationRequested) yield break;
        }
    }

    static List<FriendInfo> FriendsIn(ApiAnswer<FriendsResult> answer)
    {
        try { return BackendServerAdapter.Verified(answer).Friends; }
        catch (BackendAPIException) { return []; }
    }
}

public sealed class BackendFriend(FriendInfo entry) : IFriend
{
    public string Id => entry.PlayerId;
    public string? SocialId => entry.SocialId;
    public string Name => string.IsNullOrEmpty(entry.SocialName) ? entry.DisplayName ?? "" : entry.SocialName;
}

/// <summary>A friend without an account, so that a developer can test the mailbox alone.</summary>
public sealed record SocialsFakeFriendAccount(string Id, string Name) : IFriend
{
    public string? SocialId => "";
}
