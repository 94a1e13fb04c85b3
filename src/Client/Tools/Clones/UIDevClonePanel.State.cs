using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.World;

namespace Everglow.Tools;

// What the panel shows of the clones.
public sealed partial class UIDevClonePanel
{
    static readonly string[] MoveModes = ["stay", "follow", "wander", "run"], CombatModes = ["off", "auto", "skills"];
    static readonly string[] FixedTargets = ["mine", "nearest", "me", "self"];

    [Required] public TextLabel countLabel = null!, detailName = null!, detailHp = null!, detailRp = null!, moreAuras = null!;
    [Required] public SceneObject emptyLabel = null!, controls = null!, slotRow = null!, details = null!;
    /// <summary>What needs a selected clone.</summary>
    [Required] public CanvasGroup actions = null!;
    /// <summary>One for each mode, in the same order.</summary>
    public Button[] moveButtons = [], combatButtons = [];
    public UIDevCloneRow[] rows = [];
    public UIDevCloneSlot[] slots = [];
    public UIDevCloneAuraRow[] auraRows = [];
    public Color idleColor = Color.White, activeColor = new(1, 0.92156863f, 0.015686275f);

    readonly HashSet<int> selected = [], known = [];
    /// <summary>The selected clones, in the order of the list.</summary>
    readonly List<DevCloneInfo> chosen = [];
    ResponseCloneState? state;
    bool classesFilled;
    int focusN;

    IReadOnlyList<DevCloneInfo> Clones => state?.clones ?? [];

    void ApplyState(ResponseCloneState told)
    {
        state = told;
        if (told.classes != null || !classesFilled) FillClasses(told.classes ?? ResponseCloneState.LastClasses);
        liveToggle.SetSilently(told.live);
        // New clones are selected.
        foreach (var clone in Clones)
            if (known.Add(clone.n)) selected.Add(clone.n);
        known.IntersectWith(Clones.Select(static clone => clone.n));
        selected.IntersectWith(known);
        Redraw();
    }

    void FillClasses(List<DevCloneClass>? classes)
    {
        int kept = classDropdown.Value;
        classesFilled = classes != null;
        classIds.Clear();
        classIds.AddRange([0, .. (classes ?? []).Select(static job => job.id)]);
        classDropdown.SetOptions(["My class", .. (classes ?? []).Select(static job => job.name ?? "")]);
        if (kept < 0 || kept >= classIds.Count) classDropdown.SetSilently(0);
    }

    [Bindable]
    public void SelectAllChanged(bool on)
    {
        selected.Clear();
        if (on) selected.UnionWith(known);
        Redraw();
    }

    public void SetSelected(int n, bool on)
    {
        if (on) selected.Add(n);
        else selected.Remove(n);
        Redraw();
    }

    public void FocusClone(int n)
    {
        focusN = n;
        Redraw();
    }

    void Redraw()
    {
        chosen.Clear();
        chosen.AddRange(Clones.Where(clone => selected.Contains(clone.n)));
        var focused = Clones.FirstOrDefault(clone => clone.n == focusN) ?? chosen.FirstOrDefault();
        for (int i = 0; i < rows.Length; i++)
        {
            rows[i].Object.IsActive = i < Clones.Count;
            if (i < Clones.Count) rows[i].Fill(Clones[i], selected.Contains(Clones[i].n), Clones[i] == focused);
        }
        countLabel.Text = $"{Clones.Count} / {state?.max}";
        (emptyLabel.IsActive, controls.IsActive) = (Clones.Count == 0, Clones.Count > 0);
        selectAll.SetSilently(Clones.Count > 0 && selected.Count == Clones.Count);
        actions.Interactable = chosen.Count > 0;
        if (chosen.Count == 0 && ground.IsActive) SetArmed(false);
        MarkOne(moveButtons, Array.IndexOf(MoveModes, Common(static clone => clone.move)));
        MarkOne(combatButtons, Array.IndexOf(CombatModes, Common(static clone => clone.combat)));
        party.Text = chosen.Count > 0 && chosen.TrueForAll(static clone => clone.party) ? "Leave party" : "Join party";
        autoRevive.SetSilently(chosen.Count > 0 && chosen.TrueForAll(static clone => clone.respawn));
        var watched = state is { live: true } ? focused : null;
        FillSlots(watched);
        FillTargets();
        FillDetails(watched);
    }

    /// <summary>What all selected clones have in common, or null.</summary>
    string? Common(Func<DevCloneInfo, string?> value) =>
        chosen.Count > 0 && value(chosen[0]) is { } first && chosen.TrueForAll(clone => value(clone) == first) ? first : null;

    void MarkOne(Button[] buttons, int at)
    {
        for (int i = 0; i < buttons.Length; i++) Mark(buttons[i], i == at);
    }

    void Mark(Button button, bool on) => button.Object.Get<Image>()!.Color = on ? activeColor : idleColor;

    /// <summary>The skills that all selected clones can use, with the cooldowns of one.</summary>
    void FillSlots(DevCloneInfo? watched)
    {
        int[] first = chosen.FirstOrDefault()?.skillSlots ?? [];
        int[] common = [.. first.Where(slot => chosen.TrueForAll(clone => clone.skillSlots?.Contains(slot) == true))];
        for (int i = 0; i < slots.Length; i++)
        {
            slots[i].Object.IsActive = i < common.Length;
            if (i >= common.Length) continue;
            int slot = common[i];
            bool isUsed = chosen.TrueForAll(clone => clone.combat == "slot" && clone.slots?.Contains(slot) == true);
            slots[i].Set(slot, isUsed ? activeColor : idleColor, Seconds(watched?.cds?.Find(wait => wait.slot == slot)?.msLeft ?? -1));
        }
        slotRow.IsActive = common.Length > 0;
    }

    void FillTargets()
    {
        if (targetDropdown.Options.Count == 0 || !targetClones.SequenceEqual(Clones.Select(static clone => clone.n)))
        {
            targetClones.Clear();
            targetClones.AddRange(Clones.Select(static clone => clone.n));
            targetDropdown.SetOptions(["My target", "Nearest enemy", "Me", "Itself", .. targetClones.Select(static n => $"Clone {n}")]);
        }
        int choice = Array.IndexOf(FixedTargets, Common(static clone => clone.target));
        int other = chosen.Count > 0 && chosen.TrueForAll(clone => clone.target == "clone" && clone.targetN == chosen[0].targetN)
            ? targetClones.IndexOf(chosen[0].targetN) : -1;
        targetDropdown.SetSilently(other < 0 ? choice : FixedTargets.Length + other);
    }

    void FillDetails(DevCloneInfo? watched)
    {
        details.IsActive = watched != null;
        if (watched == null) return;
        var auras = watched.auras ?? [];
        detailName.Text = watched.name ?? "";
        detailHp.Text = $"HP {watched.hp} / {watched.hpMax}";
        detailRp.Text = $"RP {watched.rp} / {watched.rpMax}";
        for (int i = 0; i < auraRows.Length; i++)
        {
            auraRows[i].Object.IsActive = i < auras.Count;
            if (i < auras.Count) auraRows[i].Fill(auras[i]);
        }
        moreAuras.Object.IsActive = auras.Count > auraRows.Length;
        moreAuras.Text = $"+{auras.Count - auraRows.Length} more";
    }

    /// <summary>Milliseconds as seconds; nothing for what has no end.</summary>
    public static string Seconds(int ms) => ms < 0 ? "" : ms >= 10_000 ? $"{ms / 1000}s" : $"{ms / 1000f:0.0}s";
}
