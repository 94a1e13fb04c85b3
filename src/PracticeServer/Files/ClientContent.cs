using System.Xml;
using System.Xml.Linq;

namespace Everglow.PracticeServer;

/// <summary>What clients can show and play, by the names that messages use.</summary>
sealed class ClientContent
{
    static readonly string[] figures = ["Person", "CustomizableCharacter"];

    readonly string folder;

    public ClientContent(string folder)
    {
        this.folder = folder;
        string archives = Path.Combine(folder, "Archives"), characters = Path.Combine(archives, "characters");
        SharedEffects = EffectsIn("characters");
        Effects = [.. SharedEffects, .. EffectsIn("classes")];
        Effects.UnionWith(LooksOfAuras([.. Effects]));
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

    /// <summary>The effects that every class has.</summary>
    public string[] SharedEffects { get; }

    /// <summary>The effects in an archive.</summary>
    public string[] EffectsIn(string archive) => Path.Combine(folder, "Archives", Path.ChangeExtension(archive, null)) is var its
        && Directory.Exists(its) ? [.. Templates(its).Select(file => Path.GetFileNameWithoutExtension(file)!).Except(figures)] : [];

    /// <summary>What an aura can look like: an effect while it lasts, and another one when it ends.</summary>
    public static IEnumerable<string> LooksOfAuras(IEnumerable<string> effects) =>
        effects.Where(name => name.EndsWith("_Appear", StringComparison.Ordinal)).Select(name => name[..^"_Appear".Length]);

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
