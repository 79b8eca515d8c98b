namespace Veyra.Match3;

// While the camera pans to the next section, nobody moves tiles.
partial class BoardUI
{
    void DisableInputWhilePanNextSection() => PauseInputAsync().Forget();

    async Task PauseInputAsync()
    {
        inputEnabled = false;
        var settings = boardController.BoardView.AnimationSettings;
        await Wait.Seconds(settings.PanToNextSectionDelay + settings.PanToNextSectionTime);
        inputEnabled = true;
        if (!IsContainerGone) GoalUI?.UpdateVisibleGoals();
    }
}
