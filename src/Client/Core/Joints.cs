using System.Runtime.CompilerServices;
using Everglow.Engine.Platform;

namespace Everglow.Core;

/// <summary>Answers the engine where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        OwnNetwork.IsChosen = Main.IsServer;
        ServerKey.Of = Main.KeyFor;
    }
}
