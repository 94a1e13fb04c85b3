using System.ComponentModel;
using Newtonsoft.Json;

namespace Everglow.Story;

/// <summary>The dialog of an NPC, as the server sent it.</summary>
public sealed class ApopData
{
    public int ID;
    public int nextElementId;
    public string? name;
    /// <summary>The address of a picture behind the dialog.</summary>
    public string? bgImage;
    public float bgImageScale;
    /// <summary>The panels that open with it, by <see cref="ApopPanelData.PID"/>.</summary>
    /// <remarks>The first number is also a position in <see cref="panels"/>.</remarks>
    public List<int>? startingPanels;
    public List<ApopPanelData>? panels;
    /// <summary>Who speaks; only the first one is shown.</summary>
    public List<ApopActorData>? actors;
    /// <summary>1 stops the game for the talk and hides everything else.</summary>
    [DefaultValue(1)] public int freezeClient = 1;
    /// <summary>Whether it shows nothing, but does what its first button says.</summary>
    public bool IsSingleAction;

    [PerVisit] static readonly Dictionary<int, ApopData> ApopCache = [];

    /// <summary>Raised when dialogs have been received.</summary>
    [field: PerVisit] public static Signal OnApopDataUpdated { get; } = new();

    public static ApopData? GetApopData(int apopID) => ApopCache.GetValueOrDefault(apopID);
    public static void Clear() => ApopCache.Clear();

    /// <summary>Reads dialogs from their texts, on any thread. A broken one is left out.</summary>
    public static Dictionary<int, ApopData> Read(IReadOnlyDictionary<int, string> texts)
    {
        var read = new Dictionary<int, ApopData>();
        foreach (var (id, text) in texts)
            try
            {
                if (Wire.Read<ApopData>(text) is { } dialog) read[id] = dialog;
            }
            catch (Exception error) when (error is JsonException or InvalidDataException)
            {
                Log.Error($"dialog {id} cannot be read: {error.Message}");
            }
        return read;
    }

    public static void AddApopData(IReadOnlyDictionary<int, ApopData> apopDataCollection)
    {
        foreach (var (id, dialog) in apopDataCollection) ApopCache[id] = dialog;
        OnApopDataUpdated.Raise();
    }

    internal ApopActorData? Speaker => actors?.FirstOrDefault();

    ApopPanelData? FirstPanel => startingPanels is [var first, ..] && first >= 0 ? panels?.ElementAtOrDefault(first) : null;

    /// <summary>What a dialog with <see cref="IsSingleAction"/> does.</summary>
    internal ApopButtonData? FirstButton => FirstPanel?.elements?.OfType<ApopButtonData>().FirstOrDefault();

    IEnumerable<ApopButtonData> QuestButtons => (panels ?? []).SelectMany(static panel => panel.elements ?? []).OfType<ApopButtonData>()
        .Where(static button => button.action == ApopButtonActions.ShowQuests);

    /// <summary>Whether the NPC can be talked to now.</summary>
    public bool IsAvailable(int npcID) => !IsSingleAction || FirstButton?.IsAvailable(npcID) != false;

    /// <summary>The quests that it offers in the NPC's name.</summary>
    public List<Quest> GetAllQuests(int npcID) => [.. QuestButtons.SelectMany(button => button.GetAvailableQuests(npcID))];

    /// <summary>The quests that its buttons name.</summary>
    public List<int> GetQuestAllIDs() => [.. QuestButtons.SelectMany(static button => button.targets ?? [])];

    /// <summary>The quest that opens together with the dialog, and whether the dialog then has nothing else to say.</summary>
    internal (Quest Quest, bool IsAll)? PriorityQuest(int npcID)
    {
        var offered = GetAllQuests(npcID);
        var quest = offered.Find(quest => quest.TurnInNPCID == npcID && quest.IsAccepted)
            ?? offered.Find(static quest => quest.BeginsSaga && !quest.IsAccepted && quest.isQuestAvailable());
        int answers = FirstPanel?.elements?.OfType<ApopButtonData>()
            .Count(button => button.action != ApopButtonActions.CloseApop && button.IsAvailable(npcID)) ?? 0;
        if (quest == null || answers == 0 || answers > 1 && !quest.IsMainStoryline && !quest.IsReadyForTurnin()) return null;
        return (quest, answers == 1);
    }
}

/// <summary>Somebody who speaks in a dialog, and how large he stands beside it.</summary>
public sealed class ApopActorData
{
    public int npcid;
    public string? name;
    public string? subtitle;
    public int targetNode;
    public string? side;
    public int xOffset;
    public int yOffset;
    public float scale;
    public string? animation;
}

/// <summary>A column of texts and answers.</summary>
public sealed class ApopPanelData
{
    public int PID;
    public string? name;
    /// <summary>Its column. 1 is the main one, with the speaker's name; a new panel takes the place of the one in its column.</summary>
    public int panelPosition;
    public bool hidePanelBG;
    public string? changeApopBG;
    public float changeApopBGScale;
    public bool restoreBGOnClose;
    public float addVerticalSpacing;
    public bool noTween;
    public string? tweenFrom;
    public bool overwritable;
    /// <summary>The button that is pressed as soon as the panel opens; -1 for none.</summary>
    [DefaultValue(-1)] public int autoButton = -1;
    public List<ApopElementData>? elements;
}
