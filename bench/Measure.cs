namespace Bench;

static class Measure
{
    /// <summary>
    /// The median CPU time of one operation in nanoseconds, after a five-second warm-up. Other load on the machine hardly affects it.
    /// </summary>
    public static double Median(int runs, int count, Action<int> run)
    {
        var times = new double[runs];
        for (var start = Environment.CpuUsage.TotalTime; (Environment.CpuUsage.TotalTime - start).TotalSeconds < 5;) run(count);
        for (int i = 0; i < runs; i++)
        {
            var start = Environment.CpuUsage.TotalTime;
            run(count);
            times[i] = (Environment.CpuUsage.TotalTime - start).TotalNanoseconds / count;
        }
        Array.Sort(times);
        return times[runs / 2];
    }
}
