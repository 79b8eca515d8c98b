namespace Larkspur.Utilities;

/// <summary>The player's answer to whether the game may track them for advertising. Stored as its number.</summary>
public enum ConsentState { Unknown = 0, Restricted = 1, Denied = 2, Authorized = 3 }
