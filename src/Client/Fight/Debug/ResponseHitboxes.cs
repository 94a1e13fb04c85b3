/*
 * Replaces all of ServerHitboxRegistry with the received entries, so an entity missing from the
 * list loses its box, and a null list leaves none.
 */
namespace Everglow.Fight;

public sealed class ResponseHitboxes : Response
{
    public List<HitboxEntry>? entries;

    public ResponseHitboxes() => Cmd = "hitboxes";

    public override void Execute()
    {
        ServerHitboxRegistry.Clear();
        ServerHitboxRegistry.Apply(entries);
    }
}

public sealed class HitboxEntry
{
    public string? ts;
    public float x;
    public float y;
    public float halfW;
    public float halfH;
}
