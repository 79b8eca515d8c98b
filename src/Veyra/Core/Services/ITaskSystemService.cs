using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The tasks by which the story goes on.</summary>
public interface ITaskSystemService : IService
{
    /// <summary>Whether chapters cost less at present.</summary>
    bool ApplyNarrativeCostReduction { get; }
}
