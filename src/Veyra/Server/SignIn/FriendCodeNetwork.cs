namespace Veyra.Server;

/// <summary>Serves where there is no social network: everybody counts as signed in, and friends find each other by their codes.</summary>
sealed class FriendCodeNetwork : ISocialNetwork
{
    public bool IsLoggedIn => true;
    public string? AccessToken => null;
    public string? UserId => null;

    public Task Initialise(string _analyticsUserId) => Task.CompletedTask;

    public Task<string?> LogIn(params string[] _permissions) => Task.FromResult<string?>("there is no social network on this platform");

    public void LogOut() { }

    public Task<(string? Name, string? Email)> GetProfile() => Task.FromResult<(string?, string?)>((null, null));

    // PENDING(record): the neighbours' portraits, and the popup with the friend code
    public Task<Sprite?> GetPicture(string _socialId) => Task.FromResult<Sprite?>(null);

    public void Invite(string _message) { }
}
