namespace Everglow.PracticeServer;

/// <summary>Changed forms and transparency of players, for clients that arrive later.</summary>
static class Shapes
{
    /// <summary>Stores the changes of appearance in an attack; returns true if it changes the player's form.</summary>
    public static bool Remember(Hero hero, JObject attack)
    {
        foreach (var node in attack["Nodes"]!.Where(n => (string?)n["Name"] == "AuraOpacity"))
            if ((float)node["Opacity"]! is < 1 and var opacity) hero.Opacity[(string)node["AuraName"]!] = opacity;
            else hero.Opacity.Remove((string)node["AuraName"]!);
        if (attack["Nodes"]!.LastOrDefault(n => (string?)n["Name"] == "MonTransform") is not { } form) return false;
        hero.Shape = form["Linkage"] == null ? [] : new JObject
        {
            ["monTransformBundle"] = form["Bundle"], ["monTransformLinkage"] = form["Linkage"], ["monTransformScale"] = form["Scale"],
            ["monTransformButtonIcon"] = form["NPCButton"]?["Icon"], ["monTransformButtonApopID"] = form["NPCButton"]?["ApopID"]
        };
        return hero.Shape.Count > 0;
    }

    /// <summary>Adds the changed appearance to a message about a player.</summary>
    public static JObject Tell(Hero hero, JObject message)
    {
        message.Merge(hero.Shape);
        if (hero.Opacity.Count > 0) message["auraOpacity"] = new JObject(hero.Opacity.Select(aura => new JProperty(aura.Key, aura.Value)));
        return message;
    }

    public static void TurnBack(Hero hero)
    {
        if (hero.Shape.Count == 0) return;
        hero.Shape = [];
        Casts.Show(hero, new JArray(new JObject { ["Name"] = "MonTransform", ["detransform"] = true, ["VFX"] = "Magic" }));
    }
}
