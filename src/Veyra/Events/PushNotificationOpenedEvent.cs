namespace Veyra.Events;

/// <summary>The game was opened from a notification.</summary>
public struct PushNotificationOpenedEvent
{
    /// <summary>Its id, else its title, else its message.</summary>
    public string PushNotificationId;
}
