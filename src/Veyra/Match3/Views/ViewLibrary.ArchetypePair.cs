namespace Veyra.Match3;

partial class ViewLibrary
{
    /// <summary>A kind of piece, and what draws it.</summary>
    public struct ArchetypePair
    {
        public BaseArchetype? GameplayArchetype;
        public BaseViewArchetype? ViewArchetype;
    }
}
