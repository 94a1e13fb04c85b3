using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

/// <summary>Shows the speaker, and the first text of a dialog.</summary>
public sealed class ApopGreeting : Component
{
    const int InFront = 9999;

    [PerVisit] static int wanted;

    [Required] public TextLabel title = null!, words = null!;
    /// <summary>The place for the speaker's head.</summary>
    [Required] public SceneObject figure = null!;

    NPCLoader? speaker;

    /// <summary>Opens a dialog as soon as its data is known.</summary>
    public static void Open(int apop)
    {
        wanted = apop;
        if (ApopData.GetApopData(apop) == null) Tellum.Instance?.sendRequest(new RequestGetApop(apop));
        else Show();
    }

    /// <summary>Shows the requested dialog, if its data has arrived.</summary>
    public static void Show()
    {
        if (Apop.IsActive || ApopData.GetApopData(wanted) is not { } dialog || Landmarks.WindowArea is not { } area) return;
        wanted = 0;
        Templates.Make("UI/ApopScreen", area.Transform)?.Get<ApopGreeting>()?.Show(dialog.Document);
    }

    void Show(JObject dialog)
    {
        title.Text = dialog.SelectToken("actors[0].name")?.ToString() ?? dialog["name"]?.ToString() ?? "";
        string said = dialog.SelectToken("panels[0].elements")?.FirstOrDefault(static element => element["text"] != null)?["text"]?.ToString()
            ?? dialog.SelectToken("actors[0].subtitle")?.ToString() ?? "";
        words.Text = said.Replace("@name", Entity.mainPlayer?.Name);
        Curtain.Draw();
        HUDCanvas.HideUIObjects(false);
        if (dialog.SelectToken("actors[0]") is not { } actor || (int?)actor["npcid"] is not { } npc) return;
        speaker = new();
        speaker.OnAssetLoaded += asset => Stand(asset, actor);
        speaker.LoadNPCByID(npc);
    }

    void Stand(SceneObject? asset, JToken actor)
    {
        if (asset == null) return;
        var group = asset.Get<SortingGroup>() ?? asset.Add<SortingGroup>();
        (group.Enabled, group.SortingLayer, group.Order) = (true, "UI", InFront);
        Util.SetLayerRecursively(asset, Layers.Find("UI"));
        asset.Transform.SetParent(figure.Transform, false);
        (asset.Transform.Position, asset.Transform.Scale) = (default, System.Numerics.Vector3.One);
        if ((float?)actor["scale"] is > 0 and var size) asset.Transform.Scale *= size;
        if (asset.Find("CameraFocus") is { } face) asset.Transform.WorldPosition += figure.Transform.WorldPosition - face.Transform.WorldPosition;
        asset.Transform.Position += new System.Numerics.Vector3((float?)actor["xOffset"] ?? 0, (float?)actor["yOffset"] ?? 0, 0);
    }

    protected override void OnDisabled()
    {
        speaker?.Dispose();
        if (Game.Instance == null) return;
        if (!Curtain.IsDrawn) Curtain.Draw();
        HUDCanvas.ShowUIObjects();
    }
}
