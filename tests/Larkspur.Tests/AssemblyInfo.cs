// The engine keeps static state, as the program has one frame loop: its tests run one after another.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
