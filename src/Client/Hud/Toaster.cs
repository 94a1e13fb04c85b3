/*
 * Makes notices from a template on a canvas of its own. Both Toast methods go the same way: Spawn
 * ensures the canvas and creates the notice, Setup fills it, and SlideIn moves it into
 * contentHolder. The canvas is built on first use and shared by later notices. If the template or
 * its component is missing, a warning is logged and nothing appears.
 */
using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Short notices that slide in at the top, the newest first, wherever the player is.</summary>
public static class Toaster
{
    const string Template = "UI/ToastPrefab";
    const float DefaultDuration = 4;

    static SceneObject? canvas;
    static UiRect? contentHolder;

    /// <param name="duration">In seconds; 0 for the usual four.</param>
    public static void Toast(string message, float duration = 0)
    {
        if (Spawn() is not { } toast) return;
        toast.Setup(message, Long(duration));
        toast.SlideIn(contentHolder!);
    }

    /// <summary>Asks something that the player may leave unanswered.</summary>
    public static void Toast(string message, string? confirm, string? cancel, Action? onConfirm, float duration = 0)
    {
        if (Spawn() is not { } toast) return;
        toast.Setup(message, confirm, cancel, onConfirm, Long(duration));
        toast.SlideIn(contentHolder!);
    }

    /// <summary>
    /// Negative durations get the usual length too.
    /// </summary>
    static float Long(float duration) => duration <= 0 ? DefaultDuration : duration;

    static Toast? Spawn()
    {
        EnsureCanvas();
        if (Library.Load<Template>(Template) is not { } template)
        {
            Log.Warning($"Toaster: Resources/{Template} is missing.");
            return null;
        }
        // Made under the canvas and not in the stack, so that it joins the layout only in SlideIn,
        // once it is filled.
        var made = template.Instantiate(canvas!.Transform);
        if (made.Get<Toast>() is { } toast) return toast;
        Log.Warning("Toaster: ToastPrefab has no Toast component.");
        // Without its component nothing would ever time it out, so it is removed here.
        made.Destroy();
        return null;
    }

    static void EnsureCanvas()
    {
        // The static fields can outlast the objects they point to, so both are tested; if either
        // is gone, the rest is thrown away and all is built anew.
        if (canvas.IsAlive() && contentHolder.IsAlive()) return;
        canvas?.Destroy();
        canvas = new SceneObject("ToasterCanvas") { Layer = Layers.Find("UI") };
        Scenes.Keep(canvas);
        var ground = canvas.Add<Canvas>();
        (ground.Mode, ground.SortingLayer, ground.Order) = (CanvasMode.Overlay, "UI", 32767);
        var scaler = canvas.Add<CanvasScaler>();
        (scaler.Reference, scaler.Match) = (new(1920, 1080), 0.5f);
        var holder = new SceneObject("ToastContentHolder", canvas.Transform) { Layer = canvas.Layer };
        // Has to come before ToastStack, which casts its Transform to UiRect. The stretched
        // anchors let the offsets set there act as margins.
        contentHolder = (UiRect)holder.Add(typeof(UiRect));
        (contentHolder.AnchorMin, contentHolder.AnchorMax) = (default, Vector2.One);
        holder.Add<ToastStack>();
        // The group takes care of the widths; the height of a notice comes from its own FitHeight.
        var stack = holder.Add<VerticalGroup>();
        (stack.Align, stack.Spacing, stack.SizeWidth, stack.ExpandWidth) = (Engine.Text.Align.Top, 10, true, true);
    }
}
