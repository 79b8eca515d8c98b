// What the framework costs: events, services, panels, finding classes, the first frame of the program:
//   dotnet run -c Release --project bench/Framework -- --filter "*"
using BenchmarkDotNet.Running;

BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
