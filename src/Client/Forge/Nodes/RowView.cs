namespace Everglow.Forge;

/// <summary>Shows a row of a node.</summary>
public abstract class RowView : Component
{
    /// <summary>The template that it was made from, so that it can show other rows of this kind.</summary>
    internal string TemplateName = "";

    public abstract void Show(NodeComponent row);
}
