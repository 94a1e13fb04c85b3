using System.Xml.Linq;

namespace Everglow.PracticeServer;

/// <summary>What clients can show and play, by the names that messages use.</summary>
sealed class ClientContent
{
    public ClientContent(string folder)
    {
        string archives = Path.Combine(folder, "Archives"), characters = Path.Combine(archives, "characters");
        Effects = [.. Templates(characters).Concat(Templates(Path.Combine(archives, "classes")))
            .Select(file => Path.GetFileNameWithoutExtension(file).Replace("_Appear", "").Replace("_Exit", ""))
            .Except(["Person", "CustomizableCharacter"])];
        Sounds = Names(Templates(Path.Combine(folder, "Resources", "Engine Sounds")), "Object");

        string person = Path.Combine(characters, "Person.xml");
        PeoplesPoses = Names([person], "State");
        Poses = [.. Names(Templates(Path.Combine(archives, "monsters")), "State"), .. PeoplesPoses];
        States = Names(Templates(archives), "State");
        var shots = XDocument.Load(Path.Combine(folder, "Art", "Moves", "people.xml")).Descendants("Move")
            .Where(move => move.Elements("Mark").Any(mark => (string?)mark.Attribute("name") == "ShowSpellGraphic"))
            .Select(move => $"clips/{(string?)move.Attribute("name")}").ToHashSet();
        Shots = [.. XDocument.Load(person).Descendants("State").Where(state => shots.Contains((string?)state.Attribute("clip") ?? ""))
            .Select(Name)];
    }

    public HashSet<string> Effects { get; }
    public HashSet<string> Sounds { get; }

    public HashSet<string> PeoplesPoses { get; }

    /// <summary>The animations of people and monsters.</summary>
    public HashSet<string> Poses { get; }

    /// <summary>All animations of archives.</summary>
    public HashSet<string> States { get; }

    /// <summary>The animations of people that send projectiles.</summary>
    public HashSet<string> Shots { get; }

    static string[] Templates(string folder) => Directory.GetFiles(folder, "*.xml", SearchOption.AllDirectories);
    static HashSet<string> Names(IEnumerable<string> files, string kind) =>
        [.. files.SelectMany(file => XDocument.Load(file).Descendants(kind)).Select(Name)];
    static string Name(XElement element) => (string?)element.Attribute("name") ?? "";
}
