namespace Engine;

/// <summary>A moment of a clip that calls a public operation.</summary>
/// <param name="File">Where it is written, for messages, with <paramref name="Line"/>.</param>
readonly record struct ClipEvent(float Time, string Call, string File, int Line)
{
    /// <summary>Finds the operation from an animator's object on.</summary>
    /// <exception cref="ContentException">There is none.</exception>
    public AuthoredCall Bind(SceneObject at)
    {
        try { return AuthoredCall.Parse(Call, at); }
        catch (ContentException error) { throw error.At(File, Line); }
    }
}
