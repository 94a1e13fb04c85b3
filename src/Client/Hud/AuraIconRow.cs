using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Somebody's auras in a row; the oldest hide behind a number when there are too many.</summary>
public sealed class AuraIconRow : Component
{
    const string Template = "UI/AuraIcons/AuraIconRowNameTag";

    [Required] public AuraIconSlot slotPrefab = null!;
    [Required] public AuraIconSlot moreSlot = null!;
    /// <summary>How many places there are.</summary>
    public int cap = 7;
    /// <summary>Whether the pointer finds its icons.</summary>
    public bool interactive = true;

    readonly List<AuraIconSlot> slots = [];
    AuraIconList? list;
    int timed;

    public IReadOnlyList<AuraIconSlot> Slots => slots;
    public int ShownCount { get; private set; }

    /// <summary>Puts a row for somebody below a parent.</summary>
    public static AuraIconRow? Attach(Entity? entity, Transform? parent, int siblingIndex, Vector2? at = null)
    {
        if (entity == null || !parent.IsAlive()) return null;
        if (Library.Load<Template>(Template) is not { } template)
        {
            Log.Error($"AuraIconRow: prefab not found at Resources/{Template}");
            return null;
        }
        var made = template.Instantiate(parent);
        made.Name = "AuraIconRow";
        if (at is { } place && made.Transform is UiRect rect) rect.Place = place;
        if (siblingIndex >= 0) made.Transform.Index = siblingIndex;
        var row = made.Get<AuraIconRow>();
        row?.Bind(entity);
        return row;
    }

    // An empty row switches itself off, so it listens by itself until it is destroyed.
    public void Bind(Entity? entity)
    {
        list?.Changed.Remove(Rebuild);
        list = entity?.AuraIcons;
        list?.Changed.Add(Rebuild);
        Rebuild();
    }

    protected override void OnCreated() => moreSlot.SetInteractive(interactive);
    protected override void OnEnabled() => Rebuild();
    protected override void OnUpdate() => Tick(Clock.Unscaled);
    protected override void OnDestroyed() => list?.Changed.Remove(Rebuild);

    public void Tick(float now)
    {
        if (timed == 0 || list?.Expire(now) != false) return;
        for (int i = 0; i < ShownCount; i++) slots[i].Tick(now);
    }

    public void Rebuild()
    {
        if (IsDead) return;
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
        var slot = slotPrefab.Object.Clone(Transform).Get<AuraIconSlot>()!;
        slot.SetInteractive(interactive);
        slot.Transform.Index = index;
        slots.Add(slot);
        return slot;
    }
}
