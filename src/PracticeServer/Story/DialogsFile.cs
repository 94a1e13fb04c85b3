namespace Everglow.PracticeServer;

enum ButtonAction
{
    Next, Prev, Goto, CloseApop, ItemShop, HairShop, EnhanceShop, ShowQuests, ShowFrontMovie, Join, Nothing, MoveTo, ApopList, Link,
    MapPanel, MapScreen, OpenApop, OpenCutscene, Qreset, Chat, OpenCinematic, MoveCell, Reset, ClosePanel, OpenHouseInventory,
    StatueGenerate, OpenBank, LoadApop
}

/// <summary>All of "dialogs.json".</summary>
sealed record DialogsFile(string about, Dictionary<string, Dialog> dialogs) : Entry;

sealed record Dialog(int ID, string name, int[] startingPanels, Speaker[] actors, Panel[] panels, int nextElementId, bool? IsSingleAction,
    int? freezeClient, string? bgImage, float? bgImageScale) : Entry
{
    public IEnumerable<DialogElement> Buttons => panels.SelectMany(panel => panel.elements).Where(element => element.action != null);
}

sealed record Speaker(int npcid, string name, string subtitle, float scale);
sealed record Panel(int PID, int panelPosition, DialogElement[] elements, int? autoButton);
sealed record DialogElement(int ID, string type, string? text, Requirement[]? requirements, string? color, ButtonAction? action,
    string? label, int[]? targets, int? intMin, string? lockedLabel, int? lockedMode, string? lockedMsg, bool? staffed, string? sfxString,
    string? subtitle, bool? hideLead, string? changeNameplate, bool? addNameplate, string? link, float? scale, int? intMax, string? strData,
    string? changeBoxColor, string? nameplateBoxColor, string? nameplateTextColor, string? changeSubtitle, string? iconOverride);

/// <summary>A condition for showing an element of a dialog, an NPC or an offer.</summary>
sealed record Requirement(string Type, int? ID, int? ItemID, int? Qty, JToken? Operator, int? QOID, string? Val, bool? Flag, int? Index,
    int? Rank, int? Level, string? FailMessage, int? QuestID) : Entry;
