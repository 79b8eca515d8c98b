namespace Larkspur.GameFramework;

/// <summary>The service that the last look-up of <typeparamref name="T"/> found.</summary>
static class ServiceCache<T> where T : class
{
    public static T? Instance;
}
