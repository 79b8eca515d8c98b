namespace Bench;

static class Measure
{
    /// <summary>
    /// The median time of one operation, in nanoseconds of the processor, after five seconds of warming up. Other work on the
    /// machine hardly changes it.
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
