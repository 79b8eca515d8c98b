namespace Engine;

/// <summary>What happens at the ends of a scroll view: it gives way and springs back, stops, or goes on for ever.</summary>
public enum ScrollLimit { Elastic, Clamped, None }
