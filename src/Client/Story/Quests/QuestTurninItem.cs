using Everglow.Entities;

namespace Everglow.Story;

/// <summary>One objective of a quest.</summary>
public sealed class QuestTurninItem
{
    public int ItemID;
    public int Quantity;
    public string? Name;
    public int QOID;
    public QuestObjectiveType QOType;
    /// <summary>
    /// What it is about, separated by commas: an item, a dialog and the cutscene before it, or names that map scripts use.
    /// </summary>
    public string? RefIDs;

    string[] References => string.IsNullOrEmpty(RefIDs) ? [] : RefIDs.Split(',');

    /// <summary>The item that must be handed over; null for an objective that the server counts.</summary>
    public int? WantedItem =>
        QOType == QuestObjectiveType.Turnin && int.TryParse(RefIDs, NumberStyles.Integer, null, out int id) ? id : null;

    public bool RefsContains(string refString) => Array.IndexOf(References, refString) >= 0;
    /// <summary>A reference as a number, or -1.</summary>
    public int GetRefInt(int position) => References.ElementAtOrDefault(position) is { } text && Util.IsInt(text) ? int.Parse(text) : -1;

    /// <summary>How many the player has, of those needed.</summary>
    public int Have =>
        WantedItem is { } item ? Entity.myPlayerData.playerInventory.getItemQuantity(item)
            : PlayerQuestData.Mine.getObjectiveQuantity(QOID);
    public bool IsDone => Have >= Quantity;
    /// <summary>The line of a list: "2/5 Lamp Oil".</summary>
    public string DisplayMessage => StringReplace.Replace($"{Math.Min(Have, Quantity)}/{Quantity} {Name}");
}
