namespace Engine;

/// <summary>A file of recipes for effects or for music, as <see cref="Audio.Load"/> takes it.</summary>
public sealed class SoundRecipes
{
    internal SoundRecipes(ContentFile file) => Root = RecipeNode.Parse(file);

    internal RecipeNode Root { get; }
}
