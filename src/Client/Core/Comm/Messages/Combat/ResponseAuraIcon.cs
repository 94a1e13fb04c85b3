/*
 * Updates the aura icons of one target, provided that it is found and in the same frame.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAuraIcon : Response
{
    public string? Target;
    public bool clear;
    public List<AuraIconData>? entries;

    public ResponseAuraIcon() => Cmd = "AuraIcon";

    public override void Execute()
    {
        if (NodeKeys.Find(Target) is not { } it || !it.inSameFrame()) return;
        // Clears before applying, so that one message can replace the whole set.
        if (clear) it.AuraIcons.Clear();
        foreach (var aura in entries ?? []) it.AuraIcons.Apply(aura);
    }
}
