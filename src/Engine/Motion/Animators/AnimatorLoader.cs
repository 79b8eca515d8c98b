namespace Engine;

/// <summary>Reads animators from their files.</summary>
public sealed class AnimatorLoader() : ContentLoader<AnimatorController>(".animator.xml")
{
    protected override AnimatorController Load(ContentFile file) => new AnimatorReader(file.Path).Read(file.ReadText());
}
