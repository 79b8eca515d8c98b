namespace Veyra.Events;

/// <summary>The player invites friends.</summary>
public struct SocialInviteEvent;
