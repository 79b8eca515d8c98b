namespace Engine;

/// <summary>Loads sprites by their address, such as "art/gems/red".</summary>
sealed class SpriteLoader() : ContentLoader<Sprite>(PictureFile.Endings)
{
    public override bool LoadsInBackground => true;

    protected override Sprite Load(ContentFile file) => PictureFile.Read(file.ReadBytes(), file.Path);
}
