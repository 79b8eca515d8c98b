namespace Veyra.Tests;

/// <summary>Tests that run the game share its one frame loop: one after another, when all others are done.</summary>
[CollectionDefinition(GameTest.RunningGame, DisableParallelization = true)]
public sealed class RunningGame;
