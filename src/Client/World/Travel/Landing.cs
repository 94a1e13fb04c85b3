using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Remembers that the player is on the way into a map, until he can act there.</summary>
/// <remarks>
/// For the server he stands there already, also at the next start. If the map has ended the game at once, or he has given it up, that start
/// leads to the first map. So does the second start after which the game has ended while the map still held him: he may have furnished, or
/// had no wish to see a film to its end.
/// </remarks>
static class Landing
{
    const string Key = "Landing", Doubt = " ?";
    /// <summary>For how many seconds he must have been free, and for how many the map must have held him to be in doubt.</summary>
    const float Settling = 2, Hurry = 3;

    [PerVisit] static string? way;
    [PerVisit] static float held, free;
    [PerVisit] static bool isInDoubt, isGivenUp;
    /// <summary>The map that is left out, in case that the server knows no other.</summary>
    [PerVisit] static ResponseAreaJoin? leftOut;

    static Landing() => Visit.AtEnd(Leave);

    /// <summary>The player wants to get out of a map that does not let him in.</summary>
    public static void GiveUp() => isGivenUp = true;

    /// <summary>The player ends the visit, or the game.</summary>
    public static void Leave()
    {
        if (way == null) return;
        Note();
        way = null;
        Store.Flush();
    }

    /// <summary>Writes down where the next start leads if the game ends now.</summary>
    static void Note()
    {
        bool isShut = isGivenUp || UILoader.IsDriven || isInDoubt && held >= Hurry;
        ServerStore.SetText(Key, isShut ? way! : held >= Hurry ? way + Doubt : "");
    }

    /// <summary>The player is about to see a map.</summary>
    public static void Begin(ResponseAreaJoin map)
    {
        if (leftOut != null && leftOut.strMapName != map.strMapName)
            ChatLines.Add($"<color=red>The last start did not get into {Util.PlainTitle(leftOut.DisplayName)}, so you begin here.</color>");
        leftOut = null;
        free = 0;
        if (way == WayTo(map)) return;
        isInDoubt |= ServerStore.GetText(Key) == WayTo(map) + Doubt;
        way = WayTo(map);
        ServerStore.SetText(Key, way);
        Store.Save();
    }

    static string WayTo(ResponseAreaJoin map) => $"{Entity.myPlayerData.Info?.CharID} {map.strMapName}";

    /// <summary>Goes to the first map instead, if the last start has not got into this one.</summary>
    public static bool Avoids(ResponseAreaJoin map)
    {
        if (way != null || leftOut != null || map.strMapName == Area.StartTown || ServerStore.GetText(Key) != WayTo(map)) return false;
        leftOut = map;
        Area.SendTransfer(Area.StartTown, "", RespawnBind.DefaultFrame, RespawnBind.DefaultPad);
        Game.Instance?.Run(WaitForOther(map));
        return true;
    }

    static IEnumerator<Wait> WaitForOther(ResponseAreaJoin map)
    {
        yield return Wait.Seconds(Area.LongestWait);
        if (leftOut == map) Area.setupMap(map);
    }

    /// <summary>Called in each frame of the visit.</summary>
    public static void Update(bool isFree)
    {
        if (way == null) return;
        float passed = Host.Current.Clock.UnscaledDelta;
        free = isFree && Area.currentArea?.CurrentCell != null ? free + passed : 0;
        // What loads slowly is not to blame.
        if (!isFree && (!UIManager.IsShown("Loader") || UILoader.IsDriven))
        {
            bool wasShort = held < Hurry;
            held += passed;
            if (wasShort && held >= Hurry) Note();
        }
        if (free < Settling) return;
        way = null;
        (isInDoubt, held) = (false, 0);
        ServerStore.SetText(Key, "");
    }
}
