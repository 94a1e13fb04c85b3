using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine;

/// <summary>Lists the engine's modules, in the order in which they run in each step of a frame, and what reads their files.</summary>
static class Modules
{
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "The host must know its modules before anybody makes one.")]
    internal static void Register()
    {
        Host.Modules.Add(Platform.Window.Join);
        Host.Modules.Add(Platform.Store.Join);
        Host.Modules.Add(Library.Join);
        Host.Modules.Add(Input.Devices.Join);
        Host.Modules.Add(Ui.UiEvents.Join);
        Host.Modules.Add(Physics.Colliders.Join);
        Host.Modules.Add(Animation.Tween.Join);
        Host.Modules.Add(Animation.Animator.Join);
        Host.Modules.Add(Ui.Control.Join);
        Host.Modules.Add(Ui.Layout.Join);
        Host.Modules.Add(Ui.TextInput.Join);
        Host.Modules.Add(Text.Font.Join);
        Host.Modules.Add(Graphics.Camera.Join);
        Host.Modules.Add(Audio.Mixer.Join);
        // Content is loaded before there is a host.
        Library.Register(Animation.Clip.Read);
        Library.Register(Animation.AnimatorSet.Read);
        Library.Register(Graphics.MaterialReader.Read);
        Library.Register(".ogg", static file => Audio.Sound.Read(file.Open, file.Name));
    }
}
