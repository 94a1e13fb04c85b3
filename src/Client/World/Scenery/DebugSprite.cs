using Everglow.Engine.Graphics;
using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>Shows developers the invisible objects of a map, and what they do.</summary>
[ForArchives]
public sealed class DebugSprite : Component
{
    /// <summary>Whether new labels are visible.</summary>
    [PerVisit] public static bool _showAll;

    public string textLabel = "";
    SpriteRenderer? spriteRenderer;
    SceneObject? textGameObject;

    [ChatCommand("devmode", Access = Access.Staff, Refusal = "")] static void HandleDevMode() => ShowAll(!DevMode.IsOn);
    [ChatCommand("devon", Access = Access.Staff, Refusal = "")] static void HandleDevOn() => ShowAll(true);
    [ChatCommand("devoff", Access = Access.Staff, Refusal = "")] static void HandleDevOff() => ShowAll(false);
    [ChatCommand("togglepads", Access = Access.Tester, Refusal = "")] static void HandleTogglePads() => ShowAll(!DevMode.IsOn);

    static void ShowAll(bool show)
    {
        _showAll = show;
        Game.ToggleDevMode(show);
    }

    protected override void OnEnabled()
    {
        spriteRenderer = Object.Get<SpriteRenderer>();
        if (spriteRenderer == null)
        {
            Log.Error($"{Object.Path}: a debug sprite needs a sprite renderer beside it");
            return;
        }
        textLabel = Describe() ?? textLabel;
        if (textLabel != "" && textGameObject == null && Library.Load<Template>("Prefab/DebugLabel") is { } template)
        {
            textGameObject = template.Instantiate(Transform);
            textGameObject.Name = "Debug Label";
            if (textGameObject.GetBelow<TextLabel>(true) is { } label) label.Text = textLabel;
        }
        Hear(DevMode.Changed, Toggle);
        Toggle();
    }

    string? Describe() => Object.Get<MapSpawn>() != null ? Object.Name
        : Object.Get<MapMonSpawn>() is { } monster ? $"m:{monster.MonMapID}, {monster.Facing}"
        : Object.GetAbove<MapGoToCell>() is { } cell ? $"Goto {cell.TargetCell} : {cell.TargetSpawnPad}"
        : Object.GetAbove<MapChangeArea>() is { } map ? $"Join {map.Area}, {map.TargetSpawnPad}" : null;

    void Toggle()
    {
        if (spriteRenderer != null) spriteRenderer.Enabled = DevMode.IsOn;
        if (textGameObject != null) textGameObject.IsActive = DevMode.IsOn;
    }
}
