namespace Engine;

/// <summary>Finds drawings that load but can't be drawn.</summary>
sealed class DrawingCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        foreach (var place in ContentCatalogue.FindAll(_ => { }))
        {
            if (place.Loader is not SpriteLoader) continue;
            ContentException? fault = null;
            try { ((ContentCatalogue.Load(place) as Sprite)?.Picture as VectorPicture)?.Complete(); }
            catch (ContentException found) { fault = found; }
            if (fault != null) yield return fault;
        }
    }
}
