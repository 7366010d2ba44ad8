[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)] // the client is there once in a program
