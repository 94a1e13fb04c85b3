using Everglow.Editing;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A row with a value: a field, a button that steps through its choices, or a list of choices.</summary>
public sealed class ValueComponent : NodeComponent
{
    /// <summary>A node shows a longer list as a summary.</summary>
    public const int MostChips = 6;
    const int LongestLine = 18;
    static readonly string[] noAndYes = ["false", "true"];

    readonly string first;
    /// <summary>As it was read. What staff do not change is written back just so.</summary>
    JToken? stored;

    internal ValueComponent(Node owner, NodeLayout layout) : base(owner, layout)
    {
        Options = Type == NodeComponentType.InputField ? [] : Kind == NodeReturnType.Boolean ? noAndYes : layout.Options;
        Value = first = Options.FirstOrDefault() ?? (Kind == NodeReturnType.String ? "" : IsCounted ? "1" : "0");
        IsNull = layout.AllowNulls && (Type == NodeComponentType.InputField || !string.IsNullOrEmpty(layout.Piece));
    }

    public string[] Options { get; }

    /// <summary>The value as staff see it. It is kept while the row is unset.</summary>
    public string Value { get; private set; }
    public bool IsNull { get; private set; }
    public string NullDisplay => Layout.NullDisplay is null or "" or "null" or "NULL" ? "not set" : Layout.NullDisplay;

    /// <summary>What the row says. Of a long list it names the beginning.</summary>
    public string Display
    {
        get
        {
            if (IsNull) return NullDisplay;
            return IsList && ListTokens is { Length: > MostChips } all ? $"{all[0]}, {all[1]} +{all.Length - 2}" : Value;
        }
    }

    public bool IsText => Type == NodeComponentType.InputField && Kind == NodeReturnType.String;
    public bool IsYesOrNo => Type == NodeComponentType.InputButton && Kind == NodeReturnType.Boolean;

    /// <summary>Whether the things in its list are shown one by one, which takes room.</summary>
    public bool HasChips(int most = MostChips) => IsList && ListTokens.Length > 0 && ListTokens.Length <= most;
    /// <summary>Whether its value stands below its label, over the whole width.</summary>
    public bool IsTall => IsText && !IsNull && (HasChips() || Display.Length > LongestLine || Display.Contains(','));
    public override float Height => !IsTall ? base.Height : ValueBox.Top + ValueBox.Bottom + ValueBox.HeightOf(this, Owner.Kind.Width - 26);

    /// <summary>Whether nobody has given it a value yet.</summary>
    public bool IsFresh => IsNull || Value == (Layout.AllowNulls ? "" : first);

    bool IsList => IsText && Layout.IsList;
    NodeReturnType Kind => Type == NodeComponentType.Dropdown ? NodeReturnType.String : Layout.ReturnType;

    /// <summary>Whether staff count from 1 what is stored from 0 on.</summary>
    bool IsCounted => Kind == NodeReturnType.Integer &&
        (Name.Equals("slot", StringComparison.OrdinalIgnoreCase) || Name.Equals("index", StringComparison.OrdinalIgnoreCase) ||
         Owner.isHeader && Name.Equals("value", StringComparison.OrdinalIgnoreCase));

    /// <returns>Whether the text makes sense here; else the old value stays.</returns>
    public bool SetValue(string text)
    {
        if (Understand(text) is not { } value || IsCounted && int.Parse(value) < 1) return false;
        if (!IsNull && value == Value) return true;
        (Value, IsNull, stored) = (value, false, null);
        Owner.NotifyValueChanged();
        return true;
    }

    public void SetNull(bool isNull)
    {
        if (IsNull == isNull) return;
        (IsNull, stored) = (isNull, null);
        Owner.NotifyValueChanged();
    }

    /// <summary>Unsets it if that is allowed, or gives it its last value back.</summary>
    public void ToggleNull()
    {
        if (IsNull || Layout.AllowNulls) SetNull(!IsNull);
    }

    /// <summary>Goes on to the next choice.</summary>
    public void Step()
    {
        if (Options.Length > 0) SetValue(Options[(Array.IndexOf(Options, Value) + 1) % Options.Length]);
    }

    public void ResetToFresh()
    {
        if (Layout.AllowNulls) SetNull(true);
        else SetValue(first);
    }

    /// <summary>The things in a list.</summary>
    public string[] ListTokens => IsNull ? [] : Split(Value);

    public static string[] Split(string list) => list.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    public void SetList(IEnumerable<string> tokens)
    {
        string text = string.Join(Value.Contains(", ") ? ", " : ",", tokens);
        if (text == "" && Layout.AllowNulls) SetNull(true);
        else SetValue(text);
    }

    string? Understand(string text)
    {
        if (Type != NodeComponentType.InputField)
            return Array.Find(Options, option => option.Equals(text, StringComparison.OrdinalIgnoreCase));
        int whole = 0;
        float number = 0;
        return Kind switch
        {
            NodeReturnType.Integer => FieldValue.Read(text, ref whole) ? whole.ToString() : null,
            NodeReturnType.Float => FieldValue.Read(text, ref number) ? FieldValue.Write(number) : null,
            _ => text,
        };
    }

    internal void Read(JToken? token)
    {
        stored = token;
        string? value = token is JValue { Value: { } plain } ? Understand(plain.ToString()!) : null;
        if (value == null && token is { Type: not JTokenType.Null })
            Log.Warning($"SkillForge: \"{Name}\" on {Owner.Name} cannot be {token.ToString(Formatting.None)}: not set, but kept");
        if (value != null && IsCounted) value = (int.Parse(value) + 1).ToString();
        (Value, IsNull) = (value ?? first, value == null);
    }

    internal override JToken? Write()
    {
        if (stored != null || IsNull) return stored;
        return Kind switch
        {
            NodeReturnType.Boolean => Value == "true",
            NodeReturnType.Integer => int.Parse(Value) - (IsCounted ? 1 : 0),
            NodeReturnType.Float => float.Parse(Value),
            _ => Value,
        };
    }
}
