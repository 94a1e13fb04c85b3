using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>
/// Shows any number of entries in a scroll view with as many rows as fit: a row that leaves at one end is reused at the other.
/// </summary>
[LooksOnly]
public sealed class RowList : Component, IRectChanged
{
    /// <summary>Extra rows beyond each edge, so that there is always a next one to select.</summary>
    const int Spare = 1;

    static readonly List<RowList> running = [];

    /// <summary>The template of a row, which sets the height. A button on it presses the row.</summary>
    /// <remarks>Without one, keys are left to a <see cref="UIGamepadNav"/> over what the rows hold.</remarks>
    [Required] public Template row = null!;
    /// <summary>The part of a row that is shown while it is selected.</summary>
    public string mark = "Selected";
    /// <summary>The text field whose arrow keys and Enter steer the list; by default any of the window that has no other list.</summary>
    public TextInput? search;

    readonly List<Row> rows = [];
    Source? source;
    HeldRepeat up, down;
    float height, step;
    int selected = -1;
    /// <summary>Whether a row is a button itself.</summary>
    bool isPressable;

    sealed class Row(SceneObject it, SceneObject? mark)
    {
        public readonly SceneObject Object = it;
        public readonly UiRect Rect = (UiRect)it.Transform;
        public readonly SceneObject? Mark = mark;
        public int Index = -1;
    }

    /// <summary>Raised with the index of a row that was clicked, or chosen with keys or a controller.</summary>
    public Signal<int> Pressed { get; } = new();

    public int Count => source?.Count ?? 0;

    /// <summary>Takes the keys from other lists.</summary>
    public void Lead()
    {
        if (running.Remove(this)) running.Add(this);
    }

    /// <summary>The selected row, or -1. The selection stays with its entry when the entries change.</summary>
    public int Selected
    {
        get => selected;
        set
        {
            selected = value >= 0 && value < Count ? value : -1;
            source?.Keep(selected);
            foreach (var row in rows) ShowMark(row);
        }
    }

    ScrollView View => field ??= Object.Get<ScrollView>()!;
    UiRect Content => View.Content!;
    float Seen => (View.Viewport.OrNull() ?? (UiRect)Transform).Size.Y;
    float Hidden => MathF.Max(0, Content.Size.Y - Seen);
    float Top => (1 - View.Position.Y) * Hidden;

    /// <summary>Shows other entries, or the same ones after a change. The scroll position is kept.</summary>
    /// <param name="things">All of them, in order.</param>
    /// <param name="fill">Writes an entry into a row, which may have shown another one before.</param>
    /// <param name="isSame">Whether two records are the same entry, for a server that sends new records.</param>
    public void Show<T>(IReadOnlyList<T> things, Action<SceneObject, T> fill, Func<T, T, bool>? isSame = null)
    {
        var next = new Source<T>(things, fill, isSame ?? EqualityComparer<T>.Default.Equals);
        selected = next.Find(source);
        source = next;
        if (rows.Count == 0) Measure();
        Content.SetSize(1, MathF.Max(0, Count * step - (step - height)));
        View.Position = View.Position;               // a shorter list may end above the visible part
        foreach (var row in rows) row.Index = -1;
        PlaceRows();
    }

    /// <summary>Reads the height of a row, and disables the components that would lay out all rows.</summary>
    void Measure()
    {
        AddRow();
        height = step = rows[0].Rect.Size.Y;
        isPressable = rows[0].Object.Get<Button>() != null;
        if (Content.Object.Get<SizeFitter>() is { } fitter) fitter.Enabled = false;
        if (Content.Object.Get<VerticalGroup>() is not { } group) return;
        group.Enabled = false;
        step += group.Spacing;
    }

    void AddRow()
    {
        var it = row.Instantiate(Content);
        var made = new Row(it, it.FindDeep(mark));
        (made.Rect.AnchorMin, made.Rect.AnchorMax) = (new(0, 1), new(1, 1));
        (made.Rect.SizeDelta, made.Rect.Place) = (new(0, made.Rect.Size.Y), default);
        it.Get<Button>()?.Clicked.Add(() => Press(made.Index));
        rows.Add(made);
    }

    void PlaceRows()
    {
        int needed = Math.Min(Count, (int)MathF.Ceiling(Seen / step) + 1 + 2 * Spare);
        while (rows.Count < needed) AddRow();
        int first = Math.Clamp((int)(Top / step) - Spare, 0, Math.Max(0, Count - rows.Count));
        for (int i = first; i < first + rows.Count; i++) Put(rows[i % rows.Count], i);
    }

    void Put(Row row, int index)
    {
        if (row.Index == index) return;
        row.Index = index;
        if (row.Object.IsActive != index < Count) row.Object.IsActive = index < Count;
        if (index >= Count) return;
        if (UiEvents.Selected == row.Object) UiEvents.Selected = null;
        row.Rect.Place = row.Rect.Place with { Y = -index * step - height * (1 - row.Rect.Pivot.Y) };
        source!.Fill(row.Object, index);
        ShowMark(row);
    }

    void ShowMark(Row row)
    {
        if (row.Mark is { } mark && mark.IsActive != (row.Index == selected)) mark.IsActive = row.Index == selected;
    }

    /// <summary>Scrolls just far enough to show the whole row.</summary>
    public void ScrollTo(int index)
    {
        if (Count == 0 || Hidden <= 0) return;
        float top = Top, upper = Math.Clamp(index, 0, Count - 1) * step, to = MathF.Max(upper + height - Seen, MathF.Min(top, upper));
        if (Num.Near(to, top)) return;
        View.Position = View.Position with { Y = 1 - to / Hidden };
        PlaceRows();
    }

    /// <summary>The object that shows an entry now, or null if it is not visible.</summary>
    public SceneObject? RowOf(int index)
    {
        foreach (var row in rows)
            if (row.Index == index && index < Count) return row.Object;
        return null;
    }

    /// <summary>Same as a click on the row.</summary>
    public void Press(int index)
    {
        Lead();
        Selected = index;
        if (selected >= 0) Pressed.Raise(selected);
    }

    /// <summary>Moves the selection and scrolls to it; moving up from the first row clears it.</summary>
    public void Walk(int by)
    {
        Selected = Math.Min(selected + by, Count - 1);
        if (selected >= 0) ScrollTo(selected);
    }

    void IRectChanged.OnRectChanged()
    {
        if (rows.Count > 0) PlaceRows();
    }

    protected override void OnEnabled()
    {
        running.Add(this);
        Hear(View.Scrolled, PlaceRows);
    }

    protected override void OnDisabled() => running.Remove(this);

    bool HearsTyping => TextInput.Active is not { } typed || search == typed
        || search == null && !running.Exists(static list => list.search == TextInput.Active);

    protected override void OnUpdate()
    {
        // Of several lists, the one opened or used last gets the keys.
        if (running.FindLast(static list => list.Count > 0 && list.HearsTyping) != this || !isPressable) return;
        if (Object.GetAbove<UIWindow>() is not { } window) return;
        if (GameInput.Instance is not { Ready: true } input || UIManager.IsDialogOpen) return;
        // A form over its window has them first.
        if (UIDefaultButton.Active?.Object.GetAbove<UIWindow>() is { } form && form.Transform.Index > window.Transform.Index) return;
        bool isTyping = TextInput.Active is { } field && field.Object.GetAbove<UIWindow>() == window;
        up.Tick(isTyping && Devices.Keyboard[Key.UpArrow].IsDown, Clock.Unscaled, input.listRepeatDelay, input.listRepeatInterval);
        down.Tick(isTyping && Devices.Keyboard[Key.DownArrow].IsDown, Clock.Unscaled, input.listRepeatDelay, input.listRepeatInterval);
        bool isLed = input.IsUIMapActive && UIGamepadNav.FocusedWindowNav == null;
        if (isLed && input.UIListDownRepeatThisFrame() || isTyping && InputManager.KeyPressedThisFrame(Key.DownArrow) || down.IsStep)
            Walk(1);
        else if (isLed && input.UIListUpRepeatThisFrame() || isTyping && InputManager.KeyPressedThisFrame(Key.UpArrow) || up.IsStep)
            Walk(-1);
        else if (isLed && input.UISubmitPressedThisFrame() || isTyping && InputManager.KeyPressedThisFrame(Key.Enter))
        {
            if (selected < 0) Walk(1);
            else if (RowOf(selected)?.Get<Button>() is { IsUsable: true } row) UIGamepadNav.Press(row);
            else Press(selected);
        }
    }

    abstract class Source
    {
        public abstract int Count { get; }
        public abstract void Fill(SceneObject row, int index);
        /// <summary>Remembers the entry itself, since its index may change.</summary>
        public abstract void Keep(int index);
    }

    sealed class Source<T>(IReadOnlyList<T> things, Action<SceneObject, T> fill, Func<T, T, bool> isSame) : Source
    {
        (bool Is, T? Thing) kept;

        public override int Count => things.Count;
        public override void Fill(SceneObject row, int index) => fill(row, things[index]);
        public override void Keep(int index) => kept = index < 0 ? default : (true, things[index]);

        /// <summary>Looks up the entry that was remembered before.</summary>
        /// <returns>Its present index, or -1.</returns>
        public int Find(Source? before)
        {
            if (before is not Source<T> { kept: { Is: true } old }) return -1;
            for (int i = 0; i < things.Count; i++)
            {
                if (!isSame(old.Thing!, things[i])) continue;
                Keep(i);
                return i;
            }
            return -1;
        }
    }
}
