using Everglow.Editing;
using Everglow.Engine.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A number or a text that staff type. A text can be a list.</summary>
public sealed class InputField : ValueComponent
{
    /// <summary>A node shows a longer list as a summary.</summary>
    public const int MaxChips = 6;
    const int LongChars = 18;

    /// <summary>What stands between the things in its list.</summary>
    string separator = ",";

    internal InputField(Node owner, NodeLayout layout) : base(owner, layout, [], FreshValue(owner, layout)) => MarkFresh();

    static string FreshValue(Node owner, NodeLayout layout) =>
        layout.ReturnType == NodeReturnType.String ? "" : IsCounted(owner, layout) ? "1" : "0";

    /// <summary>Whether staff count from 1 what is stored from 0 on.</summary>
    static bool IsCounted(Node owner, NodeLayout layout) => layout.ReturnType == NodeReturnType.Integer &&
        (layout.Name.ToLowerInvariant() is "slot" or "index" || owner.isHeader && layout.Name.ToLowerInvariant() is "value");

    public bool IsText => Layout.ReturnType == NodeReturnType.String;
    public bool IsList => IsText && Layout.IsList;

    public override bool IsLong => IsText && !IsNull && (HasChips() || Display.Length > LongChars || Display.Contains(','));
    public override float Height => !IsLong ? base.Height
        : ValueCell.Top + ValueCell.Bottom + ValueCell.HeightOf(this, Owner.Kind.InnerWidth - 2 * ValueRowView.Padding);

    /// <summary>What the row says. Of a long list it names the beginning.</summary>
    public override string Display =>
        IsList && ListTokens is { Length: > MaxChips } all ? $"{all[0]}, {all[1]} +{all.Length - 2}" : base.Display;

    public override void OnCellClick(ValueCell box, PointerButton button)
    {
        if (button == PointerButton.Left) Owner.Graph.Editors?.BeginEdit(this, (UiRect)box.Transform, box.IsLong);
        else if (button == PointerButton.Right) OnRightClick();
    }

    /// <summary>The things in a list.</summary>
    public string[] ListTokens => IsNull ? [] : Split(Value);

    public static string[] Split(string list) => list.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    /// <summary>Whether the things in its list are shown one by one, which takes room.</summary>
    public bool HasChips(int most = MaxChips) => IsList && ListTokens.Length > 0 && ListTokens.Length <= most;

    /// <summary>Puts things in the place of one, or behind the last.</summary>
    public void Replace(int index, params ReadOnlySpan<string> by)
    {
        string[] tokens = ListTokens;
        SetList([.. tokens.AsSpan(0, index), .. by, .. tokens.AsSpan(Math.Min(index + 1, tokens.Length))]);
    }

    public void RemoveToken(int index) => Replace(index);

    public void SetList(IReadOnlyList<string> tokens)
    {
        if (Value.Contains(',')) separator = Value.Contains(", ") ? ", " : ",";
        if (tokens.Count == 0 && Layout.AllowNulls) SetNull(true);
        else SetValue(string.Join(separator, tokens));
    }

    private protected override string? Understand(string text)
    {
        if (IsText) return text;
        float number = 0;
        if (Layout.ReturnType == NodeReturnType.Float) return FieldValue.Read(text, ref number) ? FieldValue.Write(number) : null;
        int whole = 0;
        return FieldValue.Read(text, ref whole) && (whole > 0 || !IsCounted(Owner, Layout)) ? $"{whole}" : null;
    }

    private protected override string? FromStored(string text)
    {
        int whole = 0;
        return !IsCounted(Owner, Layout) ? Understand(text) : FieldValue.Read(text, ref whole) ? $"{whole + 1}" : null;
    }

    private protected override JToken? ToStored() => Layout.ReturnType switch
    {
        NodeReturnType.Integer => int.Parse(Value) - (IsCounted(Owner, Layout) ? 1 : 0),
        NodeReturnType.Float => float.Parse(Value),
        _ => Value,
    };
}
