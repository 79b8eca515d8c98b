using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class ComparableGoal<T>
{
    public override bool ValidateAgainst(IReadOnlyList<Goal?> _goals, GoalValidationWrapper _otherGoal, bool _strict, bool _generateErrors, List<string>? _errors, bool _fixGoal)
    {
        if (_otherGoal.goal is not ComparableGoal<T> potentialGoal) throw new Exception("Invalid goal type! Must be ComparableGoal");
        bool valid = true;

        CheckRequired();
        CheckMissing();
        return valid;

        void Report(string error)
        {
            valid = false;
            if (_generateErrors) _errors?.Add(error);
        }

        void CheckRequired()
        {
            var targets = ModifiableTargets;
            for (int i = 0; i < targets.Count; i++)
            {
                var target = targets[i];
                if (GetTargetData(target) is null) continue;
                bool found = false;
                foreach (var potential in potentialGoal.Targets)
                {
                    if (!CompareTargetType(target, potential)) continue;
                    found = true;
                    int surplus = CompareTargetRequiredCount(target, potential);
                    bool fits = _otherGoal.contributionType switch
                    {
                        ContributionType.Standard => surplus == 0,
                        ContributionType.MoreThanNeeded => surplus >= 0,
                        _ => true,
                    };
                    if (fits) continue;
                    Report($"Required count mismatch, goal is ({target}) but found ({potential}) on map");
                    if (surplus < 0) Report($"Goal target is impossible! ({target})");
                    if (_fixGoal) targets[i] = potential;
                }
                if (found) continue;
                Report($"Required goal mismatch, goal is ({target}) but none were found on the map!");
                Report($"Goal target is impossible! ({target})");
                if (_fixGoal) targets.RemoveAt(i--);
            }
        }

        void CheckMissing()
        {
            foreach (var potential in potentialGoal.Targets)
            {
                if (!_strict && GetTargetData(potential) is not ICellTileArchetype { ValidateMissing: true }) continue;
                if (AsksFor(this, potential) || _goals.Any(other => other != null && other != this && other.GetType() == GetType() && AsksFor((ComparableGoal<T>)other, potential))) continue;
                Report($"Required goal mismatch, goal is missing: {potential} {(_strict ? "" : "(Tile or Cell archetype has 'AlwaysValidate' enabled!)")}");
                if (_fixGoal) ModifiableTargets.Add(potential);
            }
        }

        bool AsksFor(ComparableGoal<T> goal, T potential) => goal.Targets.Any(target => CompareTargetType(target, potential));
    }
}
