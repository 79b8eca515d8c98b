using System.Collections;

namespace Larkspur.Utilities;

/// <summary>Passes a routine's steps on and tells when it has ended, also by an error or by being stopped.</summary>
sealed class RegisteredSteps(IEnumerator steps)
{
    public Action? Ended { get; set; }

    public IEnumerator Run()
    {
        try
        {
            while (steps.MoveNext()) yield return steps.Current;
        }
        finally
        {
            (steps as IDisposable)?.Dispose();      // what the routine tidies up at its end
            Ended?.Invoke();
        }
    }
}
