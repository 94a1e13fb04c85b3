using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

/// <summary>One option of a combo box.</summary>
[ForArchives]
public sealed class ComboOption
{
    public string Text = "";
    public Sprite? Sprite;

    public ComboOption() { }
    public ComboOption(string text, Sprite? sprite = null) => (Text, Sprite) = (text, sprite);
}

/// <summary>Shows the selected option and opens a list of all options.</summary>
[ForArchives]
public class ComboBox : Control, IPointerClick, ISubmit
{
    const int ListOrder = 32767, BlockerOrder = 32766;
    int value;
    bool isRead;
    SceneObject? open, blocker;

    public List<ComboOption> Options = [];
    public Signal<int> Changed { get; } = new();
    public TextLabel? Caption { get; set; }
    public Image? Icon { get; set; }
    /// <summary>Shown while no option is selected.</summary>
    public string Placeholder { get; set; } = "";
    /// <summary>An inactive child that contains one row as a model: a toggle with a label.</summary>
    public SceneObject? List { get; set; }
    public bool IsOpen => open.IsAlive();
    /// <summary>The combo box whose list is open, or null.</summary>
    public static ComboBox? Opened { get => field is { IsOpen: true } box ? box : null; private set; }

    /// <summary>The index of the selected option; -1 for none.</summary>
    public int Value
    {
        get => value;
        set
        {
            // A template may set the options after the value.
            int to = IsCreated || isRead ? Math.Clamp(value, -1, Options.Count - 1) : value;
            if (to == this.value) return;
            this.value = to;
            Show();
            Changed.Raise(to);
        }
    }

    public void SetSilently(int to)
    {
        value = Math.Clamp(to, -1, Options.Count - 1);
        Show();
    }

    /// <summary>Replaces the options and updates the caption.</summary>
    public void SetOptions(IEnumerable<string> texts)
    {
        Options = [.. texts.Select(text => new ComboOption(text))];
        SetSilently(value);
    }

    protected internal override void OnFieldsRead()
    {
        isRead = true;
        Show();
    }

    /// <summary>Writes the selected option into the caption.</summary>
    public void Show()
    {
        var option = value >= 0 && value < Options.Count ? Options[value] : null;
        if (Caption.IsAlive()) Caption.Text = option?.Text ?? Placeholder;
        if (!Icon.IsAlive()) return;
        Icon.Sprite = option?.Sprite;
        Icon.Enabled = option?.Sprite != null;
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (e.Button == PointerButton.Left && IsUsable) Open();
    }

    public virtual void OnSubmit(PointerEvent e)
    {
        if (IsUsable) Open();
    }

    [Bindable]
    public virtual void Open()
    {
        if (IsOpen || !List.IsAlive() || ((UiRect)Transform).RootCanvas is not { } root) return;
        blocker = MakeBlocker(root);
        open = List.Clone(List.Transform.Parent);
        open.Name = "Dropdown List";
        Opened = this;
        var canvas = open.Add<Canvas>();
        (canvas.OwnOrder, canvas.SortingLayer, canvas.Order) = (true, root.SortingLayer, Math.Max(ListOrder, root.Order + 2));
        var list = (UiRect)open.Transform;
        var selected = FillRows(list);
        Settle(list, root);
        list.Object.GetBelow<ScrollView>()?.Reveal(selected);
    }

    SceneObject MakeBlocker(Canvas root)
    {
        var it = new SceneObject("Blocker", root.Transform);
        var rect = it.Add<UiRect>();
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        var canvas = it.Add<Canvas>();
        (canvas.OwnOrder, canvas.SortingLayer, canvas.Order) = (true, root.SortingLayer, Math.Max(BlockerOrder, root.Order + 1));
        it.Add<Image>().Color = Color.Clear;
        var button = it.Add<Button>();
        button.Look = ControlLook.Triggers;
        button.Clicked.Add(Close);
        return it;
    }

    /// <returns>The row of the selected option.</returns>
    UiRect? FillRows(UiRect list)
    {
        if (list.Object.GetBelow<Toggle>(true) is not { } model)
        {
            Log.Error($"{Object.Path}: the list of this box has no row to copy");
            return null;
        }
        UiRect? selected = null;
        for (int i = 0; i < Options.Count; i++)
        {
            var row = model.Object.Clone(model.Transform.Parent);
            row.Name = $"Item {i}: {Options[i].Text}";
            var toggle = row.Get<Toggle>()!;
            toggle.SetSilently(i == value);
            if (i == value) selected = row.Transform as UiRect;
            if (row.GetBelow<TextLabel>(true) is { } label) label.Text = Options[i].Text;
            if (Options[i].Text == "" && Options[i].Sprite == null) MakeRoom(toggle);
            int choice = i;
            toggle.Changed.Add(_ => Pick(choice));
        }
        model.Object.DestroyNow();
        return selected;
    }

    /// <summary>An empty option only separates the ones around it.</summary>
    static void MakeRoom(Toggle row)
    {
        row.Interactable = false;
        if (row.Object.Get<LayoutElement>() is { } size) size.PreferredHeight = 0;
    }

    void Pick(int choice)
    {
        Close();
        Value = choice;
    }

    /// <summary>Makes the list as high as its rows, up to its original height; it opens upwards if there is no room below.</summary>
    static void Settle(UiRect list, Canvas root)
    {
        Layout.Now(list);
        var view = list.Object.GetBelow<ScrollView>();
        if (view?.Content is { } content)
        {
            float around = list.Size.Y - view.View.Size.Y;
            list.SetSize(1, MathF.Min(list.Size.Y, content.Size.Y + around));
        }
        Span<Vector3> corners = stackalloc Vector3[4];
        list.Corners(corners);
        if (root.Rect.ToLocal(new(corners[0].X, corners[0].Y)).Y >= root.Rect.Area.Y) return;
        var (min, max, pivot) = (list.AnchorMin, list.AnchorMax, list.Pivot);
        (min.Y, max.Y, pivot.Y) = (1 - min.Y, 1 - max.Y, 1 - pivot.Y);
        (list.AnchorMin, list.AnchorMax, list.Pivot) = (min, max, pivot);
        list.Place = list.Place with { Y = -list.Place.Y };
    }

    [Bindable]
    public virtual void Close()
    {
        open?.Destroy();
        blocker?.Destroy();
        if (open.IsAlive()) open.IsActive = false;
        if (blocker.IsAlive()) blocker.IsActive = false;
        (open, blocker) = (null, null);
    }

    protected override void OnDisabled() => Close();
}
