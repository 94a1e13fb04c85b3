[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)]
[assembly: Everglow.Engine.Resources.ClipMarks("HitEvent")]
