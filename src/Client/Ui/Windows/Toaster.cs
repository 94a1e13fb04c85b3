using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Shows short notices that slide in, the newest on top, and close by themselves. They also work outside of the game.</summary>
public static class Toaster
{
    const string prefabPath = "UI/ToastPrefab";
    const float defaultDuration = 4, slideInDuration = 0.65f;
    const float contentMarginSide = 120, contentMarginUp = 40, contentSpacing = 10;
    /// <summary>How far below its position a toast is drawn.</summary>
    const float Hang = 124;
    const float BelowWindows = 4;

    static UiRect? contentHolder;

    /// <param name="message">May have tags.</param>
    /// <param name="duration">In seconds; 0 for the usual time.</param>
    public static void Toast(string message, float duration = 0)
    {
        if (Spawn() is not { } toast) return;
        toast.Setup(message, Time(duration));
        AnimateIn(toast);
    }

    /// <summary>Asks a question without interrupting the player. No answer in time counts as no.</summary>
    public static void Toast(string message, string confirm, string cancel, Action? onConfirm, float duration = 0)
    {
        if (Spawn() is not { } toast) return;
        toast.Setup(message, confirm, cancel, onConfirm, Time(duration));
        AnimateIn(toast);
    }

    static float Time(float duration) => duration > 0 ? duration : defaultDuration;

    static Toast? Spawn()
    {
        var holder = EnsureCanvas();
        if (Library.Load<Template>(prefabPath)?.Instantiate(holder) is not { } made)
        {
            Log.Warning("Toaster: Resources/UI/ToastPrefab is missing.");
            return null;
        }
        if (made.Get<Toast>() is { } toast) return toast;
        Log.Warning("Toaster: ToastPrefab has no Toast component.");
        made.Destroy();
        return null;
    }

    static UiRect EnsureCanvas()
    {
        if (contentHolder.IsAlive()) return contentHolder;
        var canvas = new SceneObject("ToasterCanvas") { Layer = Layers.Find("UI") };
        canvas.Add<UiRect>();
        var scaler = canvas.Add<CanvasScaler>();
        (scaler.Reference, scaler.Match) = (new(1920, 1080), 0.5f);
        var ground = canvas.Add<Canvas>();
        (ground.Mode, ground.Order) = (CanvasMode.Overlay, 32767);
        canvas.Add<Foremost>();
        Scenes.Keep(canvas);
        contentHolder = new SceneObject("ToastContentHolder", canvas.Transform).Add<UiRect>();
        (contentHolder.AnchorMin, contentHolder.AnchorMax) = (Vector2.Zero, Vector2.One);
        contentHolder.OffsetMin = new(contentMarginSide, contentMarginUp);
        contentHolder.OffsetMax = new(-contentMarginSide, -contentMarginUp);
        var stack = contentHolder.Object.Add<VerticalGroup>();
        (stack.Align, stack.Spacing, stack.SizeWidth, stack.ExpandWidth) = (Engine.Text.Align.Top, contentSpacing, true, true);
        return contentHolder;
    }

    /// <summary>Toasts move down for the game's notices, and to the lower edge while a window is open.</summary>
    internal static void MakeRoom()
    {
        if (!contentHolder.IsAlive() || contentHolder.Object.Get<VerticalGroup>() is not { } stack) return;
        bool isBelow = GameInput.Instance.OrNull()?.IsAnyWindowOrPanelOpen() == true;
        float up = contentMarginUp;
        if (UINotify.AtTop is { } notice && contentHolder.Parent is UiRect screen
            && screen.ScreenToLocal(notice.AreaOnScreen().Min, out var low))
            up = screen.Area.Max.Y - low.Y + contentSpacing - Hang;
        float down = isBelow ? BelowWindows + Hang : contentMarginUp;
        stack.Align = isBelow ? Engine.Text.Align.Bottom : Engine.Text.Align.Top;
        if (contentHolder.OffsetMax.Y != -up) contentHolder.OffsetMax = contentHolder.OffsetMax with { Y = -up };
        if (contentHolder.OffsetMin.Y != down) contentHolder.OffsetMin = contentHolder.OffsetMin with { Y = down };
    }

    static void AnimateIn(Toast toast)
    {
        MakeRoom();
        var (rect, holder) = ((UiRect)toast.Transform, contentHolder!);
        rect.Index = 0;
        Layout.Now(holder);
        toast.FitToContent();
        Layout.Now(holder);
        var group = toast.Object.Get<CanvasGroup>() ?? toast.Object.Add<CanvasGroup>();
        group.Interactable = false;
        // The stack may move it up or down meanwhile, so only its visible part slides in.
        float way = -(holder.Size.X + 2 * contentMarginSide + rect.Size.X) / 2;
        toast.Shift(way);
        var slide = Tween.To(() => way, toast.Shift, 0, slideInDuration).Ease(Ease.OutElastic).Unscaled().Bind(toast);
        slide.Completed.Add(() => group.Interactable = true);
    }
}
