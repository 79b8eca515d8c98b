using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Analytics;

namespace Veyra.Server;

/// <summary>A network on which players have an account and friends.</summary>
public interface ISocialNetwork
{
    bool IsLoggedIn { get; }

    /// <summary>Proves to the game's server who the player is. It is a secret.</summary>
    string? AccessToken { get; }

    string? UserId { get; }

    Task Initialise(string analyticsUserId);

    /// <returns>Why it failed or was cancelled; null when it succeeded.</returns>
    Task<string?> LogIn(params string[] permissions);

    void LogOut();

    /// <exception cref="Exception">Whatever kept the network from answering.</exception>
    Task<(string? Name, string? Email)> GetProfile();

    /// <inheritdoc cref="GetProfile"/>
    Task<Sprite?> GetPicture(string socialId);

    void Invite(string message);
}

/// <summary>Signs the player in to the social network, and asks it for names and pictures. It knows nothing of the game's server.</summary>
public sealed class SocialLoginService : IServiceAsync
{
    const int InvitationText = -1082909222;

    readonly Dictionary<string, Sprite> profilePictures = [];

    /// <summary>Set before the game starts, on platforms that have a network.</summary>
    public static ISocialNetwork Network { get; set; } = new FriendCodeNetwork();

    public string EssentialsLoadingMessage => "Connecting with SocialNetwork";
    public string FinalLoadingMessage => "";

    public string? UserName { get; private set; }
    public string? UserEmail { get; private set; }
    public bool IsLoggedIn => Network.IsLoggedIn;
    public string SocialAccessToken => Network.AccessToken ?? "";
    public string SocialUserId => Network.UserId ?? "";

    [ProgramLoad]
    static void Init() => Network = new FriendCodeNetwork();

    public async Task InitEssentials()
    {
        await Network.Initialise(AnalyticsManager.UserId);
        await UpdateNameAndEmail();
    }

    public Task InitFinal() => Task.CompletedTask;

    /// <returns>Whether there is an access token now.</returns>
    public async Task<bool> LoginWithSocial()
    {
        if (Network.IsLoggedIn) Network.LogOut();
        string? failure = await Network.LogIn("user_friends", "email");
        if (failure != null || SocialAccessToken == "")
        {
            Log.Info(nameof(SocialLoginService), $"Login to SocialNetwork failed: {failure ?? "no access token"}");
            return false;
        }
        Log.Info(nameof(SocialLoginService), "Login to SocialNetwork successful, fetching user name");
        await UpdateNameAndEmail();
        return true;
    }

    /// <summary>Also returns to this device's own game.</summary>
    public Task LogoutOfSocial()
    {
        Network.LogOut();
        UserName = null;
        return Service.Get<ServerService>().LogOutOfSocialAccounts();
    }

    /// <summary>If this fails, both are null.</summary>
    public async Task UpdateNameAndEmail()
    {
        (UserName, UserEmail) = (null, null);
        try { (UserName, UserEmail) = await Network.GetProfile(); }
        catch (Exception error) { Log.Warning(nameof(SocialLoginService), "Failed to fetch SocialNetwork username: " + error.Message); }
    }

    /// <returns>Null when there is none; the network is asked again the next time.</returns>
    public async Task<Sprite?> GetFriendProfilePicture(string? socialId)
    {
        if (string.IsNullOrEmpty(socialId)) return null;
        if (profilePictures.TryGetValue(socialId, out var known)) return known;
        try
        {
            if (await Network.GetPicture(Uri.EscapeDataString(socialId)) is { } picture) return profilePictures[socialId] = picture;
        }
        catch (Exception error)
        {
            Log.Warning(nameof(SocialLoginService), "Failed to fetch SocialNetwork profile picture: " + error.Message);
        }
        return null;
    }

    public void SendAppRequest() => Network.Invite(LocManager.GetTextViaLocHashID(new LocStruct(InvitationText)));
}
