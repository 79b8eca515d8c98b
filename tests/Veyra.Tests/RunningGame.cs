namespace Veyra.Tests;

/// <summary>Tests that run the game share its only frame loop, so they run one after another, once all others are done.</summary>
[CollectionDefinition(GameTest.RunningGame, DisableParallelization = true)]
public sealed class RunningGame;
