namespace Veyra.UI;

/// <summary>
/// Lets the work of one press finish: further presses are ignored until then. Buttons that exclude each other share one guard.
/// </summary>
public sealed class PressGuard
{
    public bool IsBusy { get; private set; }

    /// <summary>For button handlers: starts the work unless other work is running. Failures are logged.</summary>
    public void Run(Func<Task> work) => RunAsync(work).Forget();

    /// <summary>For a press that takes no time itself but mustn't interrupt the work, such as closing.</summary>
    public void IfIdle(Action action)
    {
        if (!IsBusy) action();
    }

    /// <summary>Returns at once, without doing the work, if other work is running.</summary>
    public Task RunAsync(Func<Task> work) => TryAsync(async () =>
    {
        await work();
        return true;
    });

    /// <returns>The work's result; false if other work is running.</returns>
    public async Task<bool> TryAsync(Func<Task<bool>> work)
    {
        if (IsBusy) return false;
        IsBusy = true;
        try { return await work(); }
        finally { IsBusy = false; }
    }
}
