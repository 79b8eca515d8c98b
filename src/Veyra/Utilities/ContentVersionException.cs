namespace Veyra.Utilities;

/// <summary>A version file of the content that can't be read.</summary>
/// <param name="isMissing">There is no such file, so another may serve.</param>
sealed class ContentVersionException(string message, bool isMissing) : Exception(message)
{
    public bool IsMissing { get; } = isMissing;
}
