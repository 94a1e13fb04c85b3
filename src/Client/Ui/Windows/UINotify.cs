using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Short notices that need no answer; a new one replaces the present one.</summary>
public sealed class UINotify : Component
{
    const int DefaultTime = 3, Longest = 500;
    const float BelowWindows = 4, LongWait = 1.5f;

    public static int TimeOutOverride = -1;
    public static TextLabel? messageText;
    public static UINotify? Instance { get; private set; }

    public SceneObject? VisibleGameObject;

    readonly Queue<string> messageQueue = new();
    Routine? display;
    Vector2? upper;
    bool newParent;

    /// <summary>Shows a notice for some seconds, -1 for the usual three.</summary>
    /// <returns>Whether the notice can be shown.</returns>
    public static bool Show(string message, int timeout = -1)
    {
        if (Instance.OrNull() is not { IsRunning: true } strip) return false;
        TimeOutOverride = timeout;
        // Longer texts cannot be read in time, and servers may send any length.
        strip.messageQueue.Enqueue(message.Length > Longest ? message[..Longest] + "…" : message);
        strip.display?.Stop();
        strip.display = strip.Run(strip.Display());
        return true;
    }

    /// <summary>Changes the text of the notice that is shown, or shows it for a moment.</summary>
    /// <returns>Whether one was shown already.</returns>
    public static bool Update(string message)
    {
        bool isShown = Instance.OrNull() is { VisibleGameObject.IsActive: true } && messageText.IsAlive();
        if (isShown) messageText!.Text = message;
        else Show(message, 1);
        return isShown;
    }

    public static void ShowSuccess(string message, int timeout = -1)
    {
        if (Show(message, timeout)) AudioManager.Play("SFX_Success");
    }

    public static void ShowError(string message, int timeout = -1)
    {
        if (Show(message, timeout)) AudioManager.Play("SFX_Error");
    }

    /// <summary>Asks for patience when something takes long.</summary>
    public static IEnumerator<Wait> AskForPatience(Func<bool> isWaiting)
    {
        yield return Wait.Seconds(LongWait);
        if (isWaiting() && !UIManager.IsShown("Loader")) Show("One moment ...", (int)PendingRequests.Patience);
    }

    protected override void OnEnabled()
    {
        Instance = this;
        if (!messageText.IsAlive()) messageText = Object.GetBelow<TextLabel>(true);
        if (VisibleGameObject.IsAlive()) VisibleGameObject.IsActive = false;
        Hear(GameHold.Changed, EndBeforeTalk);
    }

    /// <summary>What it says about the world does not stay over a talk or a film that begins.</summary>
    void EndBeforeTalk(Held changed)
    {
        if ((changed & Held.Hud) == 0 || !GameHold.Has(Held.Hud)) return;
        display?.Stop();
        messageQueue.Clear();
        if (VisibleGameObject.IsAlive()) VisibleGameObject.IsActive = false;
    }

    protected override void OnUpdate()
    {
        if (!VisibleGameObject.IsAlive() || !VisibleGameObject.IsActive || Transform is not UiRect rect) return;
        // At the upper edge it would cover the title of a window.
        float edge = GameInput.Instance.OrNull()?.IsAnyWindowOrPanelOpen() == true ? 0 : 1;
        if (rect.AnchorMin.Y != edge)
        {
            upper ??= rect.Place;
            (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0.5f, edge), new(0.5f, edge), new(0.5f, edge));
            if (edge == 1) rect.Place = upper.Value;
        }
        if (edge == 0) rect.Place = new(0, BelowWindows + BelowNotices.HeightIn((UiRect)rect.Parent!));
    }

    /// <summary>Whether a notice is shown at the upper edge now.</summary>
    public static bool IsAtTop => AtTop != null;

    /// <summary>The notice that is shown at the upper edge now.</summary>
    internal static UiRect? AtTop =>
        Instance.OrNull() is { VisibleGameObject: { IsActive: true } shown, Transform: UiRect { AnchorMin.Y: 1 } }
            ? (UiRect)shown.Transform : null;

    IEnumerator<Wait> Display()
    {
        if (Landmarks.WindowList is { } windows)
        {
            if (!newParent) Transform.SetParent(windows.Transform);
            newParent = true;
            windows.Transform.Index = int.MaxValue;
        }
        while (messageQueue.TryDequeue(out string? next))
        {
            if (messageText.IsAlive()) messageText.Text = next;
            if (!VisibleGameObject.IsAlive()) continue;
            VisibleGameObject.IsActive = true;
            // While a map loads, nobody can read it.
            float left = TimeOutOverride == -1 ? DefaultTime : TimeOutOverride;
            for (; left > 0; left -= UILoader.Instance is { IsSeen: true } ? 0 : Clock.Delta) yield return Wait.NextFrame;
            TimeOutOverride = -1;
            VisibleGameObject.IsActive = false;
        }
        yield return Wait.NextFrame;
    }
}
