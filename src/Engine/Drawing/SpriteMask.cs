namespace Engine;

/// <summary>
/// Cuts visuals that ask for it (<see cref="Visual.MaskInteraction"/>) to the shape of its sprite, or to what lies around it.
/// All masks that a camera sees count together; within a sorting group only those of the group do.
/// </summary>
public sealed class SpriteMask : Component
{
    public Sprite? Sprite;
}
