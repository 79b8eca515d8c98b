using System.Runtime.CompilerServices;

namespace Larkspur.GameFramework;

/// <summary>How all code reaches a service: by its class, or by a contract or base class of it.</summary>
public static class Service
{
    /// <summary>The service; one read of a static field after the first time.</summary>
    /// <exception cref="InvalidOperationException">There is none, or it hasn't begun to start.</exception>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static T Get<T>() where T : class => ServiceCache<T>.Instance ?? ServiceProvider.GetService<T>();

    /// <summary>The service, or null.</summary>
    public static T? TryGet<T>() where T : class => ServiceProvider.TryGetService<T>();

    /// <summary>
    /// Every service that is a <typeparamref name="T"/>, in order of creation, including those that haven't begun to start.
    /// </summary>
    public static T[] GetAll<T>() where T : class => ServiceProvider.GetServices<T>();

    /// <summary>The service, once it has finished its essentials.</summary>
    public static Task<T> OnInitialisedAsync<T>() where T : class => ServiceProvider.OnInitialisedAsync<T>();
}

/// <summary>The service that the last look-up of <typeparamref name="T"/> found.</summary>
static class ServiceCache<T> where T : class
{
    public static T? Instance;
}
