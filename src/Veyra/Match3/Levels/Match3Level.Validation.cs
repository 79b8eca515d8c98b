using System.Text;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>Compares the goals with what the level can deliver.</summary>
    /// <returns>True when they fit.</returns>
    public bool GoalValidation(bool generateErrors, List<string>? errors)
    {
        foreach (var (goalClass, potential) in GetPotentialGoals())
        {
            bool any = false;
            foreach (var goal in Goals)
            {
                if (goal == null || goal.GetType() != goalClass) continue;
                any = true;
                if (!goal.ValidateAgainst(Goals, potential, strict: false, generateErrors, errors, fixGoal: false)) return false;
            }
            if (!any && !CreateGoal(goalClass).ValidateAgainst(Goals, potential, strict: false, generateErrors, errors, fixGoal: false))
                return false;
        }
        return true;
    }

    public string? GoalValidationGetLongErrorString()
    {
        var errors = new List<string>();
        GoalValidation(true, errors);
        return ReportOf("Goal", errors);
    }

    /// <summary>Logs what is wrong with the goals, if anything.</summary>
    public void GlobalValidationLogErrors()
    {
        if (GoalValidationGetLongErrorString() is { } report) EngineLog.Error(report, this);
    }

    /// <summary>Tests the placement values of all entries.</summary>
    /// <returns>True if any are invalid.</returns>
    public bool ParameterValidation(bool generateErrors, List<string>? errors)
    {
        bool rejected = false;
        foreach (var entry in Cells.Cast<ILevelTileCell>().Concat(Tiles.Cast<ILevelTileCell>()))
        {
            if (entry.Factory!.ValidateParameters(entry.ParameterString) is not { } fault) continue;
            if (!generateErrors) return true;
            rejected = true;
            errors?.Add(fault);
        }
        return rejected;
    }

    public string? ParameterValidationGetLongErrorString()
    {
        var errors = new List<string>();
        ParameterValidation(true, errors);
        return ReportOf("Parameter", errors);
    }

    public string? SpawnerValidationGetLongErrorString()
    {
        var report = new StringBuilder();
        foreach (var spawner in Spawners)
            if (FaultOf(spawner) is { Length: > 0 } fault) report.Append($"- Error found in spawner {spawner}\n----\n- {fault}----\n");
        return report.Length > 0 ? report.ToString() : null;
    }

    string FaultOf(Spawner? spawner)
    {
        if (spawner is null) return $"{Name} has a null spawner.\n";
        if (spawner.spawnerArchetype == null) return $"{Name} has a null spawner archetype.\n";
        var expected = spawner.spawnerArchetype.GetSpawnerType();
        string fault = spawner.GetType() == expected ? ""
            : $"{Name} with spawner {spawner} is wrong type ({spawner.GetType()}) "
                + $"for expected type required by spawner archetype ({expected}).\n";
        return spawner.ValidateSpawner() is { Length: > 0 } own ? fault + own + "\n" : fault;
    }

    string? ReportOf(string subject, List<string> errors) =>
        errors.Count == 0
            ? null
            : $"{subject} validation errors in {Name}:\n----{string.Concat(errors.Select(error => "\n - " + error))}\n----";

    /// <summary>How much the level's pieces and spawners can contribute to each class of goal, in order of first occurrence.</summary>
    public OrderedDictionary<Type, Goal.GoalValidationWrapper> GetPotentialGoals()
    {
        var potential = new OrderedDictionary<Type, Goal.GoalValidationWrapper>();
        foreach (var tile in Tiles ?? []) MergeCellTileGoals(potential, tile, null);
        foreach (var cell in Cells ?? []) MergeCellTileGoals(potential, cell, null);
        foreach (var spawner in Spawners ?? [])
        {
            if (spawner?.SpawnerArchetype.GetPossibleFactories(this, spawner, out var contribution) is not { } factories) continue;
            foreach (var (factory, parameters) in factories)
            {
                string values = string.Join('/', parameters ?? []);
                if (factory is TileFactory tile)
                    MergeCellTileGoals(potential, new LevelTile { Tile = tile, Parameters = values }, contribution);
                else if (factory is CellFactory cell)
                    MergeCellTileGoals(potential, new LevelCell { Cell = cell, Parameters = values }, contribution);
            }
        }
        return potential;
    }

    internal static Goal CreateGoal(Type goalClass)
    {
        if (!typeof(Goal).IsAssignableFrom(goalClass))
            throw new InvalidOperationException($"Trying to add to invalid goal type {goalClass}");
        return (Goal)Activator.CreateInstance(goalClass)!;
    }

    void MergeCellTileGoals(OrderedDictionary<Type, Goal.GoalValidationWrapper> potential, ILevelTileCell entry, ContributionType? spawned)
    {
        var factory = entry.Factory!;
        if (factory.Parameters.Count > 0 && !string.IsNullOrEmpty(factory.ValidateParameters(entry.ParameterString))) return;
        if (!factory.Archetype.GetGoalContribution(out int contribution, out var goalClass, ref factory, out var type, this, entry)
            || goalClass is null)
            return;
        if (!potential.TryGetValue(goalClass, out var wrapper))
            potential.Add(goalClass, wrapper = new Goal.GoalValidationWrapper(CreateGoal(goalClass), ContributionType.Standard));
        wrapper.contributionType = GetMaxContribution(wrapper.contributionType, GetMaxContribution(spawned, type));
        wrapper.goal.AddToGoal(factory, contribution);
    }

    /// <summary>How much an entry would contribute to its goal if the given factory created its piece.</summary>
    internal int GoalContributionOf(ILevelTileCell entry, BaseFactory factory)
    {
        factory.Archetype.GetGoalContribution(out int contribution, out _, ref factory, out _, this, entry);
        return contribution;
    }
}
