using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Options;

/// <summary>Lets a controller move through the options by the position of the controls, and change their values.</summary>
public sealed partial class UIOptionsGamepadNav : PagedWindow
{
    public ScrollView? scrollRect;
    /// <summary>The control that is highlighted first.</summary>
    public SceneObject? defaultSelection;
    /// <summary>The parent of the tabs.</summary>
    public Transform? categoryMenuRoot;
    /// <summary>Drawn around the highlighted control, since the hover state of most is hard to see.</summary>
    public UiRect? ring;

    readonly List<Control> candidates = [];
    Control? current, lastCategory;
    UIGamepadNav? suspendedFocusNav;
    bool highlightSuspended;

    public static new UIOptionsGamepadNav? Active => PagedWindow.Active as UIOptionsGamepadNav;
    public SceneObject? CurrentSelection => current.OrNull()?.Object;

    protected override void OnEnabled()
    {
        PagedWindow.Active = this;
        categoryMenuRoot ??= defaultSelection.OrNull()?.Transform.Parent;
        scrollRect ??= Object.GetBelow<ScrollView>(true);
        if (GameInput.Instance is { IsUIMapActive: true } && UIGamepadNav.FocusedWindowNav is { } window)
        {
            suspendedFocusNav = window;
            UIGamepadNav.ClearFocus(window);
        }
        Run(FirstHighlight());
    }

    IEnumerator<Wait> FirstHighlight()
    {
        yield return Wait.NextFrame;
        if (!GameInput.LeadsWindows) yield break;
        Gather();
        if (First is { } first) SetCurrent(first);
    }

    protected override void OnDisabled()
    {
        RevertPreview();
        UIGamepadNav.Highlight(current, false);
        (current, highlightSuspended) = (null, false);
        if (suspendedFocusNav.IsAlive()) UIGamepadNav.SetFocus(suspendedFocusNav);
        suspendedFocusNav = null;
        if (PagedWindow.Active == this) PagedWindow.Active = null;
    }

    protected override void OnUpdate()
    {
        if (KeyBindings.IsListening) return;
        // Before the game starts there is no player to control.
        if (Game.Instance == null && GameInput.LeadsWindows && !UIManager.IsDialogOpen) GameInput.Instance?.KeepUIMap();
        if (GameInput.Instance is not { Ready: true, IsUIMapActive: true } input || UIManager.IsDialogOpen
            || UIGamepadNav.FocusedWindowNav != null)
        {
            if (highlightSuspended) return;
            RevertPreview();
            UIGamepadNav.Highlight(current, false);
            highlightSuspended = true;
            return;
        }
        if (highlightSuspended)
        {
            highlightSuspended = false;
            if (IsUsable(current)) UIGamepadNav.Highlight(current, true);
        }
        if (!GameInput.LeadsWindows && current == null) return;        // a mouse needs no highlight
        if (!IsUsable(current))
        {
            Gather();
            // The press that brings the highlight back does not move it yet.
            if (First is { } first) SetCurrent(first);
        }
        else RunKeys(input);
    }

    protected override void OnLateUpdate()
    {
        if (!ring.IsAlive()) return;
        ring.Object.IsActive = !highlightSuspended && GameInput.LeadsWindows && IsUsable(current);
        if (ring.Object.IsActive) UIScreenKeys.Surround(ring, current!);
    }

    void RunKeys(GameInput input)
    {
        int page = input.UITabPrevPressedThisFrame() ? -1 : input.UITabNextPressedThisFrame() ? 1 : 0;
        if (page != 0)
        {
            TurnPage(page);
            return;
        }
        bool left = input.UIFocusLeftPressedThisFrame() || input.UINavigateLeftPressedThisFrame();
        bool right = input.UIFocusRightPressedThisFrame() || input.UINavigateRightPressedThisFrame();
        if ((left || right) && IsAdjustable(current!)) Adjust(left ? -1 : 1);
        else if (left) MoveSpatial(-Vector2.UnitX);
        else if (right) MoveSpatial(Vector2.UnitX);
        if (input.UIListUpPressedThisFrame()) MoveSpatial(Vector2.UnitY);
        else if (input.UIListDownPressedThisFrame()) MoveSpatial(-Vector2.UnitY);
        if (input.UISubmitPressedThisFrame()) Submit();
    }

    void TurnPage(int by)
    {
        if (!categoryMenuRoot.IsAlive()) return;
        var tabs = new List<OptionsTabDefaultFocus>();
        categoryMenuRoot.Object.GetAllBelow(tabs);
        int open = tabs.FindIndex(static tab => tab.defaultControl is { IsActive: true });
        if (tabs.ElementAtOrDefault(open + by)?.Object.Get<Button>() is not { } next) return;
        SetCurrent(next);
        Submit();
    }

    static bool IsUsable(Control? control) => control.IsAlive() && control is { Interactable: true, Object.IsActiveInScene: true };

    /// <summary>Where the highlight begins: the first tab, if it can be used.</summary>
    Control? First => defaultSelection.OrNull()?.GetBelow<Control>(true) is { } control && IsUsable(control) ? control
        : candidates.Count > 0 ? candidates[0] : null;

    void Gather()
    {
        candidates.Clear();
        Object.GetAllBelow(candidates);
        for (int i = candidates.Count - 1; i >= 0; i--)
            if (candidates[i] is ScrollBar || !IsUsable(candidates[i]) || IsPartOfAnother(candidates[i])) candidates.RemoveAt(i);
    }

    /// <summary>Whether it is one of the arrows of a control that is highlighted as a whole.</summary>
    static bool IsPartOfAnother(Control control) =>
        control.Object.GetAbove<IOptionAdjustable>() is Component whole && whole.Object != control.Object;

    void SetCurrent(Control next)
    {
        RevertPreview();
        UIGamepadNav.Highlight(current, false);
        current = next;
        UIGamepadNav.Highlight(next, true);
        if (IsCategory(next)) lastCategory = next;
        (next.Object.GetAbove<ScrollView>() ?? scrollRect.OrNull())?.Reveal(next.Transform as UiRect);
    }

    bool IsCategory(Control control) => categoryMenuRoot.IsAlive() && control.Transform.IsBelow(categoryMenuRoot.Transform);

    void MoveSpatial(Vector2 way)
    {
        Gather();
        if (candidates.Count == 0) return;
        if (!IsUsable(current))
        {
            SetCurrent(candidates[0]);
            return;
        }
        // Left of a page are its tabs, right of it nothing; the window's cross would be the nearest.
        if (way.X != 0 && current!.Object.GetAbove<ScrollView>() != null)
        {
            if (way.X < 0 && IsUsable(lastCategory)) SetCurrent(lastCategory!);
            return;
        }
        if ((NextRow(way) ?? UIGamepadNav.Nearest(candidates, current!, way)) is { } next) SetCurrent(next);
    }

    /// <summary>A page is a list: up and down follow its order, wherever the controls are in their rows.</summary>
    Control? NextRow(Vector2 way)
    {
        if (way.Y == 0) return null;
        if (IsCategory(current!))
            return way.Y < 0 ? candidates.Find(static control => control.Object.GetAbove<ScrollView>() != null) : null;
        if (current!.Object.GetAbove<ScrollView>() is not { } page) return null;
        float height = current.Transform.WorldPosition.Y;
        int step = way.Y < 0 ? 1 : -1;
        for (int i = candidates.IndexOf(current) + step; i >= 0 && i < candidates.Count
            && candidates[i].Object.GetAbove<ScrollView>() == page; i += step)
            if (!Num.Near(candidates[i].Transform.WorldPosition.Y, height)) return candidates[i];
        return way.Y > 0 && IsUsable(lastCategory) ? lastCategory : null;
    }

    /// <summary>Highlights the control on an object or below it, if the player uses a controller.</summary>
    public void FocusIfGamepad(SceneObject? it)
    {
        if (GameInput.LeadsWindows && it.OrNull()?.GetBelow<Control>(true) is { } control && IsUsable(control)) SetCurrent(control);
    }

    public void Focus(SceneObject? it)
    {
        if (it.OrNull()?.GetBelow<Control>(true) is { } control) SetCurrent(control);
    }

    /// <summary>Goes back from a page to its tab.</summary>
    /// <returns>Whether it did, so that the window stays open.</returns>
    public override bool TryStepBackToCategories()
    {
        if (!IsRunning || !LastUsedInputDevice.IsGamepad || !IsUsable(current) || !categoryMenuRoot.IsAlive() || IsCategory(current!))
            return false;
        if (!IsUsable(lastCategory)) Gather();
        if ((IsUsable(lastCategory) ? lastCategory : First) is not { } target) return false;
        SetCurrent(target);
        return true;
    }
}
