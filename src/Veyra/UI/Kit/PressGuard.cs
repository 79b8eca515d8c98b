namespace Veyra.UI;

/// <summary>
/// Lets one press do its work to the end: presses that come meanwhile are dropped. Buttons that exclude each other share one.
/// </summary>
public sealed class PressGuard
{
    public bool IsBusy { get; private set; }

    /// <summary>For a button's handler: starts the work unless other work runs. A failure goes to the log.</summary>
    public void Run(Func<Task> work) => RunAsync(work).Forget();

    /// <summary>Ends at once, and without the work, while other work runs.</summary>
    public async Task RunAsync(Func<Task> work)
    {
        if (IsBusy) return;
        IsBusy = true;
        try { await work(); }
        finally { IsBusy = false; }
    }
}
