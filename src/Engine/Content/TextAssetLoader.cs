namespace Engine;

sealed class TextAssetLoader() : ContentLoader<TextAsset>(".tsv", ".txt")
{
    protected override TextAsset Load(ContentFile file) => new(file.Name, file.ReadText());
}
