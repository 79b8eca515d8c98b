using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;

namespace Bench;

/// <summary>From process start until the loading screen is drawn, which must take less than 1.5 seconds.</summary>
[SimpleJob(RunStrategy.Monitoring, iterationCount: 10)]
public class ProgramBenchmarks
{
    readonly string picture = Path.GetTempFileName();

    static string Program => Path.Combine(Stage.Repository, "src/Play/bin/Release/net10.0/Play.dll");

    [Benchmark]
    public void FirstFrame()
    {
        using var program = Process.Start("dotnet", [Program, "--picture", picture, "--exit-after", "0"]);
        program.WaitForExit();
        if (program.ExitCode != 0) throw new InvalidOperationException("The game doesn't start.");
    }

    [GlobalCleanup]
    public void DropPicture() => File.Delete(picture);
}
