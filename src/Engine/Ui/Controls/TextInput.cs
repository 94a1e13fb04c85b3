using System.Globalization;
using System.Numerics;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

public enum InputKind { Any, Integer, Decimal, Password }

/// <summary>One line; several lines where Enter ends the editing; or several lines where Enter inserts a line break.</summary>
public enum InputLines { Single, EnterEnds, EnterBreaks }

/// <summary>A field for typing text.</summary>
public sealed class TextInput : Control, IDrag, ISubmit
{
    const float Blink = 0.5f;

    static TextInput? editing, last, waiting;
    static SceneObject? box;
    static int lastFrame;
    static readonly Queue<KeyEvent> unread = new();

    readonly EditedText edited = new();
    readonly CaretMarks marks = new();
    TextLabel? label, placeholder;
    InputKind kind;
    string composing = "";
    Vector2 movedMin, movedMax, scroll;
    float column = float.NaN, restSince;

    /// <summary>The field that receives the keys of this frame, even if one of them has just ended the editing.</summary>
    public static TextInput? Active => editing ?? (lastFrame == Host.Current.Clock.Frame ? last.OrNull() : null);

    /// <summary>The field that has the keys again once the box before it has closed.</summary>
    public static TextInput? Waiting => waiting.OrNull();

    /// <summary>The label that shows the text.</summary>
    public TextLabel? Label
    {
        get => label;
        set
        {
            label = value;
            Show();
        }
    }

    /// <summary>Shown while the text is empty.</summary>
    public TextLabel? Placeholder
    {
        get => placeholder;
        set
        {
            placeholder = value;
            Show();
        }
    }

    /// <summary>Transparent uses the colour of the text.</summary>
    public Color CaretColor { get => marks.Color; set => marks.Color = value; }

    /// <summary>The visible area; the label moves inside it so that the caret stays visible.</summary>
    public UiRect? Viewport { get; set; }
    /// <summary>The maximum number of characters, in UTF-16 units; 0 is unlimited.</summary>
    public int Limit { get; set; }
    public InputLines Lines { get; set; }
    public bool ReadOnly { get; set; }
    /// <summary>Whether other code handles the keys and sets the text, such as the text line above a phone's keyboard.</summary>
    [CodeOnly] public bool KeysElsewhere { get; set; }
    /// <summary>Receives the text, the position and a typed character; returns the character to insert, or 0 for none.</summary>
    [CodeOnly] public Func<string, int, char, char>? Validator { get; set; }

    public InputKind Kind
    {
        get => kind;
        set
        {
            kind = value;
            Show();
        }
    }

    public string Text
    {
        get => edited.Value;
        set
        {
            if ((value ?? "") == edited.Value) return;
            SetSilently(value!);
            TellChanged();
        }
    }

    [CodeOnly] public int Caret
    {
        get => edited.Caret;
        set
        {
            edited.Caret = value;
            Show();
        }
    }

    /// <summary>The other end of the selection; equal to the caret if nothing is selected.</summary>
    [CodeOnly] public int Anchor
    {
        get => edited.Anchor;
        set
        {
            edited.Anchor = value;
            Show();
        }
    }

    public bool IsEditing => editing == this;
    /// <summary>While it is edited it is shown as selected, wherever the pointer is.</summary>
    public override ControlState State => IsEditing ? ControlState.Selected : base.State;
    /// <summary>Whether the last editing was ended by Escape.</summary>
    public bool WasCancelled { get; private set; }

    public Signal<string> Changed { get; } = new();
    /// <summary>Raised by Enter, before <see cref="Ended"/>.</summary>
    public Signal<string> Submitted { get; } = new();
    public Signal<string> Ended { get; } = new();

    internal static new void Join(Host host)
    {
        (editing, last, waiting, box, lastFrame) = (null, null, null, null, -1);
        unread.Clear();
        host.At(FrameStep.Input, ReadKeys);
        host.At(FrameStep.Layout, static () => editing?.Follow());
    }

    /// <summary>Keeps the keys from the fields behind a box while it is shown. Afterwards the one that had them goes on.</summary>
    public static void KeepKeysIn(SceneObject it)
    {
        box = it;
        if (editing is not { IsCovered: true } field) return;
        UiEvents.Selected = null;
        waiting = field;
    }

    bool IsCovered => box.OrNull() is { IsActiveInScene: true } it && !Transform.IsBelow(it.Transform);

    static void GoOn()
    {
        if (Waiting is not { IsCovered: false } field) return;
        waiting = null;
        if (UiEvents.Selected == null && field.Begin()) field.Show();
    }

    static void ReadKeys()
    {
        GoOn();
        var events = Devices.Keyboard.Events;
        for (int i = 0; i < events.Count; i++) unread.Enqueue(events[i]);
        while (unread.TryDequeue(out var typed))
        {
            if (editing is { KeysElsewhere: false }) editing.Read(typed);
            // These may lead to another field, which gets what follows in the next frame.
            if (typed.Kind != KeyEventKind.Down) continue;
            if (typed.Text == "tab" || editing == null && typed.Text is "enter" or "numpadEnter") break;
        }
    }

    /// <summary>Sets the text without raising <see cref="Changed"/>.</summary>
    public void SetSilently(string value)
    {
        edited.Set(value ?? "");
        Show();
    }

    /// <summary>Starts editing, with the whole text selected; behind a box, as soon as that has closed.</summary>
    public void Activate()
    {
        if (IsCovered && waiting == this) return;
        if (IsCovered) waiting = this;
        else if (IsEditing || !Begin()) return;
        edited.Select(0, edited.Value.Length);
        Show();
    }

    bool Begin()
    {
        if (IsEditing) return true;
        if (!IsUsable) return false;
        UiEvents.Selected = Object;
        editing?.Deactivate();
        editing = this;
        WasCancelled = false;
        Typing.Start((Transform as UiRect)?.AreaOnScreen() ?? default);
        return true;
    }

    /// <summary>Ends the editing and keeps the text.</summary>
    public void Deactivate()
    {
        if (!IsEditing) return;
        // A pointer's press elsewhere is no key of this field, so it does something at once.
        (editing, last, lastFrame) = (null, this, UiPointer.IsPressing ? -1 : Clock.Frame);
        composing = "";
        scroll = default;
        MoveLabel(default, default);
        Typing.Stop();
        Show();
        Ended.Raise(Text);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Show();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Deactivate();
    }

    public override void OnDeselect(PointerEvent e)
    {
        base.OnDeselect(e);
        Deactivate();
    }

    public void OnSubmit(PointerEvent e) => Activate();

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (e.Button != PointerButton.Left || !Begin()) return;
        int at = CharacterAt(e.Position);
        if (e.Clicks >= 2 && kind != InputKind.Password) edited.SelectWord(at);
        else edited.MoveTo(at, (Devices.Keyboard.Modifiers & Modifiers.Shift) != 0);
        Show();
    }

    public void OnDrag(PointerEvent e)
    {
        if (!IsEditing) return;
        edited.MoveTo(CharacterAt(e.Position), true);
        Show();
    }

    int CharacterAt(Vector2 screen)
    {
        if (label == null || !label.Rect.ScreenToLocal(screen, out var point)) return edited.Value.Length;
        return Math.Min(label.Layout.CharacterAt(point), edited.Value.Length);
    }

    /// <summary>Replaces the selection, as if the text was typed.</summary>
    public void Insert(string text)
    {
        if (kind != InputKind.Password && text != "")
        {
            text = Accents.Join(text);
            if (Accents.IsAccent(text[0]) && !edited.HasSelection) text = JoinBefore(text);
        }
        string taken = Check(text);
        if (taken.Length == 0) return;
        edited.Replace(taken);
        Edited();
    }

    /// <summary>Some keyboards send an accent after its letter, which it then replaces.</summary>
    string JoinBefore(string text)
    {
        int end = edited.Start, start = edited.Next(end, true, false);
        string both = Accents.Join(edited.Value[start..end] + text[0]);
        if (both.Length > end - start) return text;
        edited.Select(start, end);
        return both + text[1..];
    }

    /// <summary>Removes the characters that kind, limit and validator do not allow from typed or pasted text.</summary>
    string Check(string text)
    {
        string rest = edited.Value.Remove(edited.Start, edited.End - edited.Start);
        int start = edited.Start;
        var taken = new StringBuilder();
        text = text.ReplaceLineEndings("\n");
        // Whoever copies a whole line copies its end too.
        if (Lines == InputLines.Single) text = text.Trim('\n');
        int read = 0, signEnd = 0;
        foreach (var rune in text.EnumerateRunes())
        {
            // Characters that consist of several, such as many emoji, are inserted whole or not at all.
            if (read == signEnd) signEnd += StringInfo.GetNextTextElementLength(text, read);
            if (Limit > 0 && rest.Length + signEnd - read > Limit) break;
            read += rune.Utf16SequenceLength;
            string whole = rune.ToString();
            if (rune.Value == '\t' || rune.Value == '\n' && Lines == InputLines.Single) whole = " ";
            else if (rune.Value != '\n' && Rune.IsControl(rune)) continue;
            int before = taken.Length, at = start + before;
            foreach (char letter in whole)
            {
                char kept = Fits(rest, at, letter) ? letter : '\0';
                if (kept != 0 && Validator != null) kept = Validator(rest, at, kept);
                if (kept == 0) break;
                taken.Append(kept);
                rest = rest.Insert(at++, kept.ToString());
            }
            // Half a surrogate pair is not a character.
            if (taken.Length - before == whole.Length) continue;
            rest = rest.Remove(start + before, taken.Length - before);
            taken.Length = before;
        }
        return taken.ToString();
    }

    bool Fits(string text, int at, char letter)
    {
        if (kind is InputKind.Any or InputKind.Password) return true;
        if (at == 0 && text.StartsWith('-')) return false;
        return char.IsAsciiDigit(letter) || letter == '-' && at == 0 || letter == '.' && kind == InputKind.Decimal && !text.Contains('.');
    }

    void Edited()
    {
        Show();
        TellChanged();
    }

    void TellChanged()
    {
        if (IsCreated) Changed.Raise(Text);
    }

    void Read(in KeyEvent typed)
    {
        if (typed.Kind == KeyEventKind.Down) Press(typed);
        else if (ReadOnly) return;
        else if (typed.Kind == KeyEventKind.Text)
        {
            if (composing.Length > 0)
            {
                composing = "";
                Show();                          // none of it may be allowed
            }
            Insert(typed.Text);
        }
        else
        {
            composing = typed.Text;
            Show();
        }
    }

    void Press(in KeyEvent key)
    {
        bool shift = (key.Modifiers & Modifiers.Shift) != 0, ctrl = (key.Modifiers & (Modifiers.Ctrl | Modifiers.Alt)) == Modifiers.Ctrl;
        // While an input method composes text, these keys belong to it.
        if (composing.Length > 0)
        {
            Devices.Keyboard[key.Text].Take();
            return;
        }
        if (key.Text is not ("upArrow" or "downArrow")) column = float.NaN;
        switch (key.Text)
        {
            case "enter" or "numpadEnter":
                Enter(shift, key.IsRepeat);
                return;
            case "escape":
                WasCancelled = true;
                Devices.Keyboard[Key.Escape].Take();
                Deactivate();
                return;
            case "leftArrow" or "rightArrow":
                MoveSideways(key.Text == "leftArrow", shift, ctrl);
                break;
            case "upArrow" or "downArrow" when Lines != InputLines.Single:
                MoveToLine(key.Text == "upArrow" ? -1 : 1, shift);
                break;
            case "home":
                edited.MoveTo(ctrl ? 0 : LineEdge(true), shift);
                break;
            case "end":
                edited.MoveTo(ctrl ? edited.Value.Length : LineEdge(false), shift);
                break;
            case "backspace" or "delete" when !ReadOnly:
                Delete(key.Text == "backspace", ctrl);
                return;
            default:
                if (ctrl) Command(key.Command);
                return;
        }
        Show();
    }

    void Command(char letter)
    {
        switch (letter)
        {
            case 'a':
                edited.Select(0, edited.Value.Length);
                Show();
                break;
            case 'c' or 'x' when edited.HasSelection && kind != InputKind.Password:
                Desktop.Clipboard = edited.Selected;
                if (letter == 'x' && !ReadOnly) Delete(true, false);
                break;
            case 'v' when !ReadOnly:
                Insert(Desktop.Clipboard);
                break;
        }
    }

    void Enter(bool shift, bool isRepeat)
    {
        if (shift) return;
        if (Lines == InputLines.EnterBreaks)
        {
            if (!ReadOnly) Insert("\n");
            return;
        }
        if (isRepeat) return;
        Submitted.Raise(Text);
        Deactivate();
    }

    void Delete(bool back, bool word)
    {
        if (!edited.HasSelection) edited.Caret = edited.Next(edited.Caret, back, word && kind != InputKind.Password);
        if (!edited.HasSelection) return;
        edited.Replace("");
        Edited();
    }

    void MoveSideways(bool left, bool shift, bool ctrl)
    {
        bool isWord = ctrl && kind != InputKind.Password, back = label is { Layout.RunsBack: true } ? !left : left;
        if (edited.HasSelection && !shift && !ctrl) edited.MoveTo(back ? edited.Start : edited.End, false);
        else if (!isWord && label is { Layout: { IsMixed: true, LineCount: > 0 } layout }) edited.MoveTo(Beside(layout, left, back), shift);
        else edited.MoveTo(edited.Next(edited.Caret, back, isWord), shift);
    }

    /// <summary>The next place on that side of the caret, which need not be the next one in the text where some of it runs back.</summary>
    int Beside(TextLayout layout, bool left, bool back)
    {
        int line = layout.LineOf(edited.Caret), after = line + (back ? -1 : 1), found = -1;
        int end = Math.Min(line + 1 < layout.Lines.Length ? layout.Lines[line + 1].First - 1 : int.MaxValue, edited.Value.Length);
        float from = layout.PlaceOf(line, edited.Caret), nearest = float.PositiveInfinity;
        for (int place = layout.Lines[line].First; ; place = edited.Next(place, false, false))
        {
            float way = (layout.PlaceOf(line, place) - from) * (left ? -1 : 1);
            if (way > 0.01f && way < nearest) (found, nearest) = (place, way);
            if (place >= end) break;
        }
        if (found >= 0) return found;
        if (after < 0 || after >= layout.Lines.Length) return edited.Caret;
        return back ? layout.Lines[after].End : layout.Lines[after].First;
    }

    void MoveToLine(int by, bool shift)
    {
        if (label == null) return;
        var layout = label.Layout;
        int line = layout.LineOf(edited.Caret) + by;
        if (line < 0 || line >= layout.Lines.Length)
        {
            edited.MoveTo(by < 0 ? 0 : edited.Value.Length, shift);
            return;
        }
        if (float.IsNaN(column)) column = layout.CaretAt(edited.Caret).X;
        edited.MoveTo(layout.CharacterAt(new(column, layout.Lines[line].Box.Center.Y)), shift);
    }

    int LineEdge(bool start)
    {
        // A text of signs that nobody sees has no lines.
        if (Lines == InputLines.Single || label is not { Layout: { LineCount: > 0 } layout }) return start ? 0 : edited.Value.Length;
        var line = layout.Lines[layout.LineOf(edited.Caret)];
        return start ? line.First : Math.Min(line.End, edited.Value.Length);
    }

    void Show()
    {
        restSince = Clock.Unscaled;
        bool isEmpty = edited.Value.Length == 0 && composing.Length == 0;
        if (placeholder.IsAlive()) placeholder.Enabled = isEmpty;
        if (!label.IsAlive()) return;
        // An invisible character keeps the height of the line, and with it the caret's position.
        string shown = isEmpty ? "\u200B" : kind == InputKind.Password ? new('•', edited.Value.Length) : edited.Value;
        int caret = edited.Caret;
        label.Rich = false;
        if (Lines == InputLines.Single) label.Wrap = false;
        if (composing.Length > 0) shown = shown.Insert(caret, kind == InputKind.Password ? new('•', composing.Length) : composing);
        label.Text = shown;
        label.Marks = IsEditing ? marks : null;
        (marks.From, marks.To) = composing.Length > 0 ? (0, 0) : (edited.Start, edited.End);
        (marks.ComposedFrom, marks.ComposedTo, marks.Caret) = (caret, caret + composing.Length, caret + composing.Length);
    }

    // The label is as large as the whole text and moves behind the viewport.
    void Follow()
    {
        marks.ShowsCaret = !ReadOnly && (Clock.Unscaled - restSince) % (2 * Blink) < Blink;
        if (!label.IsAlive() || Viewport == null) return;
        var layout = label.Layout;
        if (layout.Lines.Length == 0) return;
        var room = label.Rect.Size - (movedMax - movedMin);
        var bounds = layout.Bounds;
        float thick = layout.FontSize / 7;
        var over = Vector2.Max(Vector2.Zero, bounds.Size + new Vector2(thick, 0) - room);
        if (Lines == InputLines.Single) over.Y = 0;
        else over.X = 0;
        var line = layout.Lines[layout.LineOf(marks.Caret)];
        float x = layout.CaretAt(marks.Caret).X - line.Box.X, top = bounds.Y + bounds.Height - line.Box.Y - line.Box.Height;
        scroll = new(Reach(scroll.X, x, thick, room.X), Reach(scroll.Y, top, line.Box.Height, room.Y));
        scroll = Vector2.Min(scroll, over);
        MoveLabel(new(-scroll.X, scroll.Y - over.Y), new(over.X - scroll.X, scroll.Y));
    }

    /// <summary>Scrolls just far enough to show a part. Of one that is larger than the room, the beginning.</summary>
    static float Reach(float scroll, float from, float size, float room)
    {
        float most = Math.Max(0, from);
        return Math.Clamp(scroll, Math.Clamp(from + size - room, 0, most), most);
    }

    void MoveLabel(Vector2 min, Vector2 max)
    {
        if (!label.IsAlive() || min == movedMin && max == movedMax) return;
        label.Rect.OffsetMin += min - movedMin;
        label.Rect.OffsetMax += max - movedMax;
        (movedMin, movedMax) = (min, max);
    }
}
