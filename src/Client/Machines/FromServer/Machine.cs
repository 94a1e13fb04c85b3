using Everglow.Assets;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.World;

namespace Everglow.Machines;

/// <summary>A machine that the server places in the map, with its behaviour as JSON.</summary>
public sealed class Machine
{
    public int ID;
    public string AssetName = "";
    public string jsonData = "";
    public AssetBundleData? BundleData;

    internal MachineData? machineData { get; private set; }
    public SceneObject? mGO { get; private set; }

    /// <summary>Loads its template and places it.</summary>
    public async void loadAsset()
    {
        var area = Area.currentArea;
        using var ticket = new AssetBundleLoader(BundleData);
        if (!await ticket.LoadAsync() || area != Area.currentArea) return;
        if (jsonData != "") machineData = MachineData.Create(jsonData);
        mGO = ticket.getGameObject(AssetName)?.Instantiate(Landmarks.Entities.Transform);
        if (mGO == null) return;
        mGO.Add<MachineInteract>().Setup(this);
        if (Entity.mainPlayer?.hasAccess(Access.Editor) == true
            && Library.Load<Template>("Prefab/MachineEdit")?.Instantiate(mGO.Transform).GetBelow<EditMachineButton>(true) is { } button)
            button.MyMachine = this;
    }
}

/// <summary>The button over a machine by which staff edit it.</summary>
public sealed class EditMachineButton : Component, Engine.Physics.IWorldPress
{
    [CodeOnly] public Machine? MyMachine { get; set; }

    public void OnWorldPress(System.Numerics.Vector2 world) => Scenes.First<UIWindowManager>()?.ShowMachineEdit(MyMachine);
}
