namespace Veyra.UI;

/// <summary>
/// Lets one press do its work to the end: presses that come meanwhile are dropped. Buttons that exclude each other share one.
/// </summary>
public sealed class PressGuard
{
    public bool IsBusy { get; private set; }

    /// <summary>For a button's handler: starts the work unless other work runs. A failure goes to the log.</summary>
    public void Run(Func<Task> work) => RunAsync(work).Forget();

    /// <summary>For a press that needs no time itself but must not cut into the work, such as closing.</summary>
    public void IfIdle(Action action)
    {
        if (!IsBusy) action();
    }

    /// <summary>Ends at once, and without the work, while other work runs.</summary>
    public Task RunAsync(Func<Task> work) => TryAsync(async () =>
    {
        await work();
        return true;
    });

    /// <returns>What the work says; false while other work runs.</returns>
    public async Task<bool> TryAsync(Func<Task<bool>> work)
    {
        if (IsBusy) return false;
        IsBusy = true;
        try { return await work(); }
        finally { IsBusy = false; }
    }
}
