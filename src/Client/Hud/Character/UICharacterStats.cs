using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Hud;

/// <summary>All stats of the player whose sheet is open, as numbers.</summary>
public sealed class UICharacterStats : Component
{
    static readonly (string Name, Func<TotalStats, float> Of)[] Totals =
    [
        ("Hit", static sta => sta.thi), ("Haste", static sta => sta.tha), ("Evasion", static sta => sta.tdo),
        ("Mana cost", static sta => sta.cmc), ("Critical", static sta => sta.tcr), ("Critical damage", static sta => sta.scm),
        ("All damage", static sta => sta.cao), ("All taken", static sta => sta.cai), ("Physical", static sta => sta.cpo),
        ("Physical taken", static sta => sta.cpi), ("Magic", static sta => sta.cmo), ("Magic taken", static sta => sta.cmi),
        ("Over time", static sta => sta.cdo), ("Over time taken", static sta => sta.cdi), ("Healing", static sta => sta.cho),
        ("Healing taken", static sta => sta.chi),
    ];

    /// <summary>Numbers and marks of the primary stats, in the order of <see cref="Stats.Primary"/>.</summary>
    [Required] public TextLabel[] primary = [];
    [Required] public UIBarManager[] ubms = [];
    /// <summary>A line with the objects "Name" and "Value", and where the lines go.</summary>
    [Required] public Template line = null!;
    [Required] public Transform lines = null!;

    readonly List<TextLabel> totals = [];

    public void Show(Player player)
    {
        var sta = player.Stats.sta ?? new();
        var values = sta.Primary(player.Level);
        for (int i = 0; i < primary.Length; i++)
        {
            primary[i].Text = values[i].Value.ToString();
            ubms[i].BarPos(values[i].Value, values[i].Max);
        }
        if (totals.Count == 0) MakeLines();
        for (int i = 0; i < totals.Count; i++) totals[i].Text = Totals[i].Of(sta).ToString("0.###");
    }

    void MakeLines()
    {
        foreach (var (name, _) in Totals)
        {
            var made = line.Instantiate(lines);
            made.Find("Name")!.Get<TextLabel>()!.Text = name;
            totals.Add(made.Find("Value")!.Get<TextLabel>()!);
        }
    }
}
