namespace Larkspur.Localisation;

/// <summary>Names an asset for authoring tools; the game doesn't read it.</summary>
public abstract class EditorOnlyResource<TAsset>
{
    public string serialisedGUID = "";
}
