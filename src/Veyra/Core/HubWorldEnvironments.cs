namespace Veyra.Core;

/// <summary>The kinds of rooms that the player has.</summary>
public enum HubWorldEnvironments { Home = 0, Office = 1 }
