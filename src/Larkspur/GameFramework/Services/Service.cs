using System.Runtime.CompilerServices;

namespace Larkspur.GameFramework;

/// <summary>How all code gets a service: by its class, or by one of its contracts or base classes.</summary>
public static class Service
{
    /// <summary>The service. After the first call, this only reads a static field.</summary>
    /// <exception cref="InvalidOperationException">There is none, or it hasn't begun to start.</exception>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static T Get<T>() where T : class => ServiceCache<T>.Instance ?? ServiceProvider.GetService<T>();

    /// <summary>Returns the service, or null.</summary>
    public static T? TryGet<T>() where T : class => ServiceProvider.TryGetService<T>();

    /// <summary>
    /// Every service that is a <typeparamref name="T"/>, in order of creation, including those that haven't begun to start.
    /// </summary>
    public static T[] GetAll<T>() where T : class => ServiceProvider.GetServices<T>();

    /// <summary>The service, once it has finished its essentials.</summary>
    public static Task<T> OnInitialisedAsync<T>() where T : class => ServiceProvider.OnInitialisedAsync<T>();
}

/// <summary>Caches the service that the last lookup of <typeparamref name="T"/> found.</summary>
static class ServiceCache<T> where T : class
{
    public static T? Instance;
}
