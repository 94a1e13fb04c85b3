using Everglow.Engine.Ui;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>A row with a value.</summary>
public abstract class ValueComponent : NodeComponent
{
    readonly string fresh;
    /// <summary>As it was read. What staff do not change is written back just so.</summary>
    JToken? stored;

    /// <param name="fresh">The value in a new node.</param>
    private protected ValueComponent(Node owner, NodeLayout layout, string[] options, string? fresh) : base(owner, layout)
    {
        Options = options;
        Value = this.fresh = fresh ?? "";
    }

    /// <summary>All values that it can have, unless they are typed.</summary>
    public string[] Options { get; }

    /// <summary>The value as staff see it. It is kept while the row is unset.</summary>
    public string Value { get; private set; }
    public bool IsNull { get; private set; }
    public string NullDisplay => Layout.NullDisplay is null or "" or "null" or "NULL" ? "not set" : Layout.NullDisplay;

    /// <summary>What the row says.</summary>
    public virtual string Display => IsNull ? NullDisplay : Value;
    /// <summary>Whether its value stands below its label, over the whole width.</summary>
    public virtual bool IsLong => false;

    /// <summary>Whether nobody has given it a value yet.</summary>
    public bool IsFresh => IsNull || Value == (Layout.AllowNulls ? "" : fresh);

    /// <summary>Does what a click on its value means.</summary>
    public abstract void OnCellClick(ValueCell box, PointerButton button);

    /// <returns>Whether the text makes sense here; else the old value stays.</returns>
    public bool SetValue(string text)
    {
        if (Understand(text) is not { } value) return false;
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
    private protected void OnRightClick()
    {
        if (IsNull || Layout.AllowNulls) SetNull(!IsNull);
    }

    /// <summary>Unsets it if that is allowed.</summary>
    internal void MarkFresh() => IsNull = Layout.AllowNulls;

    public void ResetToFresh()
    {
        if (Layout.AllowNulls) SetNull(true);
        else SetValue(fresh);
    }

    /// <returns>The text as the row shows it, or null if it makes no sense.</returns>
    private protected virtual string? Understand(string text) =>
        Array.Find(Options, option => option.Equals(text, StringComparison.OrdinalIgnoreCase));

    /// <summary>Understands a value of a record.</summary>
    private protected virtual string? FromStored(string text) => Understand(text);
    private protected virtual JToken? ToStored() => Options.Length > 0 ? Value : null;

    internal void Read(JToken? token)
    {
        stored = token;
        string? value = token is JValue { Value: { } plain } ? FromStored(plain.ToString()!) : null;
        if (value == null && token is { Type: not JTokenType.Null })
            Log.Warning($"SkillForge: \"{Name}\" on {Owner.Name} cannot be {token.ToString(Formatting.None)}: not set, but kept");
        (Value, IsNull) = (value ?? fresh, value == null);
    }

    internal override JToken? Write() => stored != null || IsNull ? stored : ToStored();
}
