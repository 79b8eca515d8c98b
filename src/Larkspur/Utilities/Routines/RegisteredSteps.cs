using System.Collections;

namespace Larkspur.Utilities;

/// <summary>Passes a routine's steps on and tells when it has ended, also by an error or by being stopped.</summary>
sealed class RegisteredSteps(IEnumerator steps)
{
    public bool HasEnded { get; private set; }

    public Action? Ended { get; set; }

    public IEnumerator Run()
    {
        try
        {
            while (steps.MoveNext()) yield return steps.Current;
        }
        finally
        {
            HasEnded = true;
            Ended?.Invoke();
        }
    }
}
