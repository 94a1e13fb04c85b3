using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Toolbox;

/// <summary>Gives a canvas the scale that the player has chosen for windows.</summary>
[LooksOnly, ForArchives]
public sealed class UIGetWindowScale : Component
{
    public CanvasScaler? sc;

    Vector2 refRes;

    protected override void OnCreated()
    {
        sc ??= Object.Get<CanvasScaler>();
        if (sc != null) refRes = sc.Reference;
    }

    protected override void OnEnabled()
    {
        Hear(SettingsManager.WindowScaleUpdated, ChangeWinScale);
        ChangeWinScale(SettingsManager.WindowScale);
    }

    public void ChangeWinScale(float s)
    {
        if (sc.IsAlive()) sc.Reference = refRes with { Y = 1406.25f - (s - 0.5f) * 937.5f };
    }
}
