namespace Larkspur.Utilities;

public interface IConfirmationDialog
{
    /// <summary>Asks the player; false when the question can't be shown.</summary>
    bool ShowDialog(Action _onConfirm, Action _onDecline);
}
