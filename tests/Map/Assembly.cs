[assembly: CollectionBehavior(DisableTestParallelization = true)] // the world that is played is one for the whole program
