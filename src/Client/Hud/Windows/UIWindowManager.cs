using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>Opens the main windows from their templates, one of each kind.</summary>
public sealed class UIWindowManager : Component
{
    static UIWindowManager? current;

    public static UIWindowManager? instance => current.OrNull();

    [Required] public Transform WindowList = null!;
    /// <summary>Follows the pointer in the coordinates of the window list.</summary>
    public SceneObject? WindowListMouse;
    [Required] public Template YourHero = null!, Inventory = null!, Loot = null!, Shop = null!, Options = null!, Map = null!, MachineEdit = null!,
        newCharacterScreen = null!, Patterns = null!, MiniOptions = null!, HouseInventory = null!, ClassInventory = null!;

    public SceneObject? YourHeroInstance => GameWindows.Find(YourHero);
    public SceneObject? InventoryInstance => GameWindows.Find(Inventory);
    public SceneObject? LootInstance => GameWindows.Find(Loot);
    public SceneObject? ShopInstance => GameWindows.Find(Shop);
    public SceneObject? OptionsInstance => GameWindows.Find(Options);
    public SceneObject? MapInstance => GameWindows.Find(Map);
    public SceneObject? MachineEditInstance => GameWindows.Find(MachineEdit);
    public SceneObject? newCharacterScreenInstance => GameWindows.Find(newCharacterScreen);
    public SceneObject? PatternsInstance => GameWindows.Find(Patterns);
    public SceneObject? MiniOptionsInstance => GameWindows.Find(MiniOptions);
    public SceneObject? HouseInventoryInstance => GameWindows.Find(HouseInventory);
    public SceneObject? ClassInventoryInstance => GameWindows.Find(ClassInventory);
    public SceneObject? QuestsInstance => UIQuests.Instance?.Object;
    public UIWindow? ForgeInstance => GameWindows.Find(Forge)?.Get<UIWindow>();
    public FriendListUI? FriendListInstance => GameWindows.Find<FriendListUI>();

    static Template Forge => Library.Load<Template>("UI/SkillForge")!;

    /// <summary>The rectangle and the canvas of the window list.</summary>
    public UiRect? WindowListRT { get; private set; }
    public Canvas? WindowListCanvas { get; private set; }

    protected override void OnCreated()
    {
        current = this;
        (WindowListRT, WindowListCanvas) = (WindowList as UiRect, WindowList.Object.Get<Canvas>());
    }

    protected override void OnDestroyed()
    {
        if (current == this) current = null;
    }

    protected override void OnUpdate()
    {
        if (WindowListMouse.IsAlive() && WindowListRT.IsAlive() && WindowListRT.ScreenToLocal(InputManager.MousePosition, out var at)) WindowListMouse.Transform.Position = new(at, 0);
    }

    /// <summary>The pointer's position in the window list; menus open there.</summary>
    public Vector2 GetWindowListMousePosition() =>
        WindowListMouse.IsAlive() ? new(WindowListMouse.Transform.Position.X, WindowListMouse.Transform.Position.Y) : default;

    static void Show(Template kind, string sound = "")
    {
        if (sound != "" && GameWindows.Find(kind) == null) AudioManager.Play(sound);
        GameWindows.Show(kind);
    }

    [Bindable] public void ShowHero() => GameWindows.Show(YourHero, true);
    [Bindable] public void ShowOptions() => Show(Options, "SFX_Options_Open");
    [Bindable] public void ShowMap() => Show(Map, "SFX_Map_Open");
    [Bindable] public void ShowMiniOptions() => Show(MiniOptions);
    [Bindable] public void ShowLoot() => GameWindows.Show(Loot).Name = "lootInventory";
    /// <summary>Opens the editor for the interactive objects of a map.</summary>
    public void ShowMachineEdit(object? machine) => Show(MachineEdit);
    [Bindable] public void ShowShop() => Show(Shop);
    [Bindable] public void ShowHouseInventory() => Show(HouseInventory);
    [Bindable] public void ShowClassInventory() => Show(ClassInventory);
    [Bindable] public void ShowNewCharacterScreen() => Show(newCharacterScreen, "SFX_Character_Open");

    /// <summary>Shows the quests that the player has accepted.</summary>
    [Bindable]
    public void ShowQuest()
    {
        AudioManager.Play("SFX_Quest_Open");
        UIQuests.ShowQuestUI([], QuestMode.Log);
    }

    [Bindable] public void ShowForge() => Show(Forge);
    public void ShowInventory(SceneObject? oldUIToDestroy = null) => GameWindows.Replace(oldUIToDestroy, Inventory);
    public void ShowPatterns(SceneObject? oldUIToDestroy = null) => GameWindows.Replace(oldUIToDestroy, Patterns);

    /// <summary>Shows friends, guild or nearby players, in one window.</summary>
    public void ShowFriendList(FriendListUI.Mode mode)
    {
        if (FriendListInstance != null || !Apop.IsActive) GameWindows.Open<FriendListUI>()?.Setup(mode, CloseFriendList);
    }

    [Bindable] public void CloseFriendList() => GameWindows.Close<FriendListUI>();
}
