using System.Runtime.CompilerServices;
using Everglow.Story;

namespace Everglow.Scripts;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        StringReplace.Variable = static (kind, name) => ActionVariables.Has(name) ? ActionVariables.Text(kind, name) : null;
    }
}
