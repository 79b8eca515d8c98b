// What it costs to read the screens of the game and to make copies of them:
//   dotnet run -c Release --project bench/Content -- --filter "*"
using BenchmarkDotNet.Running;

BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
