using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>A file of poses, from which the clips of an archive are made. The file itself explains how it is written.</summary>
public sealed class MoveBook
{
    const float PixelsPerUnit = 100, ActorHeight = 333;      // an actor's own zero point lies above the ground

    readonly string file;
    readonly XElement root;
    readonly Skeleton skeleton;
    readonly Pose stand;

    public static IEnumerable<MoveBook> All(string content) => Directory.GetDirectories(Path.Combine(content, "Art"), "Moves")
        .SelectMany(folder => Directory.GetFiles(folder, "*.xml")).Select(file => new MoveBook(file));

    public MoveBook(string file)
    {
        this.file = file;
        root = XElement.Load(file, LoadOptions.SetLineInfo);
        var bones = new List<Bone>();
        foreach (var bone in root.Element("Skeleton")!.Elements())
        {
            string? parent = (string?)bone.Attribute("parent");
            float[] at = Numbers(bone.Attribute("at")!);
            bones.Add(new((string)bone.Attribute("name")!, parent == null ? -1 : bones.FindIndex(it => it.Name == parent), new(at[0], at[1]), bone.Attribute("inside") != null));
        }
        skeleton = new(bones);
        stand = ReadPose(root.Element("Stand")!, new(new Vector3[bones.Count + 1], false));
    }

    /// <summary>Writes the clips that changed and removes those of moves that are gone.</summary>
    public void Write(string baked)
    {
        string folder = Path.Combine(baked, "Archives", (string)root.Attribute("archive")!, "clips");
        Directory.CreateDirectory(folder);
        var old = Directory.GetFiles(folder).ToHashSet();
        foreach (var move in root.Elements("Move"))
        {
            string target = Path.Combine(folder, (string)move.Attribute("name")! + ".xml"), clip = ToClip(move).ToString() + "\n";
            if (!old.Remove(target) || File.ReadAllText(target) != clip) File.WriteAllText(target, clip);
        }
        foreach (string gone in old) File.Delete(gone);
    }

    XElement ToClip(XElement source)
    {
        bool loops = (bool?)source.Attribute("loop") ?? false, isStill = (string?)source.Attribute("feet") == "still", isBlind = (string?)source.Attribute("eyes") == "closed";
        float seconds = (float)source.Attribute("seconds")!;
        var marks = source.Elements("Mark").Select(mark => (At: (float)mark.Attribute("at")!, Name: (string)mark.Attribute("name")!)).ToList();
        var keys = source.Elements("Key").Select(key => ((float)key.Attribute("at")!, ReadPose(key, stand))).ToList();
        var move = new Move(keys, loops, [.. marks.Where(mark => mark.Name == "HitEvent").Select(mark => mark.At)]);

        int count = Math.Max(4, (int)MathF.Round(seconds * 30));
        var frames = Enumerable.Range(0, count + 1).Select(i => (float)i / count).Select(at =>
        {
            var (joints, lies) = move.At(loops && at == 1 ? 0 : at);
            return (Time: at * seconds, Joints: joints, Places: skeleton.Place(joints, lies));
        }).ToList();

        var clip = new XElement("Clip", new XAttribute("Length", Text(seconds)));
        for (int i = 0; i < skeleton.Bones.Count; i++)
        {
            var bone = skeleton.Bones[i];
            string path = "Bones/" + (bone.IsInside ? skeleton.Bones[bone.Parent].Name + "/" : "") + bone.Name;
            var from = bone.IsInside ? bone.At - skeleton.Bones[bone.Parent].At : default;
            Add("X", 0.004f, frame => bone.IsInside ? from.X + frame.Joints[i + 1].Y : frame.Places[i].At.X, PixelsPerUnit);
            Add("Y", 0.004f, frame => bone.IsInside ? from.Y + frame.Joints[i + 1].Z : frame.Places[i].At.Y - ActorHeight, PixelsPerUnit);
            Add("Turn", 0.4f, frame => bone.IsInside ? frame.Joints[i + 1].X : frame.Places[i].Turn, 1);

            void Add(string set, float tolerance, Func<(float Time, Vector3[] Joints, (Vector2 At, float Turn)[] Places), float> value, float unit)
            {
                var points = Thin([.. frames.Select(frame => new Vector2(frame.Time, value(frame) / unit))], tolerance);
                if (points.Length == 2 && MathF.Abs(points[0].Y - points[1].Y) < tolerance) points = points[..1];
                clip.Add(new XElement("Track", new XAttribute("path", path), new XAttribute("set", set), new XAttribute("keys", string.Join(' ', points.Select(p => $"{Text(p.X)},{Text(p.Y)}")))));
            }
        }
        foreach (string part in new[] { "idlefoot", "idlefootskin" }) Show("FrontFootBone/" + part, isStill);
        foreach (string part in new[] { "frontfoot", "frontfootskin" }) Show("FrontFootBone/" + part, !isStill);
        if (isBlind)
        {
            Show("HeadBone/head/face/EyeState/open", false);
            Show("HeadBone/head/face/EyeState/closed", true);
        }
        foreach (var (at, name) in marks) clip.Add(new XElement("Mark", new XAttribute("at", Text(at * seconds)), new XAttribute("name", name)));
        return clip;

        void Show(string path, bool isShown) =>
            clip.Add(new XElement("Track", new XAttribute("path", "Bones/" + path), new XAttribute("set", "Active"), new XAttribute("steps", isShown ? "0,1" : "0,0")));
    }

    Pose ReadPose(XElement source, Pose rest)
    {
        var joints = (Vector3[])rest.Joints.Clone();
        foreach (var attribute in source.Attributes())
        {
            if (attribute.Name.LocalName is "at" or "lies") continue;
            int index = attribute.Name == "Root" ? 0 : skeleton.IndexOf(attribute.Name + "Bone") + 1;
            if (index == joints.Length) throw new ContentException(Place(attribute), $"there is no bone '{attribute.Name}'");
            float[] numbers = Numbers(attribute);
            joints[index] = new(numbers[0], numbers.ElementAtOrDefault(1), numbers.ElementAtOrDefault(2));
        }
        return new(joints, source.Attribute("lies") != null);
    }

    float[] Numbers(XAttribute from)
    {
        try { return [.. from.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(n => float.Parse(n, CultureInfo.InvariantCulture))]; }
        catch (FormatException) { throw new ContentException(Place(from), $"'{from.Value}' are no numbers"); }
    }

    string Place(IXmlLineInfo of) => $"{file}({of.LineNumber})";

    /// <summary>The fewest points whose straight lines stay that near to all.</summary>
    static Vector2[] Thin(Vector2[] points, float tolerance)
    {
        if (points.Length < 3) return points;
        var (first, last) = (points[0], points[^1]);
        float slope = (last.Y - first.Y) / (last.X - first.X);
        var (off, worst) = Enumerable.Range(1, points.Length - 2).Max(i => (MathF.Abs(points[i].Y - first.Y - slope * (points[i].X - first.X)), i));
        return off <= tolerance ? [first, last] : [.. Thin(points[..(worst + 1)], tolerance)[..^1], .. Thin(points[worst..], tolerance)];
    }

    static string Text(float number) => (MathF.Round(number, 3) + 0f).ToString("0.###", CultureInfo.InvariantCulture);
}
