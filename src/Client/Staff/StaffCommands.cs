using Everglow.Editing;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Staff;

// Chat commands for staff only.
static class StaffCommands
{
    const float FastestTime = 100;

    [ChatCommand("level")]
    static void HandleLevel(string[] words)
    {
        if (UIChatActions.PlayerAccessLessThan(40, $"You are level {Entity.mainPlayer?.Level}.")) return;
        Tellum.Instance?.sendRequest(new RequestCmd("level", words));
    }

    [ChatCommand("loot", Access = Access.Developer, Refusal = "")]
    static void HandleLoot(string[] words) => Tellum.Instance?.sendRequest(new RequestCmd("loot", words));

    [ChatCommand("deleteapop")]
    static void HandleDeleteApop(string[] words)
    {
        if (UIChatActions.withTargetMonster(words) is { } all) Tellum.Instance?.sendRequest(new RequestCmd("deleteapop", all));
    }

    [ChatCommand("noclip", Access = Access.Staff, Refusal = "")] static void HandleNoClip() => Entity.mainPlayer?.EnableCollider(false);
    [ChatCommand("clip", Access = Access.Staff, Refusal = "")] static void HandleClip() => Entity.mainPlayer?.EnableCollider(true);
    [ChatCommand("anim", ForArchives = true)] static void HandleAnim(string state) => Entity.mainPlayer?.doEmote(state, false);

    [ChatCommand("scan", Access = Access.Staff, Refusal = "")]
    static void HandleScan()
    {
        var me = Entity.mainPlayer!;
        string text = me.target switch
        {
            null => "No player targeted",
            Player it => $"Targeting ID={it.ID} Name={it.Name} Level={it.Level} Access={it.AccessLevel}"
                + $"  Upgrade={DateTime.Now.AddDays(it.UpgradeDays)}",
            _ => "Sorry, you are not targeting a valid player",
        };
        ResponseChat.ChatUpdate.Raise(new(text, me.Name, "Admin"));
    }

    [ChatCommand("cells", Access = Access.Staff, Refusal = "")]
    static void HandleCells() => new ResponseChat(Area.currentArea?.Cells.Keys ?? Enumerable.Empty<string>()).Execute();

    [ChatCommand("info", Access = Access.Tester, Refusal = "")]
    static void HandleInfo() => ChatLines.Notice($"Info:\n    Game Version: {Main.Version}\n    Platform: {Core.Platform.Name}");

    [ChatCommand("clearcache", Access = Access.Staff, Refusal = "")]
    static void HandleClearCache() => UIChatActions.SpawnBubble(Entity.mainPlayer!.Name, "Cleared Cache: " + ClearCache.Clear());

    [ChatCommand("timescale", Access = Access.Senior, Refusal = "")]
    static void HandleTimeScale(string[] words)
    {
        var clock = Host.Current.Clock;
        if (words is not [_, { Length: > 0 } word, ..])
        {
            Log.Info("Invalid timescale. Setting it to 1");
            clock.Scale = 1;
        }
        else if (!float.TryParse(word, out float factor) || factor is not <= FastestTime)
            throw new ArgumentException($"Time can not run {word} times as fast.");
        else if (factor <= 0) Log.Info("Why would you do that?");
        else
        {
            Log.Info("Setting time scale to :" + word);
            clock.Scale = factor;
        }
    }

    [ChatCommand("dlogin")]
    static void HandleLogin(string name)
    {
        StaffWeb.Name = name;
        ChatLines.Notice("DLogin Set");
    }

    [ChatCommand("dpass")]
    static void HandlePassword(string word)
    {
        if (StaffWeb.KeepKey(word)) ChatLines.Notice("DPass Set");
        else ChatLines.Warn("The word could not be kept.");
    }
}
