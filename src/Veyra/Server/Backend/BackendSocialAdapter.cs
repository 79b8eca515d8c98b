using System.Runtime.CompilerServices;
using Backend.Client;

namespace Veyra.Server;

public sealed class BackendSocialAdapter(BackendServerAdapter serverAdapter) : ISocialInterface
{
    /// <summary>An error of the server is logged, and leaves the player without friends for now.</summary>
    public async IAsyncEnumerable<IFriend> GetFriends([EnumeratorCancellation] CancellationToken _cancellationToken)
    {
        await serverAdapter.VerifyLoggedIn();
        var answer = await BackendServerAdapter.ClientAPI.GetFriendsAsync();
        if (_cancellationToken.IsCancellationRequested) yield break;
        foreach (var friend in FriendsIn(answer))
        {
            yield return new BackendFriend(friend);
            if (_cancellationToken.IsCancellationRequested) yield break;
        }
    }

    static List<FriendInfo> FriendsIn(ApiAnswer<FriendsResult> _answer)
    {
        try { return BackendServerAdapter.Verified(_answer).Friends; }
        catch (BackendAPIException) { return []; }
    }
}

public sealed class BackendFriend(FriendInfo _entry) : IFriend
{
    public string Id => _entry.PlayerId;
    public string? SocialId => _entry.SocialId;
    public string Name => string.IsNullOrEmpty(_entry.SocialName) ? _entry.DisplayName ?? "" : _entry.SocialName;
}

/// <summary>A friend without an account, by which a developer tries the mailbox alone.</summary>
public sealed record SocialsFakeFriendAccount(string Id, string Name) : IFriend
{
    public string? SocialId => "";
}
