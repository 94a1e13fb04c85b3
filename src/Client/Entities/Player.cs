namespace Everglow.Entities;

/// <summary>A player, this one or another.</summary>
public sealed class Player : Entity
{
    public Player(ComUserData data)
    {
        SetUserData(data);
        addPlayer(this);
    }

    public string Name { get; private set; } = "";
    public int ID { get; private set; }
    public int Level { get; private set; }
    public int accessLevel { get; private set; }
    public int HP { get; private set; }
    public int MaxHP { get; private set; }
    public ComUserData Data { get; private set; } = null!;

    public string TargetString => "p:" + ID.ToString(CultureInfo.InvariantCulture);

    public void SetUserData(ComUserData data)
    {
        Data = data;
        (Name, ID, Level, accessLevel) = (data.Name ?? "", data.uid, data.intLevel, data.intAccessLevel);
        (MaxHP, HP) = (data.intHPMax, Math.Clamp(data.intHP, 0, Math.Max(0, data.intHPMax)));
    }

    public bool hasAccess(int level) => accessLevel >= level;
    public bool isStaff() => accessLevel > 30;

    public static void createMainPlayer(ComUserData data) => mainPlayer = new Player(data);
}
