namespace Everglow.World;

public sealed class ResponseDefaultClasses : Response
{
    public string? Rogue;
    public string? Warrior;
    public string? Mage;
    public string? Healer;

    public ResponseDefaultClasses() => Cmd = "defaultclasses";

    public override void Execute() => Game.defaultClasses = this;
}
