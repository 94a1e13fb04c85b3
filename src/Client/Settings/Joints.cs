using System.Runtime.CompilerServices;

namespace Everglow.Settings;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        Main.Opened.Add(static _ =>
        {
            SettingsManager.Init();
            SettingsManager.LoadLists();
        });
    }
}
