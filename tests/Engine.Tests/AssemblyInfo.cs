// The engine's state is static, as the program has one frame loop, so these tests can't run in parallel.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
