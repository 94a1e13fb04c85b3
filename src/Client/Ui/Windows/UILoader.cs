using Everglow.Core;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Ui.Windows;

/// <summary>Covers the screen while something loads, and offers the way back when it takes long.</summary>
public sealed class UILoader : Component
{
    public static Signal<float> ProgressUpdate { get; } = new();
    public static string LoadingProgressMsg = "";
    public static int lastTip = -1;
    public static float backButtonTimeout = 3;

    static UILoader? instance;
    static Action? logoutOnClose;

    public static UILoader? Instance => instance.OrNull();

    [Required] public TextLabel LoadingStatusTextBox = null!;
    public TextLabel? tipText;
    public List<string> tips = [];
    public List<string> desktopTips = [];
    public List<string> mobileTips = [];
    [Required] public Slider slider = null!;
    [Required] public SceneObject resetButton = null!;
    [Required] public TextLabel errorText = null!;

    public static void SetSliderValue(float value)
    {
        if (Instance is { } loader) loader.slider.Value = value;
    }

    protected override void OnCreated() => instance = this;

    protected override void OnEnabled()
    {
        LoadingStatusTextBox.Text = LoadingProgressMsg;
        ShowTip();
        ShowBar(true);
        Hear(ProgressUpdate, onProgress);
        Run(OfferWayBack());
    }

    IEnumerator<Wait> OfferWayBack()
    {
        yield return Wait.Seconds(backButtonTimeout);
        resetButton.IsActive = true;
    }

    protected override void OnStart()
    {
        if (!UiEvents.IsSelecting) UiEvents.Selected = null;
        LoadingStatusTextBox.Text = LoadingProgressMsg;
    }

    void ShowBar(bool on)
    {
        slider.Object.IsActive = on;
        if (!on) return;
        resetButton.IsActive = false;
        errorText.Object.IsActive = false;
    }

    void ShowTip()
    {
        if (tipText == null) return;
        List<string> pool = [.. tips, .. Platform.IsMobile ? mobileTips : Platform.IsDesktop ? desktopTips : []];
        tipText.Object.IsActive = pool.Count > 0;
        if (pool.Count == 0) return;
        int index = Random.Shared.Next(pool.Count);
        if (index == lastTip && pool.Count > 1) index = (index + 1) % pool.Count;
        lastTip = index;
        tipText.Text = pool[index];
    }

    protected override void OnUpdate() => LoadingStatusTextBox.Text = LoadingProgressMsg;

    public void onProgress(float value)
    {
        if (!float.IsFinite(value))
        {
            Log.Info("Bad value sent in progress Update");
            return;
        }
        slider.Value = value;
        LoadingStatusTextBox.Text = LoadingProgressMsg;
    }

    /// <summary>Gives way to a message about what went wrong; closing it leads out of the game.</summary>
    public void ErrorOut(string message)
    {
        Log.Info("ErrorOut Called");
        resetButton.IsActive = true;
        LoadingStatusTextBox.Object.IsActive = false;
        if (Core.Game.Instance != null) UIMessageBox.OnClosed = logoutOnClose ??= LogoutOnce;
        UIMessageBox.ShowError(message);
        errorText.Text = message;
        errorText.Object.IsActive = true;
    }

    static void LogoutOnce()
    {
        UIMessageBox.OnClosed = null;
        Core.Game.Instance?.Logout();
    }

    [Bindable]
    public void ResetButtonPressed()
    {
        UIMessageBox.OnClosed = null;
        resetButton.IsActive = false;
        errorText.Object.IsActive = false;
        CharacterSelect.instance.OrNull()?.GoBack();
        if (Core.Game.Instance is { } game) game.Logout();
        else Object.Destroy();
    }

    protected override void OnDisabled()
    {
        ShowBar(true);
        StopRoutines();
        LoadingProgressMsg = "";
    }
}
