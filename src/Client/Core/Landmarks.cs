namespace Everglow.Core;

/// <summary>The places of the scene that code looks for, each by its one name.</summary>
public static class Landmarks
{
    public static SceneObject? GameAssets => Scenes.Find("GameAssets");
    /// <summary>Holds the top-level states.</summary>
    public static SceneObject? StateManager => Scenes.Find("GameAssets/StateManager");
    public static SceneObject? HudCanvas => Scenes.Find("HUDCanvas");
    /// <summary>The part of the HUD's canvas that no rounded corner or notch of a screen covers.</summary>
    public static SceneObject? HudArea => Scenes.Find("GameAssets/HUDCanvas/SafeArea");
    /// <summary>Where found items fly to.</summary>
    public static SceneObject? InventoryButton => Scenes.Find("Button Inventory");
    /// <summary>The canvas of all windows.</summary>
    public static SceneObject? WindowList => Scenes.Find("GameAssets/StateManager/Game/WindowList");
    /// <summary>Holds the open windows.</summary>
    public static SceneObject? WindowArea => Scenes.Find("WindowList/SafeArea");
    /// <summary>The row of panels beside a dialog popup.</summary>
    public static SceneObject? WindowBand => Scenes.Find("WindowBand");
    /// <summary>What the camera may see of the map.</summary>
    public static SceneObject? Confiner => Scenes.Find("GameCamera/ConfinerCollider");
    public static SceneObject? UiCamera => Scenes.Find("UI Camera");
    [PerVisit] static SceneObject? entities;
    /// <summary>Holds all entities, at the scale that the cell gives them.</summary>
    public static SceneObject Entities =>
        entities.OrNull() ?? (entities = Scenes.Find("Game/Entities") ?? Scenes.Find("Entities") ?? new SceneObject("Entities"));
}
