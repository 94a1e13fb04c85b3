using Everglow.Engine.Ui;

namespace Everglow.Editing;

/// <summary>What the fields of a property take.</summary>
public enum PropertyKind { Number, Whole, Colour, Text }

/// <summary>One property of what is edited, in a row of UI/Tools: its values, and a way back once they have changed.</summary>
/// <remarks>A value that makes no sense is none: the field shows the old one again.</remarks>
public sealed class PropertyRow : Component
{
    static readonly Color chosen = Color.Parse("#00FF00");

    public PropertyKind kind;
    /// <summary>Whether each typed letter counts, and not only the finished text.</summary>
    public bool live;
    /// <summary>One for each value, such as x and y.</summary>
    public List<TextInput> fields = [];
    /// <summary>Sets the first value too.</summary>
    public Slider? slider;
    /// <summary>Buttons of which one holds; its place is the value.</summary>
    public List<Button> choices = [];
    /// <summary>Shows the value as a colour.</summary>
    public Image? swatch;
    /// <summary>Brings the usual values back, and is shown while there are others.</summary>
    public Button? reset;
    /// <summary>Opens a list of the values, and says which one holds.</summary>
    public Button? pick;

    string[] values = [], usual = [];
    /// <summary>The values before somebody began to type, where each letter counts.</summary>
    string[]? before;

    /// <summary>Raised when staff have set another value.</summary>
    public Signal Edited { get; } = new();

    public string Text => this[0];
    public string this[int index] => index < values.Length ? values[index] : "";
    public float Number(int index = 0)
    {
        float value = 0;
        FieldValue.Read(this[index], ref value);
        return value;
    }

    public int Whole
    {
        get
        {
            int value = (int)Number();             // too coarse for large numbers
            FieldValue.Read(Text, ref value);
            return value;
        }
    }

    /// <summary>Shows what is stored. A field in which somebody types keeps its text.</summary>
    public void Show(params string[] stored)
    {
        values = [.. stored.Select(value => Read(value) ?? value)];
        for (int i = 0; i < fields.Count; i++)
            if (!fields[i].IsEditing) fields[i].SetSilently(this[i]);
        if (slider != null) slider.SetSilently(Number());
        if (pick != null) pick.Text = Text;
        for (int i = 0; i < choices.Count; i++)
            if ((choices[i].Object.Find("Sign") ?? choices[i].Object.Find("Mark"))?.Get<Image>() is { } sign)
                sign.Color = i == Whole ? chosen : Color.White;
        var color = Color.White;
        if (swatch != null && FieldValue.Read(Text, ref color)) swatch.Color = color;
        ShowReset();
    }

    /// <summary>Says what the values are unless somebody has changed them.</summary>
    public void SetUsual(params string[] usual)
    {
        this.usual = usual;
        ShowReset();
    }

    void ShowReset()
    {
        if (reset != null) reset.Object.IsActive = usual.Length > 0 && !usual.SequenceEqual(values);
    }

    protected override void OnCreated()
    {
        for (int i = 0; i < fields.Count; i++)
        {
            int index = i;
            fields[i].Ended.Add(text => End(index, text));
            if (live) fields[i].Changed.Add(text =>
            {
                if (fields[index].IsEditing) before ??= values;
                Edit(index, text);
            });
        }
        for (int i = 0; i < choices.Count; i++)
        {
            string value = $"{i}";
            choices[i].Clicked.Add(() => Edit(0, value));
        }
        slider?.Changed.Add(value => Edit(0, FieldValue.Write(MathF.Round(value, 3))));
        reset?.Clicked.Add(() => Change(usual));
    }

    /// <summary>Takes what was typed, unless Escape has taken it back.</summary>
    void End(int index, string text)
    {
        if (fields[index].WasCancelled) Change(before ?? values);
        else Edit(index, text);
        before = null;
    }

    void Edit(int index, string text)
    {
        string[] now = new string[Math.Max(fields.Count, 1)];
        for (int i = 0; i < now.Length; i++) now[i] = i == index ? Read(text) ?? this[i] : this[i];
        Change(now);
    }

    void Change(string[] now)
    {
        bool isNew = !now.SequenceEqual(values);
        Show(now);
        if (isNew) Edited.Raise();
    }

    /// <returns>The value as it is stored, or null.</returns>
    string? Read(string text)
    {
        double number = 0;
        int whole = 0;
        var color = Color.White;
        return kind switch
        {
            PropertyKind.Text => text,
            PropertyKind.Colour => !FieldValue.Read(text, ref color) ? null : color.A < 1 ? color.ToString()[1..] : FieldValue.Write(color),
            PropertyKind.Whole => FieldValue.Read(text, ref whole) ? $"{whole}" : null,
            _ => FieldValue.Read(text, ref number) ? FieldValue.Write(number) : null,
        };
    }
}
