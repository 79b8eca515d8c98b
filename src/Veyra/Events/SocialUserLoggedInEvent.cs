namespace Veyra.Events;

/// <summary>The player has logged in with a social account, or out of it ("None").</summary>
public struct SocialUserLoggedInEvent
{
    public string accountType;

    /// <summary>The account was newly linked to this player.</summary>
    public bool newLink;
}
