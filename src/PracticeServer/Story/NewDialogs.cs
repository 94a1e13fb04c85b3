namespace Everglow.PracticeServer;

/// <summary>The dialogs that staff have given to people who had none.</summary>
sealed class NewDialogs(GameWorld world) : StaffRecords("dialogs")
{
    /// <summary>Those that nobody has yet.</summary>
    readonly HashSet<int> free = [];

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
        Keep(world, $"{id}", dialog);
        free.Add(id);
        return id;
    }

    /// <summary>Lets the first who gets a new dialog speak under his own name, which need not be that of his kind.</summary>
    /// <param name="being">His record on a pad.</param>
    public void GiveTo(JObject being)
    {
        if (MapPads.Number(being["apopID"]) is { } id && free.Remove(id)) Sign(id, being);
    }

    /// <summary>Somebody has another name now, and says so, if he has a new dialog in which he had the former one.</summary>
    public void Rename(JObject being, string former)
    {
        if (MapPads.Number(being["apopID"]) is { } id && Has(id)
            && world.Data.Dialogs.dialogs.GetValueOrDefault($"{id}")?.name == former) Sign(id, being);
    }

    void Sign(int id, JObject being)
    {
        var dialog = world.Data.Dialogs.dialogs[$"{id}"].Copy();
        var speaker = dialog["actors"]![0]!;
        if (MapPads.Number(being["ID"]) != (int?)speaker["npcid"]) return;
        dialog["name"] = speaker["name"] = $"{being["Name"]}";
        speaker["subtitle"] = $"{being["Subtitle"]}";
        Open($"{id}", dialog);
        Keep(world, $"{id}", dialog);
    }

    void Open(string id, JObject json)
    {
        var dialog = json.ToObject<Dialog>()!;
        dialog.Json = json;
        world.Remember(world.Data.Dialogs.dialogs, id);
        world.Data.Dialogs.dialogs[id] = dialog;
    }

    protected override void Use(string id, JToken record, Action<string> leftOut)
    {
        int speaker = (int)record["actors"]![0]!["npcid"]!;
        if (!world.Data.Kinds.ContainsKey(speaker)) throw new InvalidDataException($"there is no NPC {speaker}");
        Open(id, (JObject)record);
    }
}
