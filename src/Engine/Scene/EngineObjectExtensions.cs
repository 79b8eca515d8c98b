namespace Engine;

public static class EngineObjectExtensions
{
    /// <summary>The object, or a real null when it is missing or destroyed, for use with <c>?.</c> and <c>??</c>.</summary>
    public static T? OrNull<T>(this T? target) where T : EngineObject => target is { IsDestroyed: false } ? target : null;

    /// <summary>The place, or null when it is missing or its object destroyed.</summary>
    public static Transform? OrNull(this Transform? place) => place is { Object.IsDestroyed: false } ? place : null;
}
