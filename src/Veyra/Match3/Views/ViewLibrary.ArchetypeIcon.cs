namespace Veyra.Match3;

partial class ViewLibrary
{
    public struct ArchetypeIcon
    {
        public BaseArchetype? Archetype;
        public Sprite? Icon;
    }
}
