namespace Veyra.Core;

public sealed partial class EnvironmentSettings
{
    public enum ApartmentType
    {
        /// <summary>The one in which the player lives.</summary>
        Current = -2,

        None = -1,
        Level1 = 0,
        Level1_Premium = 1,
        Level2 = 2,
    }
}
