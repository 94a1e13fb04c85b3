using Everglow.Input;

namespace Everglow.Ui;

/// <summary>What of the game can be held, so that the player does without it for a while.</summary>
[Flags]
public enum Held
{
    Nothing = 0,
    /// <summary>Walking, skills, clicks on the world, what lies underfoot, and the keys that open windows.</summary>
    Keys = 1,
    /// <summary>The keys of the options and of the hero's sheet, and those that lead through windows.</summary>
    Windows = 2,
    /// <summary>The HUD, with the names and marks over people, and all other hints in the world.</summary>
    Hud = 4,
    /// <summary>The chat, and the keys that open it.</summary>
    Chat = 8,
    /// <summary>All entities of the map.</summary>
    People = 16,
    /// <summary>What the player can press in the world, such as the arrows of exits.</summary>
    Things = 32,
    /// <summary>The joystick alone. It also goes with the keys.</summary>
    Joystick = 64,
    /// <summary>For what fills the screen.</summary>
    Screen = Keys | Hud | Chat,
}

/// <summary>Who holds what of the game. It comes back when nobody holds it any more.</summary>
public static class GameHold
{
    [PerVisit] static readonly Dictionary<object, Held> shares = [];
    [PerVisit] static Held held;

    /// <summary>Raised with what the player has lost, or has back.</summary>
    public static Signal<Held> Changed { get; } = new();

    /// <summary>Whether somebody holds any of this.</summary>
    public static bool Has(Held what) => (held & what) != 0;

    /// <summary>Whether a photo, a film, furniture or an editor has the whole screen. No window opens then that was asked for before.</summary>
    public static bool IsScreenTaken => Has(Held.Windows) && Has(Held.Hud);

    extension(Component holder)
    {
        /// <summary>Holds this, and nothing else, until the component is disabled or destroyed.</summary>
        public void Hold(Held what)
        {
            if (shares.ContainsKey(holder)) Share(holder, what);
            else if (what != Held.Nothing && holder.IsRunning)
            {
                holder.AtEnd(() => Share(holder, null));
                Share(holder, what);
            }
        }
    }

    extension(InputManager)
    {
        /// <summary>For scripts, which know one switch for all of them.</summary>
        public static void DisableInput() => Share(typeof(InputManager), Held.Keys);
        /// <summary>Takes back <see cref="DisableInput"/>; what others hold, they keep.</summary>
        public static void EnableInput() => Share(typeof(InputManager), null);
    }

    static void Share(object holder, Held? what)
    {
        if (what is { } share) shares[holder] = share;
        else shares.Remove(holder);
        var before = held;
        held = Held.Nothing;
        foreach (var part in shares.Values) held |= part;
        if (held != before) Changed.Raise(held ^ before);
    }
}
