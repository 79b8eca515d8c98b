namespace Veyra.Core;

public sealed partial class EnvironmentSettings
{
    /// <summary>The plans of rooms that apartments share.</summary>
    public enum ApartmentArrangement { One = 0, Two = 1 }
}
