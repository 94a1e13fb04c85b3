using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>Opens the main windows from their templates, one of each kind.</summary>
public sealed class UIWindowManager : Component
{
    const float SwitchTime = 0.1f;

    static UIWindowManager? current;

    public static UIWindowManager? instance => current.OrNull();

    [Required] public Transform WindowList = null!;
    /// <summary>Follows the pointer in the coordinates of the window list.</summary>
    public SceneObject? WindowListMouse;
    [Required] public Template YourHero = null!, Inventory = null!, Loot = null!, Shop = null!, Options = null!, Map = null!, MachineEdit = null!,
        newCharacterScreen = null!, Patterns = null!, MiniOptions = null!, HouseInventory = null!, ClassInventory = null!;

    SceneObject? yourHero, inventory, loot, shop, options, map, machineEdit, characterScreen, patterns, miniOptions, houseInventory, classInventory, quests;

    // A window that was destroyed leaves its slot empty.
    [CodeOnly] public SceneObject? YourHeroInstance { get => yourHero.OrNull(); set => yourHero = value; }
    [CodeOnly] public SceneObject? InventoryInstance { get => inventory.OrNull(); set => inventory = value; }
    [CodeOnly] public SceneObject? LootInstance { get => loot.OrNull(); set => loot = value; }
    [CodeOnly] public SceneObject? ShopInstance { get => shop.OrNull(); set => shop = value; }
    [CodeOnly] public SceneObject? OptionsInstance { get => options.OrNull(); set => options = value; }
    [CodeOnly] public SceneObject? MapInstance { get => map.OrNull(); set => map = value; }
    [CodeOnly] public SceneObject? MachineEditInstance { get => machineEdit.OrNull(); set => machineEdit = value; }
    [CodeOnly] public SceneObject? newCharacterScreenInstance { get => characterScreen.OrNull(); set => characterScreen = value; }
    [CodeOnly] public SceneObject? PatternsInstance { get => patterns.OrNull(); set => patterns = value; }
    [CodeOnly] public SceneObject? MiniOptionsInstance { get => miniOptions.OrNull(); set => miniOptions = value; }
    [CodeOnly] public SceneObject? HouseInventoryInstance { get => houseInventory.OrNull(); set => houseInventory = value; }
    [CodeOnly] public SceneObject? ClassInventoryInstance { get => classInventory.OrNull(); set => classInventory = value; }
    [CodeOnly] public SceneObject? QuestsInstance { get => quests.OrNull(); set => quests = value; }
    [CodeOnly] public UIWindow? ForgeInstance { get => field.OrNull(); set; }
    [CodeOnly] public FriendListUI? FriendListInstance { get => field.OrNull(); set; }

    /// <summary>The rectangle and the canvas of the window list.</summary>
    public UiRect? WindowListRT { get; private set; }
    public Canvas? WindowListCanvas { get; private set; }

    static Transform? SafeArea => Landmarks.WindowArea?.Transform;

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

    /// <summary>Where the pointer is in the window list; menus open there.</summary>
    public Vector2 GetWindowListMousePosition() =>
        WindowListMouse.IsAlive() ? new(WindowListMouse.Transform.Position.X, WindowListMouse.Transform.Position.Y) : default;

    static SceneObject Make(Template template, Transform? parent)
    {
        var made = template.Instantiate(parent);
        made.Transform.Scale = Vector3.One;
        return made;
    }

    SceneObject Place(Template template)
    {
        var made = Make(template, WindowList);
        if (SafeArea is { } area) made.Transform.SetParent(area, false);
        return made;
    }

    /// <summary>Opens a window unless it is open.</summary>
    /// <returns>Whether it has been opened now.</returns>
    bool Open(ref SceneObject? slot, Template template, string? sound = null)
    {
        if (slot.IsAlive()) return false;
        slot = Place(template);
        if (sound != null) AudioManager.Play(sound);
        return true;
    }

    [Bindable]
    public void ShowHero()
    {
        if (Open(ref yourHero, YourHero)) Entity.mainPlayer?.StopWalking();
    }

    [Bindable] public void ShowOptions() => Open(ref options, Options, "SFX_Options_Open");
    [Bindable] public void ShowMap() => Open(ref map, Map, "SFX_Map_Open");
    [Bindable] public void ShowMiniOptions() => Open(ref miniOptions, MiniOptions);

    [Bindable]
    public void ShowLoot()
    {
        if (Open(ref loot, Loot)) loot!.Name = "lootInventory";
    }

    /// <summary>Opens the editor for what players use in a map.</summary>
    public void ShowMachineEdit(object? machine)
    {
        if (Open(ref machineEdit, MachineEdit)) Entity.mainPlayer?.StopWalking();
    }

    [Bindable]
    public void ShowShop()
    {
        if (!shop.IsAlive()) shop = Make(Shop, WindowList);
    }

    [Bindable]
    public void ShowHouseInventory()
    {
        if (!houseInventory.IsAlive()) houseInventory = Make(HouseInventory, SafeArea);
    }

    [Bindable]
    public void ShowClassInventory()
    {
        if (!classInventory.IsAlive()) classInventory = Make(ClassInventory, SafeArea);
    }

    [Bindable]
    public void ShowNewCharacterScreen()
    {
        if (characterScreen.IsAlive()) return;
        characterScreen = Make(newCharacterScreen, null);
        AudioManager.Play("SFX_Character_Open");
    }

    /// <summary>Always opens a new one; the window that it takes the place of stays below it for a moment.</summary>
    public void ShowInventory(SceneObject? oldUIToDestroy = null)
    {
        inventory = Place(Inventory);
        Replace(inventory, oldUIToDestroy);
    }

    /// <summary>Always opens a new window of gems, like <see cref="ShowInventory"/>.</summary>
    public void ShowPatterns(SceneObject? oldUIToDestroy = null)
    {
        patterns = Make(Patterns, WindowList);
        Replace(patterns, oldUIToDestroy);
    }

    static void Replace(SceneObject made, SceneObject? old)
    {
        made.Transform.Index = int.MaxValue;
        old?.Destroy(SwitchTime);
    }

    [Bindable]
    public void ShowQuest()
    {
        if (quests.IsAlive()) quests.IsActive = true;
        else quests = Templates.Make("UI/Quests", SafeArea);
        AudioManager.Play("SFX_Quest_Open");
    }

    [Bindable]
    public void ShowForge()
    {
        if (ForgeInstance is { } forge) forge.Show();
        else ForgeInstance = Templates.Make("UI/SkillForge", SafeArea)?.Get<UIWindow>();
    }

    /// <summary>Shows friends, guild or who is near, in one window.</summary>
    public void ShowFriendList(FriendListUI.Mode mode)
    {
        if (FriendListInstance == null)
        {
            if (Apop.IsActive) return;
            HUDCanvas.CloseAllWindows(true);
            newCharacterScreenInstance?.Destroy();
            FriendListInstance = Templates.Make("UI/FriendListUI", SafeArea)?.Get<FriendListUI>();
        }
        FriendListInstance?.Setup(mode, CloseFriendList);
    }

    [Bindable]
    public void CloseFriendList()
    {
        if (FriendListInstance is not { } list) return;
        list.Object.IsActive = false;
        list.Object.Destroy();
        FriendListInstance = null;
    }
}
