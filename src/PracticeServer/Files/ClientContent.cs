using System.Xml;
using System.Xml.Linq;

namespace Everglow.PracticeServer;

/// <summary>What clients can show and play, by the names that messages use.</summary>
sealed class ClientContent
{
    readonly string folder;

    public ClientContent(string folder)
    {
        this.folder = folder;
        string archives = Path.Combine(folder, "Archives"), characters = Path.Combine(archives, "characters");
        Effects = [.. Templates(characters).Concat(Templates(Path.Combine(archives, "classes")))
            .Select(file => Path.GetFileNameWithoutExtension(file).Replace("_Appear", "").Replace("_Exit", ""))
            .Except(["Person", "CustomizableCharacter"])];
        Sounds = Names(Templates(Path.Combine(folder, "Resources", "Engine Sounds")), "Object");

        string person = Path.Combine(characters, "Person.xml");
        PeoplesPoses = Names([person], "State");
        Poses = [.. Names(Templates(Path.Combine(archives, "monsters")), "State"), .. PeoplesPoses];
        States = Names(Templates(archives), "State");
        var shots = Open(Path.Combine(folder, "Art", "Moves", "people.xml")).Descendants("Move").Where(Shoots)
            .Select(move => $"clips/{Name(move)}").ToHashSet();
        // A clip can also be written by hand, as a file of its own.
        bool IsShot(string clip) => shots.Contains(clip)
            || Path.Combine(characters, clip + ".xml") is var file && File.Exists(file) && Open(file).Elements().Any(Shoots);
        Shots = [.. Open(person).Descendants("State").Where(state => IsShot((string?)state.Attribute("clip") ?? ""))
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

    /// <summary>Whether there is an image that the server sends, or a drawing from which the build makes it.</summary>
    public bool HasPicture(string name) =>
        new[] { name, Path.ChangeExtension(name, "svg") }.Any(file => File.Exists(Path.Combine(folder, "Practice", "images", file)));

    /// <summary>Files that cannot be read, which are left out.</summary>
    public List<string> Faults { get; } = [];

    XDocument Open(string file)
    {
        try { return XDocument.Load(file); }
        catch (XmlException e)
        {
            string fault = $"{Path.GetRelativePath(folder, file)}: {e.Message}";
            if (!Faults.Contains(fault)) Faults.Add(fault);
            return new();
        }
    }

    static bool Shoots(XElement clip) => clip.Elements("Mark").Any(mark => Name(mark) == "ShowSpellGraphic");
    static string[] Templates(string folder) => Directory.GetFiles(folder, "*.xml", SearchOption.AllDirectories);
    HashSet<string> Names(IEnumerable<string> files, string kind) =>
        [.. files.SelectMany(file => Open(file).Descendants(kind)).Select(Name)];
    static string Name(XElement element) => (string?)element.Attribute("name") ?? "";
}
