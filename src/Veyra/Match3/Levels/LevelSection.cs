namespace Veyra.Match3;

/// <summary>One of the sections in which a level is played in turn, with the conditions for moving on.</summary>
public class LevelSection
{
    [Authored] SectionProgressionCondition?[] progressionConditions = [];

    public LevelSection() { }

    public LevelSection(Int2 position) => Position = position;

    /// <summary>The lower left corner in level coordinates; for a board's section, the top left corner on the board.</summary>
    [Authored] public Int2 Position { get; set; }

    /// <summary>Entries may be null in a level, but not on a board.</summary>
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

    /// <summary>A copy whose conditions refer to the cloned goals instead of the originals.</summary>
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

/// <summary>A condition for moving on to the next section.</summary>
public abstract class SectionProgressionCondition : SettingsAsset
{
    /// <summary>A hash of its settings.</summary>
    public abstract int SettingsHash { get; }

    public abstract void OnLevelStart(BoardController boardController);

    /// <summary>Called when its section comes into play.</summary>
    public abstract void OnActivated(BoardController boardController);

    /// <summary>Called when its section is left.</summary>
    public abstract void OnDeactivated(BoardController boardController);

    public abstract bool CanProgress(BoardController boardController);

    /// <summary>A copy that refers to the cloned goals, which are in the same order as the originals.</summary>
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

/// <summary>Met once a goal of the level is reached. That goal counts only while the section is in play.</summary>
public sealed class CompleteGoal_Condition : SectionProgressionCondition
{
    /// <summary>If null, the condition is always met.</summary>
    [Authored] public Goal? Goal { get; set; }

    public override int SettingsHash => Goal.OrNull()?.SettingsHash ?? 0;

    public override void OnLevelStart(BoardController boardController) => SetEnabled(false);

    public override void OnActivated(BoardController boardController) => SetEnabled(true);

    public override void OnDeactivated(BoardController boardController) => SetEnabled(false);

    public override bool CanProgress(BoardController boardController) => Goal == null || Goal.GoalCompete();

    /// <remarks>Boards leave out null entries of a level's goals, so those aren't counted.</remarks>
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

    /// <summary>Leaves out the goal, so the condition is always met.</summary>
    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) { }

    void SetEnabled(bool enabled)
    {
        if (Goal != null) Goal.Enabled = enabled;
    }
}

/// <summary>Met once enough collectables have dropped to the section's last row, or onto others that lie there.</summary>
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

    /// <summary>Lets the collectables drop into the next section: destroys the first piece in the way of each.</summary>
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

    // True if only collectables lie below, down to the last row. Rows off the board are ignored.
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
