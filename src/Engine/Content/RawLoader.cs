namespace Engine;

/// <summary>Gives any file as it is: scripts and tables as text, anything as bytes.</summary>
sealed class RawLoader : IContentLoader
{
    static readonly RawLoader text = new(typeof(string)), bytes = new(typeof(byte[]));

    RawLoader(Type type) => ContentType = type;

    public Type ContentType { get; }

    public IReadOnlyList<string> Endings => [];

    public bool LoadsInBackground => true;

    /// <summary>Null for types that need a loader of their own.</summary>
    public static RawLoader? For(Type asked) => asked == typeof(string) ? text : asked == typeof(byte[]) || asked == typeof(object) ? bytes : null;

    public object Load(ContentFile file, Type asked) => ContentType == typeof(string) ? file.ReadText() : file.ReadBytes();
}
