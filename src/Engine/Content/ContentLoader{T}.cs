namespace Engine;

/// <summary>A loader of one class of content.</summary>
public abstract class ContentLoader<T>(params string[] endings) : IContentLoader where T : class
{
    public Type ContentType => typeof(T);

    public IReadOnlyList<string> Endings { get; } = endings;

    public virtual bool LoadsInBackground => false;

    protected abstract T Load(ContentFile file);

    protected virtual void Unload(T content)
    {
        if (content is EngineObject destroyable) EngineObject.Destroy(destroyable);
        else (content as IDisposable)?.Dispose();
    }

    object IContentLoader.Load(ContentFile file, Type asked) => Load(file);

    void IContentLoader.Unload(object content) => Unload((T)content);
}
