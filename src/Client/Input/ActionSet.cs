/*
 * Builds the two action maps that GameInput switches between: Player for the world and UI for
 * windows. The constructor adds the actions with their fixed controls, then puts the default keys
 * of KeyBindings into the Player map. GameInput's queries look actions up by these names and
 * expect to find them, so a name changed here has to change there too. Both Find methods turn
 * names back into actions, and give null for a map or action they don't know.
 */
using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>All actions of the game, in the world and in windows, with their default keys and buttons.</summary>
public sealed class ActionSet
{
    public ActionMap Player { get; } = new(GameInput.PlayerMapName);
    public ActionMap UI { get; } = new(GameInput.UIMapName);

    public ActionSet()
    {
        Player.Add("Move", "<Gamepad>/leftStick")
            .AddDirection("<Keyboard>/w", "<Keyboard>/s", "<Keyboard>/a", "<Keyboard>/d")
            .AddDirection("<Keyboard>/upArrow", "<Keyboard>/downArrow", "<Keyboard>/leftArrow", "<Keyboard>/rightArrow");
        Player.Add("Jump", "<Gamepad>/buttonSouth");
        Player.Add("Interact", "<Gamepad>/buttonNorth");
        Player.Add("ActivateSkill", "<Gamepad>/rightShoulder");
        Player.Add("SkillSelectPrev", "<Gamepad>/leftTrigger");
        Player.Add("SkillSelectNext");
        Player.Add("MenuNavLeft", "<Keyboard>/pageUp", "<Gamepad>/dpad/left");
        Player.Add("MenuNavRight", "<Keyboard>/pageDown", "<Gamepad>/dpad/right");
        Player.Add("OpenCharacter", "<Keyboard>/c", "<Gamepad>/select");
        Player.Add("Pause", "<Gamepad>/start");
        // For questions that lie over the game while it goes on.
        Player.Add("Accept", "<Gamepad>/buttonWest");
        Player.Add("Decline", "<Gamepad>/buttonEast");
        Player.Add("QuestTracker", "<Gamepad>/dpad/down");
        // The buttons cast skills only while the skill bar is open.
        string[] skillButtons = ["buttonSouth", "buttonEast", "buttonWest", "buttonNorth", "leftShoulder", "rightShoulder"];
        // Names count from 1 and the array from 0: Skill1 gets buttonSouth, which Jump has too,
        // and Skill6 gets rightShoulder, which ActivateSkill has too.
        for (int i = 1; i <= 6; i++) Player.Add($"Skill{i}", $"<Gamepad>/{skillButtons[i - 1]}");
        // Runs after the actions above, so that a default key joins an existing action, in front
        // of its other bindings; only a name not found becomes a new action.
        foreach (var (name, key) in KeyBindings.DefaultKeys)
            (Player.Get(name) ?? Player.Add(name)).Bindings.Insert(0, new("<Keyboard>/" + KeyBindings.PathName(key)));

        UI.Add("NavLeft", "<Keyboard>/leftArrow", "<Gamepad>/dpad/left");
        UI.Add("NavRight", "<Keyboard>/rightArrow", "<Gamepad>/dpad/right");
        UI.Add("NavUp", "<Keyboard>/upArrow", "<Gamepad>/dpad/up");
        UI.Add("Submit", "<Keyboard>/enter", "<Gamepad>/buttonSouth");
        // Cancel.Pressed names Escape and buttonEast itself, to tell how long the press is held,
        // so other controls here need a change there too.
        UI.Add("Cancel", "<Keyboard>/escape", "<Gamepad>/buttonEast");
        UI.Add("TabPrev", "<Keyboard>/pageUp", "<Gamepad>/leftShoulder");
        UI.Add("TabNext", "<Keyboard>/pageDown", "<Gamepad>/rightShoulder");
        UI.Add("ListUp", "<Keyboard>/upArrow", "<Gamepad>/dpad/up", "<Gamepad>/leftStick/up");
        UI.Add("ListDown", "<Keyboard>/downArrow", "<Gamepad>/dpad/down", "<Gamepad>/leftStick/down");
        UI.Add("FocusLeft", "<Keyboard>/home", "<Gamepad>/leftStick/left");
        UI.Add("FocusRight", "<Keyboard>/end", "<Gamepad>/leftStick/right");
        UI.Add("StickDown", "<Gamepad>/leftStick/down");
        UI.Add("West", "<Keyboard>/space", "<Gamepad>/buttonWest");
        UI.Add("North", "<Keyboard>/insert", "<Gamepad>/buttonNorth");
    }

    public BoundAction? Find(string? map, string? action) =>
        action == null ? null : (map == Player.Name ? Player : map == UI.Name ? UI : null)?.Get(action);

    /// <summary>The game's action of that name: "UI/Submit".</summary>
    public static BoundAction? Find(string reference)
    {
        // Splits at the first slash: in "UI/Submit" it is at 2, which leaves "UI" and "Submit".
        int slash = reference.IndexOf('/');
        return slash < 0 ? null : GameInput.Instance?.inputActions.Find(reference[..slash], reference[(slash + 1)..]);
    }
}
