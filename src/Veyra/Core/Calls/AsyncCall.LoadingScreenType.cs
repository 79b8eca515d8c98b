namespace Veyra.Core;

public static partial class AsyncCall
{
    /// <summary>What shows that a call is under way.</summary>
    public enum LoadingScreenType
    {
        LoadingScreen = 0,

        /// <summary>A small sign that leaves the screen usable.</summary>
        UnobtrusiveLoadingIcon = 1,

        None = 2,
    }
}
