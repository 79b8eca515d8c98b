using BenchmarkDotNet.Running;

namespace Bench;

static class FrameworkSpeed
{
    [Measurement("framework", "events, services, panels, templates, looking up classes, the program's first frame", "[PATTERN]")]
    static void Run(string[] arguments) =>
        BenchmarkSwitcher.FromAssembly(typeof(FrameworkSpeed).Assembly).Run(["--filter", arguments.FirstOrDefault() ?? "*"]);
}
