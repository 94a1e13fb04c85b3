using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

/// <summary>Changes the values of a graph where they stand: one text field and one list, which come to the value.</summary>
[RunOrder(50)]                                     // after the nodes that it follows
public sealed class SfEditors : Component
{
    const float LetterWidth = 6.9f, NarrowestList = 110, WidestList = 280;

    public NodeGraph graph = null!;
    [Required] public TextInput input = null!;
    [Required] public ComboBox list = null!;

    static readonly Vector2 textSize = new(180, 0), longSize = new(180, 62);

    Node? owner;
    UiRect? box;
    Vector2 least;
    string before = "";
    Action<string>? commit;
    Action<int>? choose;
    /// <summary>The value that Tab leads to, and what shows it.</summary>
    (ValueComponent Row, SceneObject Around)? next;

    public bool IsEditingText => input.IsEditing;
    public bool IsPicking => list.IsOpen;

    UiRect Place => (UiRect)Transform;

    protected override void OnCreated()
    {
        graph.Editors = this;
        graph.HoldHistoryWhile(() => IsEditingText || IsPicking);
        graph.Exporting.Add(CommitText);
        input.Ended.Add(OnEndEdit);
        list.Changed.Add(index => choose?.Invoke(index));
    }

    /// <summary>Takes over what is being typed.</summary>
    public void CommitText() => input.Deactivate();

    /// <summary>Lets staff change a value.</summary>
    /// <param name="at">The box that shows it.</param>
    /// <param name="isLong">Whether the box has room for several lines.</param>
    public void BeginEdit(ValueComponent row, UiRect at, bool isLong)
    {
        graph.Reveal(row.Owner, at);
        if (row is InputField field)
        {
            BeginText(row.Owner, at, row.IsNull ? "" : row.Value, text => row.SetValue(text),
                isLong ? Align.TopLeft : Align.Right, isLong ? longSize : field.IsText ? textSize : default,
                field.IsText ? null : OnValidateInput);
            return;
        }
        string[] options = row.Layout.AllowNulls || row.IsNull ? [row.NullDisplay, .. row.Options] : row.Options;
        int first = options.Length - row.Options.Length;
        BeginPick(at, options, row.IsNull ? 0 : first + Array.IndexOf(row.Options, row.Value), index =>
        {
            if (index < first) row.SetNull(true);
            else row.SetValue(row.Options[index - first]);
        });
    }

    /// <summary>Lets pass what can stand in a number. Whether it is one shows at the end: "2,5" must not become 25.</summary>
    static char OnValidateInput(string text, int at, char letter) =>
        char.IsAsciiDigit(letter) || letter is '-' or '.' or ',' ? letter : '\0';

    /// <summary>Opens the text field over a box.</summary>
    /// <param name="commit">Gets the text if it was changed, and not given up with Escape.</param>
    /// <param name="least">The field is at least this large.</param>
    public void BeginText(
        Node owner, UiRect box, string text, Action<string> commit, Align align, Vector2 least,
        Func<string, int, char, char>? validator = null)
    {
        CommitText();
        (this.owner, this.box, this.least, this.commit, before) = (owner, box, least, commit, text);
        input.Object.IsActive = true;
        input.Validator = validator;
        input.Lines = align == Align.TopLeft ? InputLines.EnterEnds : InputLines.Single;
        (input.Label!.Align, input.Label.Wrap) = (align, align == Align.TopLeft);
        input.SetSilently(text);
        Follow();
        input.Activate();
    }

    void OnEndEdit(string text)
    {
        var done = commit;
        (owner, box, commit) = (null, null, null);
        input.Object.IsActive = false;
        if (!input.WasCancelled && text != before) done?.Invoke(text);
    }

    /// <summary>Opens the list below a box.</summary>
    /// <param name="choose">Gets the index of another choice.</param>
    public void BeginPick(UiRect box, IReadOnlyList<string> items, int selected, Action<int> choose)
    {
        if (items.Count == 0) return;
        this.choose = null;
        list.SetOptions(items);
        list.SetSilently(selected);
        this.choose = choose;
        var (from, to) = (Place.ToLocal(box.ToWorld(box.Area.Min)), Place.ToLocal(box.ToWorld(box.Area.Max)));
        float zoom = SfScaledRoot.ReadableZoom(Object);
        var size = (to - from) / zoom;
        float width = MathF.Max(MathF.Max(size.X, NarrowestList), items.Max(static item => item.Length) * LetterWidth + 28);
        var rect = (UiRect)list.Transform;
        (rect.Place, rect.Scale, rect.SizeDelta) = (to, new(zoom), new(MathF.Min(width, WidestList), size.Y));
        list.Open();
    }

    protected override void OnUpdate()
    {
        if (IsEditingText && InputManager.KeyPressedThisFrame(Key.Tab)) Step(InputManager.ShiftHeld ? -1 : 1);
        else if (next != null) EditNext();
    }

    void EditNext()
    {
        var (row, around) = next!.Value;
        next = null;
        if (BoxesBelow(around).Find(it => it.Row == row) is { } there) BeginEdit(row, (UiRect)there.Transform, there.IsLong);
    }

    static List<ValueCell> BoxesBelow(SceneObject it)
    {
        var boxes = new List<ValueCell>();
        it.GetAllBelow(boxes);
        return boxes;
    }

    /// <summary>Goes on to the next value of the node that can be typed. Its box may have moved by the next frame.</summary>
    void Step(int by)
    {
        if (box?.Object.GetAbove<ValueCell>() is not { } from) return;
        var around = (from.Object.GetAbove<TemplateNode>() ?? (Component?)from.Object.GetAbove<SkillForgeInspector>() ?? from).Object;
        var boxes = BoxesBelow(around);
        var rows = from.Row.Owner.Rows.OfType<ValueComponent>()
            .Where(row => row is InputField && boxes.Exists(it => it.Row == row)).ToList();
        next = (rows[(rows.IndexOf(from.Row) + by + rows.Count) % rows.Count], around);
        CommitText();
    }

    protected override void OnLateUpdate()
    {
        if (box == null) return;
        if (owner is { IsAlive: false }) commit = null;
        if (commit == null || !box.IsAlive() || !box.Object.IsActiveInScene || !IsInView(box)) CommitText();
        else Follow();
    }

    /// <summary>Whether nobody has scrolled a box away. The text field is not clipped with it.</summary>
    static bool IsInView(UiRect box)
    {
        if (box.Object.GetAbove<RectMask>()?.Transform is not UiRect view) return true;
        return view.Area.Overlaps(Rect.FromCorners(view.ToLocal(box.ToWorld(box.Area.Min)), view.ToLocal(box.ToWorld(box.Area.Max))));
    }

    /// <summary>Puts the text field over its box: from there it grows down, and to the side where the text ends.</summary>
    void Follow()
    {
        var rect = (UiRect)input.Transform;
        float side = input.Label!.Align == Align.Left ? 0 : 1;
        rect.Pivot = new(side, 1);
        rect.Scale = new(box!.WorldScale.X / Place.WorldScale.X);
        rect.Place = Place.ToLocal(box.ToWorld(new(side == 0 ? box.Area.Min.X : box.Area.Max.X, box.Area.Max.Y)));
        rect.SizeDelta = Vector2.Max(box.Size, least);
    }
}
