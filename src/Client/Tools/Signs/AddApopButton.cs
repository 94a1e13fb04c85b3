/*
 * Lets an editor create a dialog for an NPC that has none. AddTo checks the NPC and the player's
 * access, then attaches a sign that knows the NPC's number and address. A press leads through
 * Clicked and a confirmation to SendCreateApopRequest, which asks the staff server for a dialog
 * and then requests that the NPC be given its ID.
 */
using System.Numerics;
using Everglow.Editing;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Staff;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Tools;

/// <summary>The sign over an NPC without a dialog, with which staff give him one.</summary>
public sealed class AddApopButton : Component, IWorldPress
{
    [CodeOnly] public int NPCID;
    [CodeOnly] public string TargetString = "";
    /// <summary>Whether a dialog was asked for. It may exist although no answer came; then there is no second attempt.</summary>
    bool clicked;

    internal static void AddTo(Monster it, ButtonAttach place)
    {
        if (it is not { apopID: < 1, reactionType: not Entity.ReactionType.NonInteractive }) return;
        if (Entity.mainPlayer?.hasAccess(Access.Editor) != true) return;
        if (place.ButtonInstance.IsAlive() || Templates.Make("Prefab/NPCAddApop") is not { } sign) return;
        if (sign.GetBelow<AddApopButton>(true) is { } button) (button.NPCID, button.TargetString) = (it.ID, it.TargetString);
        place.Attach(sign);
    }

    void IWorldPress.OnWorldPress(Vector2 world) => Clicked();

    [Bindable]
    public void Clicked()
    {
        // Only the confirmed request sets this, so cancelling leaves the sign usable.
        if (clicked) return;
        if (!StaffWeb.HasLogin) ChatLines.Warn("Login Required:  use /dlogin and /dpass to enter your credentials.");
        else UIConfirmation.Ask("Create New Apop", $"Are you sure you want to create a new Apop for NPC {NPCID}?",
            "Create", SendCreateApopRequest, "Cancel");
    }

    async void SendCreateApopRequest()
    {
        // Set before the await, so that presses during the wait do nothing.
        clicked = true;
        var answer = await StaffWeb.Send("tweak/CreateNewApop", ("npcID", NPCID.ToString()));
        if (!answer.IsDone || ReadID(answer.Text) is not { } id)
        {
            // A missing answer keeps the sign blocked; after other failures it can be pressed
            // again.
            clicked = answer.IsMissing;
            Log.Warning($"NPC {NPCID} got no dialog: {answer.Report}");
            ChatLines.Warn($"NPC {NPCID} got no dialog. {Util.PlainTitle(answer.Report)}");
            return;
        }
        ChatLines.Notice($"New Apop ID: {id}");
        // In another map somebody else may have the same address.
        var npc = Area.currentArea?.GetMonsterByTargetString(TargetString);
        // An NPC that is gone gives null, which also differs from NPCID.
        if (Entity.mainPlayer is not { } player || npc?.ID != NPCID) return;
        player.target = npc;
        Tellum.Instance?.sendRequest(new RequestMonsterEdit("dbapop", npc.ID, npc.monMapID, player.direction, $"{id}"));
    }

    /// <summary>
    /// Both {"ID": 57} and {"ID": "57"} give 57; broken JSON, a missing ID or a nested one gives
    /// null.
    /// </summary>
    static int? ReadID(string text)
    {
        try { return int.TryParse((string?)(JObject.Parse(text)["ID"] as JValue), out int id) ? id : null; }
        catch (JsonException) { return null; }
    }
}
