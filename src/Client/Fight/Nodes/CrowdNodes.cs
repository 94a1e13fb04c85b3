using Everglow.Entities;
using Everglow.Figures;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

// These act on all players in the cell, on this client's screen only.

static class Crowd
{
    /// <summary>Applies one of several names to each player around, picked anew for each.</summary>
    public static void ForEach(Entity caster, JObject node, string key, Action<Player, string> act)
    {
        string[] picks = node.Read(key, "").Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        if (!caster.isMainPlayer || picks.Length == 0) return;
        foreach (var player in Entity.AllPlayers().ToArray())
        {
            bool isHere = player is { currentState: not Entity.State.Dead } && player.inSameFrame() && player.eGO.IsAlive();
            if (isHere && player.animation.IsAlive()) act(player, picks[Game.seed.Next(picks.Length)]);
        }
    }
}

static class NodeCrowdSay
{
    public static void Execute(Entity caster, int instanceID, JObject node) =>
        Crowd.ForEach(caster, node, "Messages", static (player, line) => UIChatActions.SpawnBubble(player.Name, line));
}

static class NodeCrowdEmote
{
    public static void Execute(Entity caster, int instanceID, JObject node) => Crowd.ForEach(caster, node, "Emotes",
        static (player, emote) => player.doEmote(EmoteManager.Instance?.GetEmote(emote)?.animationState ?? emote, true));
}

static class NodeMessage
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer) return;
        UIMessageBox.Show(node.Need<string>("Title"), node.Need<string>("Text"));
    }
}
