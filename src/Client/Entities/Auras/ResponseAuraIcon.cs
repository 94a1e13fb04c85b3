/*
 * Brings the aura list of a nearby entity up to date from a server message.
 */
namespace Everglow.Entities;

public sealed class ResponseAuraIcon : Response
{
    public string? Target;
    public bool clear;
    public List<AuraIconData>? entries;

    public ResponseAuraIcon() => Cmd = "AuraIcon";

    public override void Execute()
    {
        if (Entity.mainPlayer == null || Entity.Nearby(Target) is not { } owner || !owner.inSameFrame()) return;
        // Clearing first makes the entries a full replacement; otherwise they merge by name and
        // caster.
        if (clear) owner.AuraIcons.Clear();
        foreach (var aura in entries ?? []) owner.AuraIcons.Apply(aura);
    }
}
