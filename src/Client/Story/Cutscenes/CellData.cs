namespace Everglow.Story;

/// <summary>A cutscene that is shown as a sequence of pages, called cells.</summary>
public sealed class CellData
{
    public int ID;
    public List<int>? leftAvatarIDs;
    public List<int>? rightAvatarIDs;
    public List<CellInstance>? CellInstance;
}

/// <summary>The texts and the speakers of one such page.</summary>
public sealed class CellInstance
{
    public int cellOrder;
    public string? topBoxColor;
    public string? topTextColor;
    public string? topPlateColor;
    public string? topNameColor;
    public bool dontClearTop;
    public bool showTop;
    public string? topText;
    public string? topName;
    public string? topSub;
    public string? bottomBoxColor;
    public string? bottomTextColor;
    public string? bottomPlateColor;
    public string? bottomNameColor;
    public bool dontClearBottom;
    public bool showBottom;
    public string? bottomText;
    public string? bottomName;
    public string? bottomSub;
    public int leftAvatarID;
    public string? leftAvatarEmote;
    public bool dontClearLeftAvatar;
    public int rightAvatarID;
    public string? rightAvatarEmote;
    public bool dontClearRightAvatar;
}
