using System.Runtime.CompilerServices;
using Everglow.Core;
using Everglow.Engine.Resources;

[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)]

namespace Everglow.Client.Tests;

static class Content
{
    /// <summary>The content has to be mounted before the first setting reads its default.</summary>
    [ModuleInitializer]
    internal static void MountContent()
    {
        Library.MountGame();
        Visit.Prepare();
    }
}
