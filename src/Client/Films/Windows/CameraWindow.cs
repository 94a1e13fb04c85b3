using Everglow.Editing;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The properties of the camera, and the black of the page.</summary>
public sealed class CameraWindow : MovingWindow
{
    /// <summary>The commands of its curtain, in the order of the buttons.</summary>
    static readonly string[] fades = ["", "FadeToBlack", "FadeFromBlack", "CutToBlack", "CutFromBlack"];

    [Required] public PropertyRow place = null!, tmp_cameraRot = null!, tmp_cameraScale = null!, fade = null!;

    protected override int Movement => CameraLine.Motion;

    protected override void OnCreated()
    {
        base.OnCreated();
        Bind(place, CameraLine.X, CameraLine.Y);
        Bind(tmp_cameraRot, CameraLine.Turn);
        Bind(tmp_cameraScale, CameraLine.Scale);
        Bind(curve, CameraLine.Curve);
        fade.Edited.Add(() => Editor.SetFade(fades[fade.Whole]));
    }

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        fade.Show($"{Math.Max(0, Array.FindLastIndex(fades, static word => word != "" && Editor.Page.Contains(word)))}");
    }
}
