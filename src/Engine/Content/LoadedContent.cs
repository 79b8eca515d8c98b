namespace Engine;

/// <summary>
/// One loaded piece of content. It is held while somebody who loaded it hasn't released it; after that it lasts as long as
/// anything refers to it, so that one address never gives two objects at a time.
/// </summary>
sealed class LoadedContent
{
    readonly WeakReference<object> known;
    object? held;
    int users;

    public LoadedContent(object content, bool isReady)
    {
        known = new(content);
        IsReady = isReady;
    }

    /// <summary>False while it is being filled, when only content of the same circle may refer to it.</summary>
    public bool IsReady { get; set; }

    public object? Content => known.TryGetTarget(out var content) && content is not EngineObject { IsDestroyed: true } ? content : null;

    public void Hold(object content)
    {
        held = content;
        users++;
    }

    public void LetGo()
    {
        if (users > 0 && --users == 0) held = null;
    }
}
