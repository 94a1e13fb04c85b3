namespace Everglow.PracticeServer;

/// <summary>The dialogs that staff have given to people who had none.</summary>
sealed class NewDialogs(GameWorld world) : StaffRecords("dialogs")
{
    /// <summary>Makes a dialog in which somebody only greets.</summary>
    /// <returns>Its number.</returns>
    public int Create(Kind speaker)
    {
        int id = NextNumber(number => world.Data.Dialogs.dialogs.ContainsKey($"{number}"));
        var dialog = new JObject
        {
            ["ID"] = id, ["name"] = speaker.Name, ["startingPanels"] = new JArray(1), ["nextElementId"] = 3,
            ["actors"] = new JArray(new JObject
            {
                ["npcid"] = speaker.ID, ["name"] = speaker.Name, ["subtitle"] = speaker.Being.strSubtitle, ["scale"] = 1
            }),
            ["panels"] = new JArray(new JObject
            {
                ["PID"] = 1, ["panelPosition"] = 1, ["elements"] = new JArray(
                    new JObject { ["ID"] = 1, ["type"] = "Bubble", ["text"] = "Hello, @name." },
                    new JObject { ["ID"] = 2, ["type"] = "Button", ["action"] = (int)ButtonAction.CloseApop, ["label"] = "Goodbye" })
            })
        };
        Open($"{id}", dialog);
        Keep($"{id}", dialog);
        return id;
    }

    void Open(string id, JObject json)
    {
        var dialog = json.ToObject<Dialog>()!;
        dialog.Json = json;
        world.Data.Dialogs.dialogs[id] = dialog;
    }

    protected override void Use(string id, JToken record, Action<string> leftOut)
    {
        int speaker = (int)record["actors"]![0]!["npcid"]!;
        if (!world.Data.Kinds.ContainsKey(speaker)) throw new InvalidDataException($"there is no NPC {speaker}");
        Open(id, (JObject)record);
    }
}
