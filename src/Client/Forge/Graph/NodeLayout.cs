namespace Everglow.Forge;

/// <summary>What a row of a node is. The server knows them by number.</summary>
public enum NodeComponentType { InputButton, InputField, Label, Helper, Conditional, Activator, BranchOutput, System, Dropdown, Pool }

public enum NodeReturnType { String, Float, Integer, Boolean }

/// <summary>A field or a plug of a kind of node, as the server describes it.</summary>
public sealed class NodeLayout
{
    public string Name = "";
    /// <summary>Shown in place of the name.</summary>
    public string? NameOverride;
    public NodeComponentType ComponentType;
    public NodeReturnType ReturnType;
    public string? Tooltip;
    /// <summary>Whether staff may leave it unset.</summary>
    public bool AllowNulls;
    public string[] Options = [];
    /// <summary>Shown while it is unset.</summary>
    public string? NullDisplay;
    public string? Color;
    /// <summary>The row with a yes or no that shows this one.</summary>
    public string? ShowIf;
    public string? Family;
    public string? Description;
    public string? Example;
    /// <summary>The guides that belong to the node.</summary>
    public string? Guide;
    /// <summary>What may be plugged in, in the words of <see cref="SocketFit"/>.</summary>
    public string[] Accepts = [];
    /// <summary>The optional piece of the node that it belongs to.</summary>
    public string? Piece;
    public bool IsList;
    /// <summary>The descriptions of all pieces of the node.</summary>
    public Dictionary<string, string> Pieces = [];

    public string Label => NameOverride ?? Name;
    public bool IsYesOrNo => this is { ComponentType: NodeComponentType.InputButton, ReturnType: NodeReturnType.Boolean };
}
