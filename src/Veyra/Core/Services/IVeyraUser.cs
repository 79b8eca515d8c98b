namespace Veyra.Core;

/// <summary>What the server remembers of a player.</summary>
public interface IVeyraUser
{
    int CurrentMatch3Level { get; }

    int CurrentMainStoryChapter { get; }
}
