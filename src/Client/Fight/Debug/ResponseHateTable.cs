/*
 * Hands received hate tables to HateOverlay; with on set to false all panels are cleared and mons
 * is ignored.
 */
using System.ComponentModel;

namespace Everglow.Fight;

public sealed class ResponseHateTable : Response
{
    [DefaultValue(true)] public bool on = true;
    public List<HateMon>? mons;

    public ResponseHateTable() => Cmd = "hateTable";

    public override void Execute() => HateOverlay.Apply(this);
}

/// <summary>One entry of a monster's hate table.</summary>
public sealed class HateMon
{
    public string? ts;
    /// <summary>
    /// Equals the i of the row to be highlighted.
    /// </summary>
    public int tgt;
    public List<HateRow>? rows;
}

public sealed class HateRow
{
    public int i;
    public string? n;
    public int t;
    public bool f;
}
