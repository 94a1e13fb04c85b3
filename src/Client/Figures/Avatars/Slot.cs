namespace Everglow.Figures;

/// <summary>The parts of a humanoid; templates store the numbers, and objects use the names.</summary>
public enum Slot
{
    backhairskin, backhair, cape, backweapon, backshoulder, backhand, backrobe, backfoot, backthigh, backshin,
    chestskin, chest, hipskin, hip, frontthighskin, frontthigh, frontshinskin, frontshin, idlefootskin, idlefoot,
    frontfootskin, frontfoot, robe, head, headskin = 25, fronthairskin, fronthair, earskin, frontshoulderskin,
    frontshoulder, fronthandskin, fronthand, weapon, eyes, eyescolor, eyeslight, helm, cape_walk, ear, backearskin, backear, eyesblink,
}
