/*
 * Keeps a text panel over each monster in the current frame for which hate rows have arrived.
 * Apply either clears all panels or passes each monster to Show, which makes, refreshes or removes
 * the panel stored under the monster's target string. A panel then follows its monster by itself.
 * It is removed when the monster is killed, when the map changes and when the visit ends.
 */
using System.Numerics;
using System.Text;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Shows the staff over each monster which players it wants to attack.</summary>
public static class HateOverlay
{
    static readonly Dictionary<string, HateOverlayPanel> panels = [];
    static readonly StringBuilder sb = new(160);

    static HateOverlay()
    {
        Entity.Killed.Add(static fallen => Remove(fallen.TargetString));
        Visit.AtEnd(Clear);
    }

    public static void Apply(ResponseHateTable table)
    {
        Area.changingMaps.Add(Clear);          // again for each visit, which clears the listeners at its end
        if (!table.on) Clear();
        else
            foreach (var monster in table.mons ?? []) Show(monster);
    }

    static void Show(HateMon monster)
    {
        if (string.IsNullOrEmpty(monster.ts)) return;
        // An empty or missing list takes the panel away, so this is how a message ends the display
        // for one monster.
        if (monster.rows is not { Count: > 0 })
        {
            Remove(monster.ts);
            return;
        }
        if (NodeKeys.Find(monster.ts) is not Monster it || !it.inSameFrame() || it.eGO.OrNull() is not { } own) return;
        // The stored panel can be missing or already destroyed; in both cases a new one takes its
        // place under the same key.
        if (!panels.GetValueOrDefault(monster.ts).IsAlive())
        {
            var names = Scenes.Find("SafeArea/Names")?.Transform;
            if (Templates.Make("UI/Dev/HateOverlay", names)?.Get<HateOverlayPanel>() is not { } made) return;
            made.owner = it;
            made.follow = (own.Find("NameAttach") ?? own).Transform;
            panels[monster.ts] = made;
        }
        panels[monster.ts].text!.Text = BuildText(monster);
    }

    /// <summary>The present target is highlighted. Names are shown as plain text.</summary>
    public static string BuildText(HateMon monster)
    {
        sb.Clear();
        foreach (var row in monster.rows ?? [])
        {
            if (sb.Length > 0) sb.Append('\n');
            // The colour tag encloses the whole row: with tgt 7, a row with i 7, n Ann and t 120
            // gives "Ann  120" in yellow, while rows with another i stay uncoloured.
            if (row.i == monster.tgt) sb.Append("<color=#FFE200>");
            sb.Append(Util.NeutralizeTags(row.n)).Append($"  {row.t}");
            if (row.f) sb.Append(" <color=#FF5A4E>taunt</color>");
            if (row.i == monster.tgt) sb.Append("</color>");
        }
        return sb.ToString();
    }

    static void Remove(string ts)
    {
        if (panels.Remove(ts, out var panel) && panel.IsAlive()) panel.Object.Destroy();
    }

    static void Clear()
    {
        // Loops over a copy of the keys, since Remove takes entries out of the dictionary
        // meanwhile.
        foreach (string ts in panels.Keys.ToArray()) Remove(ts);
    }
}

/// <summary>The list over one monster.</summary>
public sealed class HateOverlayPanel : Component
{
    const float LiftAboveName = 0.7f;

    [Required] public TextLabel? text;
    [CodeOnly] public Transform? follow;
    [CodeOnly] public Monster? owner;

    protected override void OnLateUpdate()
    {
        if (!follow.IsAlive() || owner?.inSameFrame() != true) Object.IsActive = false;
        else Transform.WorldPosition = follow.WorldPosition + new Vector3(0, LiftAboveName, 0);
    }
}
