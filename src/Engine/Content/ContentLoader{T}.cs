namespace Engine;

/// <summary>A loader of one class of content.</summary>
public abstract class ContentLoader<T>(params string[] endings) : IContentLoader where T : class
{
    public Type ContentType => typeof(T);

    public IReadOnlyList<string> Endings { get; } = endings;

    public virtual bool LoadsInBackground => false;

    public virtual IEnumerable<string> PartsOf(ContentFile file) => [];

    protected abstract T Load(ContentFile file);

    object IContentLoader.Load(ContentFile file, Type asked) => Load(file);
}
