namespace Everglow.Story;

/// <summary>What the world map shows: its screens, the descriptions beside them, and the long stories.</summary>
public sealed class MapData
{
    public List<MapScreen> MapScreens = [];
    public List<MapPanels> MapPanels = [];
    public List<StoryGuide> StoryGuides = [];
}

public sealed class MapScreen
{
    /// <summary>The description that belongs to it.</summary>
    public int MapDescription;
    public string? backgroundImage;
    public float backgroundScale = 1;
    public List<MapNode> mapButtons = [];
}

/// <summary>Something on the map that can be clicked.</summary>
public class MapNode
{
    public int ID;
    public float xpos, ypos;
    public string? lockedName, activeName, completeName;
    public ApopButtonActions Action;
    /// <summary>The screen, description or dialog that it leads to.</summary>
    public int MapPanelIndex;
    public string? commandString;
    public int cutsceneID;
    /// <summary>JSON arrays of requirements: what it wants before it opens, and all that there is to do.</summary>
    public string? lockRequirementData, completeRequirementData;
    public bool showProgressBarNumbers, showProgressBarWhenLocked, showProgressBarWhenActive, showProgressBarWhenComplete;

    Requirements? wants, deeds;

    internal Requirements Wants => wants ??= Requirements.CreateRequirements(lockRequirementData);
    /// <summary>What its progress counts.</summary>
    internal Requirements Deeds => deeds ??= Requirements.CreateRequirements(completeRequirementData ?? lockRequirementData);
    internal bool IsLocked => !Wants.hasRequirements();
    internal bool ShowsProgress => Choose(showProgressBarWhenLocked, showProgressBarWhenActive, showProgressBarWhenComplete);

    /// <summary>What fits the player's progress; most data say only how it is in the end.</summary>
    internal string Tell(string? locked, string? active, string? complete) => Choose(locked, active, complete) ?? complete ?? "";

    T Choose<T>(T locked, T active, T complete) => IsLocked ? locked : Deeds.hasRequirements() ? complete : active;
}

public sealed class MapPanels
{
    public string? lockedName, activeName, completeName, lockedDescription, activeDescription, completeDescription;
    /// <summary>Whether it shows how far the player has come.</summary>
    public bool progressBar;
    /// <summary>Whose progress it tells: the number of a place on the present screen, or of one of its own buttons.</summary>
    public int reqTarget;
    public bool reqTargetIsNode;
    /// <summary>What the player can do there.</summary>
    public List<MapListButton> mapListButtons = [];
}

public sealed class MapListButton : MapNode
{
    /// <summary>Whether it stands at the lower edge of the description.</summary>
    public bool bottomAnchor;
}

public sealed class StoryGuide
{
    public int GuideDescription;
    public List<MapCard> mapCards = [];
}

/// <summary>One of the long stories.</summary>
public sealed class MapCard : MapNode
{
    public string? levelDetails, storyImage;
    public float storyImageScale = 1;
}
