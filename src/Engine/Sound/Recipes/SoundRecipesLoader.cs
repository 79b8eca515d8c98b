namespace Engine;

sealed class SoundRecipesLoader() : ContentLoader<SoundRecipes>(".sounds.json")
{
    public override bool LoadsInBackground => true;

    protected override SoundRecipes Load(ContentFile file) => new(file);
}
