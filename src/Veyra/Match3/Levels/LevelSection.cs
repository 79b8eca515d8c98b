namespace Veyra.Match3;

/// <summary>One of the windows in which a level is played, one after the other, with what it takes to leave it.</summary>
public class LevelSection
{
    [Authored] SectionProgressionCondition?[] progressionConditions = [];

    public LevelSection() { }

    public LevelSection(Int2 position) => Position = position;

    /// <summary>
    /// Its corner: of a level's section at the lower left in the level's places, of a board's at the top left on the board.
    /// </summary>
    [Authored] public Int2 Position { get; set; }

    /// <summary>Entries may be missing in a level; the sections of boards have none missing.</summary>
    public IReadOnlyList<SectionProgressionCondition?> ProgressionConditions => progressionConditions;

    public void OnLevelStart(BoardController boardController)
    {
        foreach (var condition in progressionConditions) condition.OrNull()?.OnLevelStart(boardController);
    }

    public void OnActivated(BoardController boardController)
    {
        foreach (var condition in progressionConditions) condition.OrNull()?.OnActivated(boardController);
    }

    public void OnDeactivated(BoardController boardController)
    {
        foreach (var condition in progressionConditions) condition.OrNull()?.OnDeactivated(boardController);
    }

    public bool CanProgress(BoardController boardController)
    {
        foreach (var condition in progressionConditions)
            if (condition.OrNull()?.CanProgress(boardController) == false) return false;
        return true;
    }

    /// <summary>A section for other goals: its conditions look at those that stand for the original ones.</summary>
    public virtual LevelSection Clone(IReadOnlyList<Goal?> originalGoals, IReadOnlyList<Goal> clonedGoals)
    {
        var copy = (LevelSection)MemberwiseClone();
        var conditions = progressionConditions.Where(condition => condition != null);
        if (progressionConditions.Length > 0)
            copy.progressionConditions = [.. conditions.Select(condition => condition!.Clone(originalGoals, clonedGoals))];
        return copy;
    }

    public LevelSection Clone(Int2 newPosition, IReadOnlyList<Goal?> originalGoals, IReadOnlyList<Goal> clonedGoals)
    {
        var copy = Clone(originalGoals, clonedGoals);
        copy.Position = newPosition;
        return copy;
    }

    internal void SetConditions(params SectionProgressionCondition?[] conditions) => progressionConditions = conditions;
}

/// <summary>Something that has to hold before play moves on to the next section.</summary>
public abstract class SectionProgressionCondition : SettingsAsset
{
    /// <summary>A fingerprint of what it asks for.</summary>
    public abstract int SettingsHash { get; }

    public abstract void OnLevelStart(BoardController boardController);

    /// <summary>When its section comes into play.</summary>
    public abstract void OnActivated(BoardController boardController);

    /// <summary>When its section is left.</summary>
    public abstract void OnDeactivated(BoardController boardController);

    public abstract bool CanProgress(BoardController boardController);

    /// <summary>A condition for other goals, which stand for the original ones in the same order.</summary>
    public virtual SectionProgressionCondition Clone(IReadOnlyList<Goal?> originalGoals, IReadOnlyList<Goal> clonedGoals) =>
        (SectionProgressionCondition)MemberwiseClone();

    /// <summary>Reads a condition of whatever class the data names.</summary>
    public static SectionProgressionCondition GenerateFromBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        var condition = BinaryKinds.Create<SectionProgressionCondition>(serializeData.ReadStringCache(stream), "LevelSection");
        condition.DeserializeBinary(stream, serializeData);
        return condition;
    }

    public virtual void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) =>
        serializeData.WriteStringCache(stream, GetType().FullName!);

    public abstract void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData);
}

/// <summary>Holds once a goal of the level is reached. That goal counts only while the section is in play.</summary>
public sealed class CompleteGoal_Condition : SectionProgressionCondition
{
    /// <summary>Without one the condition always holds.</summary>
    [Authored] public Goal? Goal { get; set; }

    public override int SettingsHash => Goal.OrNull()?.SettingsHash ?? 0;

    public override void OnLevelStart(BoardController boardController) => SetEnabled(false);

    public override void OnActivated(BoardController boardController) => SetEnabled(true);

    public override void OnDeactivated(BoardController boardController) => SetEnabled(false);

    public override bool CanProgress(BoardController boardController) => Goal == null || Goal.GoalCompete();

    /// <remarks>Boards leave out the missing entries of a level's goals, so those aren't counted.</remarks>
    public override SectionProgressionCondition Clone(IReadOnlyList<Goal?> originalGoals, IReadOnlyList<Goal> clonedGoals)
    {
        var copy = (CompleteGoal_Condition)base.Clone(originalGoals, clonedGoals);
        if (Goal == null) return copy;
        int index = 0;
        foreach (var original in originalGoals)
        {
            if (original == null) continue;
            if (original == Goal)
            {
                copy.Goal = clonedGoals[index];
                return copy;
            }
            index++;
        }
        throw new InvalidOperationException($"The condition {Name} waits for the goal {Goal.Name}, which is none of its level's.");
    }

    public override void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) =>
        throw new NotSupportedException(
            "CompleteGoal_Condition doesn't support binary serialization (no method of serializing reference to existing goal)");

    /// <summary>Comes without a goal, so it always holds.</summary>
    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) { }

    void SetEnabled(bool enabled)
    {
        if (Goal != null) Goal.Enabled = enabled;
    }
}

/// <summary>Holds once enough collectables have dropped to the section's last row, or onto others that lie there.</summary>
public sealed class DropGravityCollectable_Condition : SectionProgressionCondition
{
    [Authored] internal int dropCount;

    public override int SettingsHash => dropCount;

    public override void OnLevelStart(BoardController boardController) { }

    public override void OnActivated(BoardController boardController) { }

    public override bool CanProgress(BoardController boardController)
    {
        var board = boardController.BoardState;
        int lastRow = Math.Clamp(board.ActiveSection.Position.Y + BoardState.SectionSize.Y - 1, 0, board.Tiles.Height);
        int dropped = 0;
        foreach (var tile in board.Tiles.Items)
            if (IsCollectable(tile) && HasDropped(board, tile!.Position, lastRow)) dropped++;
        return dropped >= dropCount;
    }

    /// <summary>Lets the collectables through to the next section: the first piece in the way of each is destroyed.</summary>
    public override void OnDeactivated(BoardController boardController)
    {
        var board = boardController.BoardState;
        var corner = board.ActiveSection.Position;
        int width = board.Tiles.Width, height = board.Tiles.Height;
        // The section without its first and last column and its first row.
        var min = new Int2(Math.Clamp(corner.X + 1, 0, width), Math.Clamp(corner.Y + 1, 0, height));
        var max = new Int2(Math.Clamp(corner.X + BoardState.SectionSize.X - 2, 0, width),
            Math.Clamp(corner.Y + BoardState.SectionSize.Y - 1, 0, height));
        for (int i = 0; i < board.Tiles.Items.Length; i++)
        {
            if (board.Tiles.Items[i] is not { } tile || !IsCollectable(tile)) continue;
            if (board.Tiles.Contains(tile.Position) && MatchAnalyzer.IsInsideBounds(tile.Position, min, max))
                ClearWayBelow(board, tile.Position);
        }
    }

    public override void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.SerializeBinary(stream, serializeData);
        stream.WriteInt32(dropCount);
    }

    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) =>
        dropCount = stream.ReadInt32();

    // Down the column until the last row is passed. A row off the board counts as past it.
    static bool HasDropped(BoardState board, Int2 position, int lastRow)
    {
        if (position.Y == lastRow) return true;
        for (int y = position.Y + 1; y <= lastRow && y < board.Tiles.Height; y++)
            if (!IsCollectable(board.Tiles[position.X, y])) return false;
        return true;
    }

    static void ClearWayBelow(BoardState board, Int2 position)
    {
        for (int y = position.Y + 1; y < board.Tiles.Height; y++)
        {
            if (board.Tiles[position.X, y] is not { } tile || tile.State == TileState.Destroyed || IsCollectable(tile)) continue;
            tile.DestroyTile(board);
            return;
        }
    }

    static bool IsCollectable(Tile? tile) => tile?.TileArchetype.HasTag(TileTag.GravityCollectable) == true;
}
