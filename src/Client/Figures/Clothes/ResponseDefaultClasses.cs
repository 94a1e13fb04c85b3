/*
 * Holds one text for each of four classes; executing a response makes it Latest in place of the
 * former.
 */
namespace Everglow.Figures;

public sealed class ResponseDefaultClasses : Response
{
    public string? Rogue;
    public string? Warrior;
    public string? Mage;
    public string? Healer;

    public ResponseDefaultClasses() => Cmd = "defaultclasses";

    [field: PerVisit] public static ResponseDefaultClasses? Latest { get; private set; }

    public override void Execute() => Latest = this;
}
