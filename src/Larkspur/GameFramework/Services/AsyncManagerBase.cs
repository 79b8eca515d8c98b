using Engine;
using Larkspur.Utilities;

namespace Larkspur.GameFramework;

/// <summary>A singleton component that starts asynchronously. <typeparamref name="T"/> is the deriving class itself.</summary>
public abstract class AsyncManagerBase<T> : BaseBehaviour where T : AsyncManagerBase<T>
{
    static T? instance;

    public static T Instance =>
        instance.OrNull() ?? throw new InvalidOperationException($"Instance of {typeof(T).Name} has not been created");

    /// <summary>True from the moment it begins to start until it is destroyed.</summary>
    public static bool Ready => instance != null;

    public virtual async Task InitializeAsync()
    {
        if (Ready) throw new InvalidOperationException($"Attempt to instantiate multiple of singleton {GetType().Name}");
        instance = (T)this;
        await OnInitializeAsync();
    }

    protected abstract Task OnInitializeAsync();
}
