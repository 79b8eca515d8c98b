using Veyra.Core;

namespace Veyra.Events;

/// <summary>Asks for the sequence that shows rewards one by one.</summary>
public struct ShowRewards
{
    /// <summary>Shared: copy what is kept.</summary>
    public IEnumerable<Reward> rewards;
}
