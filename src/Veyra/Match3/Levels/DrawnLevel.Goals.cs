namespace Veyra.Match3;

partial class DrawnLevel
{
    const string All = "all";

    void MakeGoals()
    {
        var made = MakeGoals(goals);
        var windows = new List<LevelSection>();
        foreach (var section in sections)
        {
            var conditions = new List<SectionProgressionCondition>();
            foreach (var goal in MakeGoals(section.goals))
            {
                made.Add(goal);
                conditions.Add(new CompleteGoal_Condition { Goal = goal });
            }
            if (section.drops > 0) conditions.Add(new DropGravityCollectable_Condition { dropCount = section.drops });
            // Its frame begins one square before what is in play. The board adds its height and takes that of a section away.
            var window = new LevelSection(new Int2(section.column - 1, section.row - 1 - Height + BoardState.SectionSize.Y));
            window.SetConditions([.. conditions]);
            windows.Add(window);
        }
        if (made.Count == 0 && !InfiniteTurns) Report("The level can't be won: write what to collect under \"goals\", such as \"r\": 20.");
        Goals = [.. made];
        Sections = [.. windows];
    }

    /// <summary>One goal for each class of goals that the letters belong to.</summary>
    List<Goal> MakeGoals(Dictionary<string, string> wanted)
    {
        var made = new List<Goal>();
        foreach (var (letter, amount) in wanted)
        {
            var pieces = PiecesOf(letter, "goals");
            if (pieces.Count != 1)
            {
                if (pieces.Count > 1) Report($"The goal \"{letter}\" stands for {pieces.Count} pieces: give the one that is meant a letter of its own.");
                continue;
            }
            var factory = pieces[0];
            var goalClass = GoalClassOf(ref factory, ValuesOf(letter));
            int count = CountWanted(letter, amount, goalClass, factory);
            if (count < 1) continue;
            var goal = made.Find(goal => goal.GetType() == goalClass);
            if (goal is null) made.Add(goal = CreateGoal(goalClass));
            goal.AddToGoal(factory, count);
        }
        return made;
    }

    int CountWanted(string letter, string amount, Type goalClass, BaseFactory factory)
    {
        if (int.TryParse(amount, out int count) && count > 0) return count;
        if (amount != All)
        {
            Report($"The goal \"{letter}\" asks for \"{amount}\": write a number above 0, or \"{All}\".");
            return 0;
        }
        // The same sum that the check of goals expects.
        if (GetPotentialGoals().TryGetValue(goalClass, out var potential))
        {
            var sample = CreateGoal(goalClass);
            sample.AddToGoal(factory, 1);
            count = potential.goal.CountOf(sample);
        }
        if (count < 1) Report($"The goal \"{letter}\" asks for all of {factory.Name}, but the level places none that counts.");
        return count;
    }

    Type GoalClassOf(ref BaseFactory factory, string? parameters)
    {
        ILevelTileCell entry = factory is CellFactory cell ? new LevelCell { Cell = cell, Parameters = parameters } : new LevelTile { Tile = (TileFactory)factory, Parameters = parameters };
        factory.Archetype.GetGoalContribution(out _, out var goalClass, ref factory, out _, this, entry);
        return goalClass ?? (factory is CellFactory ? typeof(CollectCells_Goal) : typeof(CollectTiles_Goal));
    }
}
