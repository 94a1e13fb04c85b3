/*
 * Gives each test a headless host, a canvas that covers the screen and mouse helpers that run a
 * frame after the input, so controls have seen it when they return.
 */
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

/// <summary>An empty page over the whole window, with a simulated pointer.</summary>
public abstract class UiPage
{
    protected readonly Host host = new(HostOptions.Headless);
    protected readonly List<string> said = [];
    protected readonly UiRect root;

    protected UiPage()
    {
        root = new SceneObject("canvas").Add<UiRect>();
        root.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
    }

    /// <summary>
    /// With anchors and pivot at zero, x and y place the lower left corner from that of the parent,
    /// and SizeDelta is the size itself.
    /// </summary>
    protected static UiRect Make(Transform parent, string name, float x, float y, float width, float height, bool isSolid = false)
    {
        var rect = new SceneObject(name, parent).Add<UiRect>();
        rect.AnchorMin = default;
        rect.AnchorMax = default;
        rect.Pivot = default;
        rect.SizeDelta = new(width, height);
        rect.Place = new(x, y);
        if (isSolid) rect.Object.Add<Image>();
        return rect;
    }

    protected void Frame(int count = 1)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>
    /// Joins what was said since the last call and forgets it; an empty text means that nothing was
    /// reported.
    /// </summary>
    protected string Take()
    {
        string all = string.Join(" ", said);
        said.Clear();
        return all;
    }

    protected void MoveTo(float x, float y)
    {
        FakeDevices.Move(new(x, y));
        Frame();
    }

    protected void Press()
    {
        FakeDevices.Press("<Mouse>/leftButton");
        Frame();
    }

    protected void Release()
    {
        FakeDevices.Release("<Mouse>/leftButton");
        Frame();
    }
}
