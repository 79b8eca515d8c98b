// Runs one measurement by name: dotnet run -c Release --project bench -- board
using System.Reflection;
using Bench;

const BindingFlags Static = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
var measurements = typeof(MeasurementAttribute).Assembly.GetTypes()
    .SelectMany(type => type.GetMethods(Static))
    .Where(method => method.IsDefined(typeof(MeasurementAttribute)))
    .Select(method => (About: method.GetCustomAttribute<MeasurementAttribute>()!, Run: method.CreateDelegate<Action<string[]>>()))
    .ToDictionary(measurement => measurement.About.Word);

if (args.Length > 0 && measurements.TryGetValue(args[0], out var wanted))
{
    wanted.Run(args[1..]);
    return 0;
}
bool wantsHelp = args is [] or ["--help" or "-h"];
if (!wantsHelp) Console.Error.WriteLine($"There is no benchmark {args[0]}.");
Console.WriteLine("dotnet run -c Release --project bench -- NAME …    \"gl\" draws with OpenGL, which needs a display or xvfb-run -a\n");
foreach (var (about, _) in measurements.Values.OrderBy(measurement => measurement.About.Word))
    Console.WriteLine($"  {$"{about.Word} {about.Arguments}",-34} {about.Description}");
return wantsHelp ? 0 : 2;

namespace Bench
{
    /// <summary>Marks a static method as a measurement, called with the arguments after its word.</summary>
    [AttributeUsage(AttributeTargets.Method)]
    sealed class MeasurementAttribute(string word, string description, string arguments = "") : Attribute
    {
        public string Word => word;
        public string Description => description;
        public string Arguments => arguments;
    }
}
