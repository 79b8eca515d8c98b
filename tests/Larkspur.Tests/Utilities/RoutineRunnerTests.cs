using System.Collections;
using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class RoutineRunnerTests : LarkspurTest
{
    readonly List<string> steps = [];

    IEnumerator Walk(string name, int frames)
    {
        for (int i = 0; i < frames; i++) { steps.Add(name); yield return null; }
    }

    [Fact]
    public void An_owner_has_one_routine_at_a_time()
    {
        RoutineRunner.StartRegisteredRoutine("owner", Walk("first", 9));
        RoutineRunner.StartRegisteredRoutine("owner", Walk("second", 2));
        Assert.Throws<OperationCanceledException>(() => RoutineRunner.StartRegisteredRoutine("owner", Walk("third", 1), true));
        Step(3);
        Assert.Equal(["first", "second", "second"], steps);
        Assert.False(RoutineRunner.HasRegisteredRoutine("owner"));
        Assert.False(RoutineRunner.StopRegisteredRoutine("owner"));
    }

    [Fact]
    public void A_routine_that_ends_or_fails_at_once_does_not_stay_registered()
    {
        IEnumerator Fail() { if (steps.Count == 0) throw new InvalidOperationException("broken"); yield break; }
        RoutineRunner.StartRegisteredRoutine("ends", Walk("", 0));
        RoutineRunner.StartRegisteredRoutine("fails", Fail());
        Assert.False(RoutineRunner.HasRegisteredRoutine("ends"));
        Assert.False(RoutineRunner.HasRegisteredRoutine("fails"));
    }

    [Fact]
    public void A_routine_that_starts_its_own_successor_is_stopped()
    {
        IEnumerator Restart()
        {
            try
            {
                RoutineRunner.StartRegisteredRoutine("owner", Walk("successor", 3));
                yield return null;
                steps.Add("goes on");
            }
            finally { steps.Add("tidies up"); }
        }
        RoutineRunner.StartRegisteredRoutine("owner", Restart());
        Assert.True(RoutineRunner.HasRegisteredRoutine("owner"));
        Step(3);
        Assert.Equal(["successor", "tidies up", "successor", "successor"], steps);
        Assert.False(RoutineRunner.HasRegisteredRoutine("owner"));
    }
}
