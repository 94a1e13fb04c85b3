using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Goes to the nearest button in a direction.</summary>
public sealed partial class UIGamepadNav
{
    readonly List<Control> candidates = [];
    /// <summary>The open list, which gets the keys, and the control to return to.</summary>
    (ComboBox List, Control? From)? picking;

    /// <summary>
    /// Asked first where a direction leads from a control. Null leaves it to the distances, the control itself stays selected.
    /// </summary>
    [CodeOnly] public Func<Control, Vector2, Control?>? Guide { get; set; }
    /// <summary>Which of the tabs is open. Whoever opens one in another way says so.</summary>
    [CodeOnly] public int OpenTab { get; set; }
    /// <summary>The highlighted control of a window laid out in two dimensions.</summary>
    public Control? SpatialSelection { get; private set; }
    public bool SpatialSelectionValid => IsSelectable(SpatialSelection);

    void RunSpatial(GameInput input)
    {
        FollowList();
        int tab = !useBumpers || tabButtons.Length == 0 ? 0 : input.UITabPrevPressedThisFrame() ? -1
            : input.UITabNextPressedThisFrame() ? 1 : 0;
        if (tab != 0)
        {
            CycleTab(tab);
            return;
        }
        var way = Direction(input);
        if (way != Vector2.Zero) MoveSpatial(way);
        if (!suppressSubmit && SpatialSelectionValid && input.UISubmitPressedThisFrame()) Press(SpatialSelection);
    }

    Vector2 Direction(GameInput input) =>
        input.UIListUpPressedThisFrame() ? Vector2.UnitY
        : input.UIStickDownPressedThisFrame() || dpadInSpatial && input.UIListDownPressedThisFrame() ? -Vector2.UnitY
        : input.UIFocusLeftPressedThisFrame() || dpadInSpatial && input.UINavigateLeftPressedThisFrame() ? -Vector2.UnitX
        : input.UIFocusRightPressedThisFrame() || dpadInSpatial && input.UINavigateRightPressedThisFrame() ? Vector2.UnitX
        : Vector2.Zero;

    void GatherCandidates()
    {
        candidates.Clear();
        if (picking is { } it) it.List.Object.GetAllBelow(candidates);
        else if (buttons.Length == 0) Object.GetAllBelow(candidates);
        else candidates.AddRange(buttons!);
        candidates.RemoveAll(control => !IsSelectable(control) || control is ScrollBar || control == picking?.List
            || picking == null && !reachesFields && control is not Button);
    }

    /// <summary>The chosen line of a list, else a button rather than a field, where typing would begin.</summary>
    Control? FirstCandidate =>
        candidates.Find(static it => it is Toggle { IsOn: true } or Button) ?? candidates.FirstOrDefault();

    /// <summary>Goes to the chosen line of a list that has opened, and back once it has closed.</summary>
    void FollowList()
    {
        var list = ComboBox.Opened?.Object.GetAbove<UIGamepadNav>() == this ? ComboBox.Opened : null;
        if (list == picking?.List) return;
        var from = picking == null ? SpatialSelection : picking.Value.From;
        picking = list == null ? null : (list, from);
        GatherCandidates();
        SetSpatial(list == null ? from.OrNull() : FirstCandidate);
    }

    // Buttons have different pivots, so their centres are compared.
    internal static Vector2 Middle(Control button) =>
        button.Transform is UiRect rect ? rect.ToWorld(rect.Area.Center) : button.Transform.ToWorld(default);

    void MoveSpatial(Vector2 way)
    {
        GatherCandidates();
        // A locked button leads on, too.
        var best = SpatialSelection is { IsRunning: true } from ? Next(from, way) : FirstCandidate;
        if (best == null)
        {
            UIScreenKeys.ScrollOn(Object, way);
            return;
        }
        (SpatialSelection as TextInput)?.Deactivate();
        SetSpatial(best);
    }

    Control? Next(Control from, Vector2 way) => Guide?.Invoke(from, way) ?? Linked(from, way) ?? Nearest(candidates, from, way);

    /// <summary>The control that a template or a window has set as the next one in a direction, if it can be used now.</summary>
    internal static Control? Linked(Control from, Vector2 way)
    {
        var linked = way.Y > 0 ? from.Up : way.Y < 0 ? from.Down : way.X < 0 ? from.Left : from.Right;
        return linked is { IsUsable: true } ? linked : null;
    }

    /// <summary>The nearest control in a direction, or null.</summary>
    internal static T? Nearest<T>(List<T> candidates, T current, Vector2 way) where T : Control
    {
        var from = Middle(current);
        T? best = null;
        float lowest = float.PositiveInfinity;
        foreach (var control in candidates)
        {
            if (control == current) continue;
            var off = Middle(control) - from;
            float along = Vector2.Dot(way, off), score = along + 2 * MathF.Abs(way.Y * off.X - way.X * off.Y);
            if (along > 0.001f && score < lowest) (best, lowest) = (control, score);
        }
        return best;
    }

    void SetSpatial(Control? next)
    {
        Tell(SpatialSelection, false);
        SpatialSelection = next;
        if (next == null) return;
        next.Object.GetAbove<ScrollView>()?.Reveal(next.Transform as UiRect);
        Tell(next, true);
    }

    protected override void OnLateUpdate()
    {
        if (!ring.IsAlive()) return;
        ring.Object.IsActive = GameInput.LeadsWindows && SpatialSelectionValid;
        if (ring.Object.IsActive) UIScreenKeys.Surround(ring, SpatialSelection!);
    }

    static void Tell(Control? button, bool on)
    {
        if (!button.IsAlive()) return;
        Highlight(button, on);
        button.Object.GetAbove<IUINavHighlight>()?.SetNavHighlighted(on);
    }

    void CycleTab(int by)
    {
        int to = Math.Clamp(OpenTab + by, 0, tabButtons.Length - 1);
        if (to == OpenTab || !tabButtons[to].IsAlive()) return;
        OpenTab = to;
        Press(tabButtons[to]);
        SetSpatial(tabButtons[to]);
    }
}
