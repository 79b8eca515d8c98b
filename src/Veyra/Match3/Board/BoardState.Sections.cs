namespace Veyra.Match3;

public sealed partial class BoardState
{
    public bool IsLastSection => LevelSections.Length == 0 || ActiveSection == LevelSections[^1];

    public void SetNextSectionActive()
    {
        if (!IsLastSection) ActiveSection = LevelSections[Array.IndexOf(LevelSections, ActiveSection) + 1];
    }

    // A playing field that is small enough gets a border: its frame begins one square further left, or up.
    LevelSection MakeDefaultSection()
    {
        int left = int.MaxValue, top = int.MaxValue, right = int.MinValue, bottom = int.MinValue;
        foreach (var cell in Cells.Items)
        {
            if (cell is null || !cell.CellArchetype.AllowTiles) continue;
            left = Math.Min(left, cell.Position.X);
            right = Math.Max(right, cell.Position.X);
            top = Math.Min(top, cell.Position.Y);
            bottom = Math.Max(bottom, cell.Position.Y);
        }
        // Without any such cell the differences wrap and give the border too.
        return new(new(right - left + 2 < SectionSize.X ? -1 : 0, bottom - top + 2 < SectionSize.Y ? -1 : 0));
    }
}
