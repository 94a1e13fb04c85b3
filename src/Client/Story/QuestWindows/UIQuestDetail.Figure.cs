using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Story;

// What stands beside the page: the speaker, the panels of a talk, and the page of an item.
public sealed partial class UIQuestDetail
{
    const int InFront = 9999;
    const float previewGap = 24, previewEdgeMargin = 50;

    readonly List<SceneObject> hiddenPanels = [];

    /// <summary>Shows the NPC, who stays while pages change. In a talk he stands there already.</summary>
    void SetupNPC(int id)
    {
        if (Apop.IsActive || id == speakerID) return;
        speakerID = id;
        npcloader?.Dispose();
        NPCHolder.ClearChildren();
        if (id < 1) return;
        npcloader = new();
        npcloader.OnAssetLoaded += OnActorSpawnready;
        npcloader.LoadNPCByID(id);
    }

    void OnActorSpawnready(SceneObject? asset)
    {
        if (asset == null) return;
        var group = asset.Get<SortingGroup>() ?? asset.Add<SortingGroup>();
        (group.Enabled, group.SortingLayer, group.Order) = (true, "UI", InFront);
        Util.SetLayerRecursively(asset, Layers.Find("UI"));
        asset.Transform.SetParent(NPCHolder, false);
        (asset.Transform.Position, asset.Transform.Scale) = (default, Vector3.One);
        if (asset.Find("CameraFocus") is { } face) asset.Transform.WorldPosition += NPCHolder.WorldPosition - face.Transform.WorldPosition;
    }

    void HidePanels()
    {
        foreach (var panel in Landmarks.WindowBand?.Transform.Children ?? [])
            if (panel.Object.IsActive) hiddenPanels.Add(panel.Object);
        foreach (var panel in hiddenPanels) panel.IsActive = false;
    }

    void ShowPanels()
    {
        foreach (var panel in hiddenPanels)
            if (panel.IsAlive()) panel.IsActive = true;
        hiddenPanels.Clear();
    }

    /// <summary>Opens the page of an item, to the right of this one, which keeps the controller.</summary>
    internal void ShowItem(Item item)
    {
        if (ItemPreviewNew.Open(item) is not { Transform: UiRect { Parent: UiRect above } page } shown) return;
        shown.nav.Enabled = false;
        float half = page.Size.X * page.Scale.X / 2, middle = (0.5f - page.Pivot.X) * 2 * half;
        float x = MathF.Min(rootRect.Position.X + rootRect.Area.Max.X + previewGap, above.Area.Max.X - previewEdgeMargin - 2 * half) + half;
        page.Position = page.Position with { X = x - middle };
    }

    static void CloseItemPage() => GameWindows.Close(ItemPreviewNew.current?.Object);
}
