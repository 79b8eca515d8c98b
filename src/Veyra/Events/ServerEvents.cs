namespace Veyra.Events;

/// <summary>The back end is ready.</summary>
public struct ServerInitCompleteEvent
{
    /// <summary>How long it took to start, in seconds.</summary>
    public float InitTime;
}

/// <summary>The game starts connecting to the back end.</summary>
public struct ServerInitStartEvent;

/// <summary>A login has succeeded after attempts that found the back end unavailable.</summary>
public struct LoginFailedEvent
{
    public int secondsSinceFirstAttempt;

    /// <summary>Failed attempts since the last report; at least 1.</summary>
    public int attemptCount;
}

/// <summary>The player has logged in with a social account, or out of it ("None").</summary>
public struct SocialUserLoggedInEvent
{
    public string accountType;

    /// <summary>The account was newly linked to this player.</summary>
    public bool newLink;
}

/// <summary>A cloud function has failed.</summary>
public struct CloudscriptErrorEvent;

/// <summary>The player has claimed the compensation for the move to the current save format.</summary>
public struct DataMigratedEvent
{
    /// <summary>Credits granted.</summary>
    public int hcValue;

    /// <summary>Coins granted.</summary>
    public int scValue;

    public string version;
}

/// <summary>Something in the player's record has changed.</summary>
public struct UserDataUpdatedEvent;

/// <summary>The game was opened from a notification.</summary>
public struct PushNotificationOpenedEvent
{
    /// <summary>Its id, else its title, else its message.</summary>
    public string PushNotificationId;
}

/// <summary>All content needed at startup is available.</summary>
public struct RemoteAssetDownloadCompleteEvent
{
    /// <summary>Seconds since the search for it began.</summary>
    public float InitTime;

    /// <summary>Bytes.</summary>
    public long DownloadSize;
}

/// <summary>Startup begins to look for content to download.</summary>
public struct RemoteAssetDownloadStartEvent
{
    /// <summary>Always 0: the size is not known yet.</summary>
    public long DownloadSize;
}
