/*
 * Gives buttons, keys and other classes one place to open the main windows and to ask which are
 * open. The Instance properties look a window up in GameWindows at each call, by its class or,
 * where only a template is known, by that template; no window is stored here. The Show methods
 * open windows, some with a sound, and leave closing the others to callers such as UIMiniMenu. The
 * manager also keeps a marker object under the pointer, in the coordinates of the window list. It
 * is reached through the static instance, which is set on creation and is null before that.
 */
using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Items;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Opens the main windows, for buttons and keys.</summary>
public sealed class UIWindowManager : Component
{
    static UIWindowManager? current;

    public static UIWindowManager? instance => current.OrNull();

    [Required] public Transform WindowList = null!;
    /// <summary>Follows the pointer in the coordinates of the window list.</summary>
    public SceneObject? WindowListMouse;
    /// <summary>Windows whose classes are not there yet, or belong to a later area.</summary>
    [Required] public Template Options = null!, MachineEdit = null!, MiniOptions = null!, HouseInventory = null!;

    public SceneObject? YourHeroInstance => GameWindows.Find<UIYourHero>()?.Object;
    public SceneObject? InventoryInstance => GameWindows.Find<UIInventory>()?.Object;
    public SceneObject? LootInstance => GameWindows.Find<UILoot>()?.Object;
    public SceneObject? ShopInstance => GameWindows.Find<ItemShop>()?.Object;
    public SceneObject? OptionsInstance => GameWindows.Find(Options);
    public SceneObject? MapInstance => GameWindows.Find<UISimpleMap>()?.Object;
    public SceneObject? MachineEditInstance => GameWindows.Find(MachineEdit);
    public SceneObject? newCharacterScreenInstance => GameWindows.Find<UICharacterCanvas>()?.Object;
    public SceneObject? PatternsInstance => GameWindows.Find<UIPattern>()?.Object;
    public SceneObject? MiniOptionsInstance => GameWindows.Find(MiniOptions);
    public SceneObject? HouseInventoryInstance => GameWindows.Find(HouseInventory);
    /// <summary>
    /// Quests are found through their own class and not through GameWindows.
    /// </summary>
    public SceneObject? QuestsInstance => UIQuests.Instance?.Object;
    public FriendListUI? FriendListInstance => GameWindows.Find<FriendListUI>();

    /// <summary>The rectangle and the canvas of the window list.</summary>
    public UiRect? WindowListRT { get; private set; }
    public Canvas? WindowListCanvas { get; private set; }

    protected override void OnCreated()
    {
        // The latest manager created takes over from an earlier one.
        current = this;
        (WindowListRT, WindowListCanvas) = (WindowList as UiRect, WindowList.Object.Get<Canvas>());
    }

    protected override void OnDestroyed()
    {
        // If a newer manager has already taken over, the end of the older one must not clear it.
        if (current == this) current = null;
    }

    protected override void OnUpdate()
    {
        // When the pointer can't be converted to the list's coordinates, the marker stays at its
        // last place.
        if (WindowListMouse.IsAlive() && WindowListRT.IsAlive() && WindowListRT.ScreenToLocal(InputManager.MousePosition, out var at))
            WindowListMouse.Transform.Position = new(at, 0);
    }

    /// <summary>The pointer's position in the window list; menus open there.</summary>
    public Vector2 GetWindowListMousePosition() =>
        WindowListMouse.IsAlive() ? new(WindowListMouse.Transform.Position.X, WindowListMouse.Transform.Position.Y) : default;

    /// <summary>
    /// Has to run before the window is opened, since afterwards the lookup would find it and the
    /// sound would stay out. Calling a Show method for a window that is already open is therefore
    /// silent.
    /// </summary>
    static void PlayUnless(SceneObject? open, string sound)
    {
        if (open == null) AudioManager.Play(sound);
    }

    [Bindable] public void ShowHero() => GameWindows.Open<UIYourHero>();

    [Bindable]
    public void ShowOptions()
    {
        PlayUnless(OptionsInstance, "SFX_Options_Open");
        GameWindows.Show(Options);
    }

    [Bindable]
    public void ShowMap()
    {
        PlayUnless(MapInstance, "SFX_Map_Open");
        GameWindows.Open<UISimpleMap>(false);
    }

    [Bindable]
    public void ShowNewCharacterScreen()
    {
        PlayUnless(newCharacterScreenInstance, "SFX_Character_Open");
        GameWindows.Open<UICharacterCanvas>(false);
    }

    /// <summary>
    /// Plays no sound itself; UIMiniMenu adds it, once for the inventory and the loot together.
    /// </summary>
    [Bindable] public void ShowInventory() => GameWindows.Open<UIInventory>(false);
    [Bindable] public void ShowPatterns() => GameWindows.Open<UIPattern>(false);
    /// <summary>
    /// Relies on Open returning a window, as the object is renamed "lootInventory" straight away.
    /// </summary>
    [Bindable] public void ShowLoot() => GameWindows.Open<UILoot>(false)!.Object.Name = "lootInventory";
    [Bindable] public void ShowShop() => GameWindows.Open<ItemShop>(false);
    [Bindable] public void ShowMiniOptions() => GameWindows.Show(MiniOptions);
    /// <summary>Opens the editor for the interactive objects of a map.</summary>
    public void ShowMachineEdit(object? machine) => GameWindows.Show(MachineEdit);
    [Bindable] public void ShowHouseInventory() => GameWindows.Show(HouseInventory, true);

    /// <summary>Shows the quests that the player has accepted.</summary>
    [Bindable]
    public void ShowQuest()
    {
        // Unlike PlayUnless, this sounds even if the quests are already open.
        // UIMiniMenu.OpenQuests closes an open window instead of coming here.
        AudioManager.Play("SFX_Quest_Open");
        UIQuests.ShowQuestUI([], QuestMode.Log);
    }

    /// <summary>Shows friends, guild or nearby players, in one window.</summary>
    public void ShowFriendList(FriendListUI.Mode mode)
    {
        // An active dialog keeps a new list from opening, but a list that is already open can
        // still change its mode. Setup is handed CloseFriendList as the way to close the window.
        if (FriendListInstance != null || !Apop.IsActive) GameWindows.Open<FriendListUI>()?.Setup(mode, CloseFriendList);
    }

    [Bindable] public void CloseFriendList() => GameWindows.Close<FriendListUI>();
}
