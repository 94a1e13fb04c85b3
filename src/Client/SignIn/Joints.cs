using System.Runtime.CompilerServices;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        UILoader.GivenUp.Add(static () => CharacterSelect.instance.OrNull()?.GoBack());
        UILoader.GivenUp.Add(static () => Scenes.First<CharCreateState>()?.Leave());
    }
}
