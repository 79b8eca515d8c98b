using System.Text;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>Compares the goals with what the level can deliver.</summary>
    /// <returns>True when they fit.</returns>
    public bool GoalValidation(bool _generateErrors, List<string>? _errors)
    {
        foreach (var (goalClass, potential) in GetPotentialGoals())
        {
            bool any = false;
            foreach (var goal in Goals)
            {
                if (goal == null || goal.GetType() != goalClass) continue;
                any = true;
                if (!goal.ValidateAgainst(Goals, potential, _strict: false, _generateErrors, _errors, _fixGoal: false)) return false;
            }
            if (!any && !CreateGoal(goalClass).ValidateAgainst(Goals, potential, _strict: false, _generateErrors, _errors, _fixGoal: false)) return false;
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
    /// <returns>True when some are wrong.</returns>
    public bool ParameterValidation(bool _generateErrors, List<string>? _errors)
    {
        bool rejected = false;
        foreach (var entry in Cells.Cast<ILevelTileCell>().Concat(Tiles.Cast<ILevelTileCell>()))
        {
            if (entry.Factory!.ValidateParameters(entry.ParameterString) is not { } fault) continue;
            if (!_generateErrors) return true;
            rejected = true;
            _errors?.Add(fault);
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
            : $"{Name} with spawner {spawner} is wrong type ({spawner.GetType()}) for expected type required by spawner archetype ({expected}).\n";
        return spawner.ValidateSpawner() is { Length: > 0 } own ? fault + own + "\n" : fault;
    }

    string? ReportOf(string subject, List<string> errors) =>
        errors.Count == 0 ? null : $"{subject} validation errors in {Name}:\n----{string.Concat(errors.Select(error => "\n - " + error))}\n----";
}
