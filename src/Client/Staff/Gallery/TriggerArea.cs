/*
 * Stay sets glow to full while something is inside, and OnUpdate lets it fade and turns it into
 * the ground's opacity. Enter and Exit only write notes.
 */
using Everglow.Engine.Physics;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Glows while something is in it, and reports who enters and leaves.</summary>
public sealed class TriggerArea : Component, ITrigger
{
    [Required] public PageNotes? Notes;
    [Required] public Image? Ground;

    float glow;

    void ITrigger.Enter(Collider other) => Notes!.Say($"{Object.Name}: <color=#7FE3D2>{other.Object.Name} comes</color>");
    void ITrigger.Stay(Collider other) => glow = 1;
    void ITrigger.Exit(Collider other) => Notes!.Say($"{Object.Name}: {other.Object.Name} goes");

    protected override void OnUpdate()
    {
        // Without a new Stay, the glow is gone after a third of a second, and alpha has sunk from
        // 0.55 to 0.15.
        glow = Num.MoveTowards(glow, 0, Clock.Delta * 3);
        Ground!.Color = Ground.Color with { A = 0.15f + 0.4f * glow };
    }
}
