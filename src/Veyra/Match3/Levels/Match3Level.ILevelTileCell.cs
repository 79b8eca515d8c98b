namespace Veyra.Match3;

public partial class Match3Level
{
    /// <summary>What tile and cell entries of a level have in common.</summary>
    public interface ILevelTileCell
    {
        BaseFactory? Factory { get; set; }

        /// <summary>Placement parameters with "/" between them; null when there are none.</summary>
        string? ParameterString { get; set; }

        /// <summary>A placement parameter as a typed value, read by the entry's kind.</summary>
        T GetParameter<T>(int _index);
    }
}
