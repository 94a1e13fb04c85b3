using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Tools;

/// <summary>Steers clones: players whom the server makes for staff, to try out fights. It shows what the server tells of them.</summary>
[Window("UI/DevClonePanel", Access = Access.Developer)]
public sealed partial class UIDevClonePanel : UIWindow
{
    [Required] public ComboBox classDropdown = null!, rankDropdown = null!, countDropdown = null!, targetDropdown = null!;
    [Required] public Toggle liveToggle = null!, selectAll = null!, onceToggle = null!, autoRevive = null!;
    [Required] public Button placeButton = null!, party = null!;
    /// <summary>Takes the click that says where clones go.</summary>
    [Required] public SceneObject ground = null!;

    readonly List<int> classIds = [0], targetClones = [];
    bool wantsLive;

    /// <summary>The clones stay too, until their owner leaves the map.</summary>
    public override bool StaysOpen => true;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(ResponseCloneState.Told, ApplyState);
        Hear(Area.OnChangeAreaStart, () => GameWindows.Close(Object));
        if (state != null && ResponseCloneState.Latest is { } latest) ApplyState(latest);       // told while it was hidden
    }

    protected override void OnCreated() => GameHold.Changed.Add(GoWithHud);

    /// <summary>Films, photos and talks have the screen for themselves.</summary>
    void GoWithHud(Held changed)
    {
        if ((changed & Held.Hud) != 0) Object.IsActive = !GameHold.Has(Held.Hud);
    }

    protected override void init()
    {
        ApplyState(ResponseCloneState.Latest ?? new());
        Send("open");
    }

    /// <summary>However the panel is closed, the server need not go on telling everything about the clones.</summary>
    protected override void Destroy()
    {
        GameHold.Changed.Remove(GoWithHud);
        if (wantsLive || state is { live: true }) Send("live", "off");
    }

    static void Send(params IEnumerable<string> words) => Tellum.Instance?.sendRequest(new RequestCmd("clone", ["", .. words]));
    void Order(params IEnumerable<string> words) => Send([SelectedWord, .. words]);

    /// <summary>The selected clones, as the server reads them.</summary>
    string SelectedWord => selected.Count == Clones.Count ? "all" : string.Join(',', chosen.Select(static clone => clone.n));

    string ClassWord => classIds.ElementAtOrDefault(classDropdown.Value).ToString();

    [Bindable] public void AddClicked() => Send("add", ClassWord, rankDropdown.Value.ToString(), (countDropdown.Value + 1).ToString());
    [Bindable] public void SetClassClicked() => Order("class", ClassWord, rankDropdown.Value.ToString());
    [Bindable] public void HereClicked() => Order("here");
    [Bindable] public void MoveClicked(string mode) => Order("move", mode);
    [Bindable] public void CombatClicked(string mode) => Order("combat", mode);
    [Bindable] public void HpClicked(string percent) => Order("hp", percent);
    [Bindable] public void KillClicked() => Order("kill");
    [Bindable] public void ReviveClicked() => Order("respawn", "now");
    [Bindable] public void AutoReviveChanged(bool on) => Order("respawn", on ? "on" : "off");
    [Bindable] public void PartyClicked() => Order("party", chosen.TrueForAll(static clone => clone.party) ? "off" : "on");
    public void SlotClicked(int slot) => Order("combat", onceToggle.IsOn ? "once" : "slot", slot.ToString());
    public void RemoveClone(int n) => Send("remove", n.ToString());

    [Bindable]
    public void LiveChanged(bool on)
    {
        wantsLive = on;
        Send("live", on ? "on" : "off");
    }

    [Bindable]
    public void TargetChanged(int choice)
    {
        if (choice < 0) return;
        if (choice < FixedTargets.Length) Order("target", FixedTargets[choice]);
        else Order("target", "clone", targetClones[choice - FixedTargets.Length].ToString());
    }

    [Bindable] public void PlaceClicked() => SetArmed(!ground.IsActive);

    /// <summary>Whether the next click on the map says where the clones go.</summary>
    public void SetArmed(bool on)
    {
        ground.IsActive = on;
        placeButton.Text = on ? "Click map" : "Place";
        Mark(placeButton, on);
    }

    /// <summary>Sends the clones to a point of the screen.</summary>
    public void PlaceAt(Vector2 screen)
    {
        if (!WorldPointer.TryWorld(screen, out var world) || Entity.mainPlayer?.eGO.OrNull()?.Transform.Parent is not { } map) return;
        var at = map.ToLocal(world);
        Order("place", at.X.ToString("0.###"), at.Y.ToString("0.###"));
        SetArmed(false);
    }
}
