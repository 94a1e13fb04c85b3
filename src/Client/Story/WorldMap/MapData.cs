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
    public float xpos, ypos;
    public string? completeName;
    public ApopButtonActions Action;
    /// <summary>The screen, description or dialog that it leads to.</summary>
    public int MapPanelIndex;
    public string? commandString;
    public int cutsceneID;
}

public sealed class MapPanels
{
    public string? completeName, completeDescription;
}

public sealed class StoryGuide
{
    public int GuideDescription;
    public List<MapCard> mapCards = [];
}

/// <summary>One of the long stories.</summary>
public sealed class MapCard : MapNode
{
    public string? activeName, levelDetails, storyImage;
    public float storyImageScale = 1;
}
