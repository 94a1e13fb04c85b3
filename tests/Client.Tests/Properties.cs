using System.Runtime.CompilerServices;
using Everglow.Core;
using Everglow.Engine.Resources;

[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)]

namespace Everglow.Client.Tests;

static class Content
{
    /// <summary>As in the game, the content is there before the first setting asks for its default.</summary>
    [ModuleInitializer]
    internal static void MountContent()
    {
        Library.MountGame();
        Visit.Prepare();
    }
}
