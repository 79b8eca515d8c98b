using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>What the level's pieces and spawners can contribute to each class of goals, in the order in which those were met.</summary>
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
                if (factory is TileFactory tile) MergeCellTileGoals(potential, new LevelTile { Tile = tile, Parameters = values }, contribution);
                else if (factory is CellFactory cell) MergeCellTileGoals(potential, new LevelCell { Cell = cell, Parameters = values }, contribution);
            }
        }
        return potential;
    }

    internal static Goal CreateGoal(Type goalClass)
    {
        if (!typeof(Goal).IsAssignableFrom(goalClass)) throw new InvalidOperationException($"Trying to add to invalid goal type {goalClass}");
        return (Goal)Activator.CreateInstance(goalClass)!;
    }

    void MergeCellTileGoals(OrderedDictionary<Type, Goal.GoalValidationWrapper> potential, ILevelTileCell entry, ContributionType? spawned)
    {
        var factory = entry.Factory!;
        if (factory.Parameters.Count > 0 && !string.IsNullOrEmpty(factory.ValidateParameters(entry.ParameterString))) return;
        if (!factory.Archetype.GetGoalContribution(out int contribution, out var goalClass, ref factory, out var type, this, entry) || goalClass is null) return;
        if (!potential.TryGetValue(goalClass, out var wrapper))
            potential.Add(goalClass, wrapper = new Goal.GoalValidationWrapper(CreateGoal(goalClass), ContributionType.Standard));
        wrapper.contributionType = GetMaxContribution(wrapper.contributionType, GetMaxContribution(spawned, type));
        wrapper.goal.AddToGoal(factory, contribution);
    }
}
