using System.Runtime.CompilerServices;
using Everglow.Photos;

namespace Everglow.Staff;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join() => AndroidScreenshotShare.Device = new SimulatedGallery();
}
