namespace Engine;

sealed class SoundRecipesLoader() : ContentLoader<SoundRecipes>(".json")
{
    public override bool LoadsInBackground => true;

    protected override SoundRecipes Load(ContentFile file) => new(file);
}
