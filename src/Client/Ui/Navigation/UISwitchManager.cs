using Everglow.Engine.Animation;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;

namespace Everglow.Ui;

/// <summary>Steps through a list of texts.</summary>
[ForArchives]
public sealed class UISwitchManager : Component
{
    public string[] labels = [];
    /// <summary>The index in the list.</summary>
    public int sstate;
    public TextLabel? stext;
    public Animator? anim;
    /// <summary>Whether it lists the screen resolutions and changes them.</summary>
    public bool getResolutions;

    IReadOnlyList<ScreenMode> resolutions = [];

    protected override void OnStart()
    {
        if (!getResolutions) return;
        resolutions = Screen.Modes;
        labels = [.. resolutions.Select(mode => $"{mode.Width}x{mode.Height}")];
        for (int i = 0; i < resolutions.Count; i++)
        {
            if (resolutions[i].Width != Screen.Width || resolutions[i].Height != Screen.Height) continue;
            sstate = i;
            Show();
            break;
        }
    }

    [Bindable] public void SwitchPlus() => Go(sstate + 1 < labels.Length ? sstate + 1 : 0, "next");
    [Bindable] public void SwitchMinus() => Go(sstate > 0 ? sstate - 1 : labels.Length - 1, "prev");
    [Bindable] public void SwitchSet(int n) => Go(n, "prev");

    void Go(int to, string trigger)
    {
        if (to < 0 || to >= labels.Length) return;
        sstate = to;
        anim?.Trigger(trigger);
        Show();
        if (getResolutions && !Platform.IsMobile) Screen.Set(resolutions[to].Width, resolutions[to].Height, Screen.Kind);
    }

    void Show()
    {
        if (stext.IsAlive()) stext.Text = labels[sstate];
    }
}
