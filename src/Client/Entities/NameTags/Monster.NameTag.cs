/*
 * Gives a monster its name tag and keeps text, colour and developer details in step with its
 * state. createNameTag hangs the tag, listens to DevMode.Changed and runs ApplyNameTagState, which
 * runs again at each change of that mode. DropNameTag ends the listening.
 */
using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Entities;

public sealed partial class Monster
{
    static readonly Color Leashing = new(1, 0.93f, 0), Fallen = new(0.5f, 0.5f, 0.5f);
    static readonly Color Hostile = new(1, 0, 0), Friendly = new(0, 1, 0), Neutral = new(1, 0.92156863f, 0.015686275f);

    /// <summary>Red on dark can hardly be read in a wood.</summary>
    static readonly Color LightEdge = new(1, 0.965f, 0.886f), DarkEdge = new(0.031f, 0.09f, 0.102f);

    SceneObject? devInfoBox;

    /// <summary>Names of neutral monsters and NPCs are shown to developers only.</summary>
    public bool IsNamed => DevMode.IsOn || reactionType is ReactionType.Hostile or ReactionType.Friendly;

    public override void createNameTag()
    {
        // Null also means that a tag already hangs, so a second call adds no second listener, bar
        // or icon row. The number of the monster goes into the object's name, not into the text.
        if (HangNameTag("UI/DevNameText", "NameAttach", Name + monMapID.ToString()) is not { } tag) return;
        DevMode.Changed.Add(ApplyNameTagState);
        ApplyNameTagState();
        if (isHostile) NameTagHealthBar.Attach(this, tag.Transform, -1, true);
        // The mark of its dialog takes the place above the name.
        bool isClear = apopID < 1 || reactionType == ReactionType.NonInteractive;
        // With an apopID of 5, a hostile monster gets -46 and a friendly one -34; with 0, or when
        // non-interactive, it gets 36.
        AuraIconRow.AttachWhenNeeded(this, tag.Transform, -1, new Vector2(0, isClear ? 36 : isHostile ? -46 : -34));
    }

    protected override void DropNameTag()
    {
        DevMode.Changed.Remove(ApplyNameTagState);
        base.DropNameTag();
    }

    void ApplyNameTagState()
    {
        if (nameTag.OrNull()?.Get<TextLabel>() is not { } text) return;
        // An unnamed monster gets empty text instead of a hidden tag, since the health bar and the
        // aura icons are children of the tag.
        text.Text = IsNamed ? Name : "";
        updateNameColor();
        SetDevInfo(DevMode.IsOn ? DevHoverInfo() : "");
    }

    string DevHoverInfo() =>
        $"NPC ID: {ID}\nPad: {monMapID}{(StaffOnly ? "\n<color=#5FFF4E>Staff Only</color>" : "")}\nBID: {Bundle?.ID}\n{Linkage}";

    void SetDevInfo(string text)
    {
        // The box is made when there is first something to show, and afterwards only switched on
        // and off. The caller has already checked that nameTag is alive.
        if (text != "" && !devInfoBox.IsAlive()) devInfoBox = Templates.Make("UI/Dev/MonsterInfo", nameTag!.Transform);
        if (!devInfoBox.IsAlive()) return;
        devInfoBox.IsActive = text != "";
        if (devInfoBox.Get<UIFollowObject>() is { } follow) follow.followObject = eGO.OrNull()?.Transform;
        if (devInfoBox.Get<DevInfoRaiseOnTarget>() is { } raise) raise.owner = this;
        if (devInfoBox.GetBelow<TextLabel>(true) is { } label) label.Text = text;
    }

    internal override void updateNameColor()
    {
        if (nameTag.OrNull()?.Get<TextLabel>() is not { } text) return;
        // Death goes before leashing, and both before the reaction, so a dead hostile monster is
        // grey.
        text.Color = currentState == State.Dead ? Fallen : isLeashing ? Leashing : reactionType switch
        {
            ReactionType.Hostile => Hostile,
            ReactionType.Friendly => Friendly,
            _ => Neutral,
        };
        // Compares the colour just chosen, not the reaction, so a hostile monster that is leashing
        // gets the dark edge.
        if (text.Object.Get<Outline>() is { } edge) edge.Color = text.Color == Hostile ? LightEdge : DarkEdge;
    }
}
