namespace Veyra.Core;

/// <summary>Asks whether to try again.</summary>
public interface IErrorRetryPopup
{
    /// <summary>Decides whether the player may also give up.</summary>
    IErrorRetryPopup ToggleCancelAvailable(bool _cancelAvailable);
}
