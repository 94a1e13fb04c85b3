namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAuraIcon : Response
{
    public string? Target;
    public bool clear;
    public List<AuraIconData>? entries;

    public ResponseAuraIcon() => Cmd = "AuraIcon";
}
