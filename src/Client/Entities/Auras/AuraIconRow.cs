using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

/// <summary>The auras of an entity in a row; the last place counts those that do not fit.</summary>
public sealed class AuraIconRow : Component
{
    [Required] public AuraIconSlot slotPrefab = null!, moreSlot = null!;
    public int cap = 7;
    /// <summary>Whether the icons react to the pointer.</summary>
    public bool interactive = true;

    readonly List<AuraIconSlot> slots = [];
    AuraIconList? list;
    int timed;

    public IReadOnlyList<AuraIconSlot> Slots => slots;
    public int ShownCount { get; private set; }

    /// <summary>Adds a row to a name tag.</summary>
    /// <param name="siblingIndex">Its place among the tag's children; -1 for the last.</param>
    public static AuraIconRow? Attach(Entity entity, Transform parent, int siblingIndex, Vector2? place = null)
    {
        if (Templates.Make("UI/AuraIcons/AuraIconRowNameTag", parent) is not { } made || made.Get<AuraIconRow>() is not { } row)
            return null;
        made.Name = nameof(AuraIconRow);
        if (place is { } at && made.Transform is UiRect rect) rect.Place = at;
        if (siblingIndex >= 0) made.Transform.Index = siblingIndex;
        row.Bind(entity);
        return row;
    }

    /// <summary>Adds the row as soon as there is an aura to show. Most entities never have one.</summary>
    public static void AttachWhenNeeded(Entity entity, Transform parent, int siblingIndex, Vector2? place = null)
    {
        var auras = entity.AuraIcons;
        auras.Changed.Add(Look);
        auras.Refresh();                           // names that it had before stop looking, too

        void Look()
        {
            if (parent.IsAlive() && !auras.Items.Exists(auras.Visible)) return;
            auras.Changed.Remove(Look);
            if (parent.IsAlive()) Attach(entity, parent, siblingIndex, place);
        }
    }

    /// <summary>Shows the auras of another entity, or none.</summary>
    public void Bind(Entity? entity)
    {
        list?.Changed.Remove(Rebuild);
        list = entity?.AuraIcons;
        // Not only while enabled: an empty row is switched off, and must notice the next aura.
        list?.Changed.Add(Rebuild);
        Rebuild();
    }

    protected override void OnCreated() => moreSlot.SetInteractive(interactive);
    protected override void OnEnabled() => Rebuild();
    protected override void OnDestroyed() => list?.Changed.Remove(Rebuild);

    void Rebuild()
    {
        int sum = 0, shown = 0;
        foreach (var aura in list?.Items ?? [])
            if (list!.Visible(aura)) sum++;
        int hidden = sum > cap ? sum - cap + 1 : 0, skip = hidden;
        timed = 0;
        foreach (var aura in list?.Items ?? [])
        {
            if (!list!.Visible(aura) || skip-- > 0) continue;
            var slot = SlotAt(shown++);
            slot.Set(aura);
            slot.Tick(Clock.Unscaled);
            if (!aura.Permanent) timed++;
        }
        ShownCount = shown;
        for (int i = shown; i < slots.Count; i++) slots[i].Object.IsActive = false;
        if (hidden > 0)
        {
            moreSlot.SetMore(hidden);
            moreSlot.Transform.Index = int.MaxValue;
        }
        else moreSlot.Object.IsActive = false;
        Object.IsActive = shown > 0;
    }

    AuraIconSlot SlotAt(int index)
    {
        if (index < slots.Count) return slots[index];
        var slot = slotPrefab.Object.Clone(Transform, true).Get<AuraIconSlot>()!;
        slot.SetInteractive(interactive);
        slot.Transform.Index = index;
        slots.Add(slot);
        return slot;
    }

    protected override void OnUpdate()
    {
        float now = Clock.Unscaled;
        if (timed == 0 || list!.Expire(now)) return;
        for (int i = 0; i < ShownCount; i++) slots[i].Tick(now);
    }
}
