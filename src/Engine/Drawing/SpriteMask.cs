namespace Engine;

/// <summary>
/// Cuts visuals that ask for it (<see cref="Visual.MaskInteraction"/>) to the shape of its sprite, or to what lies around it.
/// All masks that a camera sees count together; where a sorting group has masks of its own, only those count within it.
/// </summary>
public sealed class SpriteMask : Component
{
    public Sprite? Sprite;
}
