namespace Engine;

/// <summary>A file of recipes for effects or for music, as <see cref="Audio.Load"/> takes it.</summary>
public sealed class SoundRecipes
{
    internal SoundRecipes(ContentFile file) => Root = RecipeNode.Parse(file);

    internal RecipeNode Root { get; }
}

sealed class SoundRecipesLoader() : ContentLoader<SoundRecipes>(".sounds.json")
{
    public override bool LoadsInBackground => true;

    protected override SoundRecipes Load(ContentFile file) => new(file);
}
