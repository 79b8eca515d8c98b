namespace Larkspur.GameFramework;

/// <summary>
/// Marks a class as a service: one instance, created and started before the game leaves its loading state, and reached with
/// <see cref="Service.Get{T}"/>. Start-up work comes with one of the contracts derived from this one.
/// </summary>
public interface IService;
