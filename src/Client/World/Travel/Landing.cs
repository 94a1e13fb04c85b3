using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Remembers that the player is on the way into a map, until he can act there.</summary>
/// <remarks>
/// For the server he stands there already, also at the next start. If the map has not let him in, or has ended the game, that start leads
/// to the first map.
/// </remarks>
static class Landing
{
    const string Key = "Landing";
    /// <summary>For how many seconds he must have been free, and within how many he may have left because he had no wish to wait.</summary>
    const float Settling = 2, Hurry = 3;

    [PerVisit] static string? way;
    [PerVisit] static float begun, free;
    /// <summary>The map that is left out, in case that the server knows no other.</summary>
    [PerVisit] static ResponseAreaJoin? leftOut;

    static Landing() => Visit.AtEnd(Leave);

    /// <summary>The player ends the visit, or the game.</summary>
    public static void Leave()
    {
        if (way == null || Host.Current.Clock.Unscaled - begun >= Hurry) return;
        End();
        Store.Flush();
    }

    /// <summary>The player is about to see a map.</summary>
    public static void Begin(ResponseAreaJoin map)
    {
        if (leftOut != null && leftOut.strMapName != map.strMapName)
            ChatLines.Add($"<color=red>The last start did not get into {Util.PlainTitle(leftOut.DisplayName)}, so you begin here.</color>");
        leftOut = null;
        free = 0;
        if (way == null) begun = Host.Current.Clock.Unscaled;
        if (way == WayTo(map)) return;
        way = WayTo(map);
        ServerStore.SetText(Key, way);
        Store.Save();
    }

    static string WayTo(ResponseAreaJoin map) => $"{Entity.myPlayerData.Info?.CharID} {map.strMapName}";

    /// <summary>Goes to the first map instead, if the last start has not got into this one.</summary>
    public static bool Avoids(ResponseAreaJoin map)
    {
        if (way != null || leftOut != null || ServerStore.GetText(Key) != WayTo(map)) return false;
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
        free = isFree && Area.currentArea?.CurrentCell != null ? free + Host.Current.Clock.UnscaledDelta : 0;
        if (free >= Settling) End();
    }

    static void End()
    {
        way = null;
        ServerStore.SetText(Key, "");
    }
}
