using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>A file of poses, from which the clips of an archive are generated. The comment in the file explains its format.</summary>
public sealed class MoveBook
{
    const float PixelsPerUnit = 100, ActorHeight = 333;      // the origin of an actor is above the ground
    const float FramesPerSecond = 30;
    /// <summary>The frames of a second that the player can tell apart when he steps through a pose.</summary>
    const int PoseRate = 12;

    readonly string file;
    readonly XElement root;
    readonly Skeleton skeleton;
    readonly Vector3[] stand;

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
            float[] tied = bone.Attribute("tied") is { } place ? Numbers(place) : at,
                hangs = bone.Attribute("hangs") is { } size ? Numbers(size) : [0, 0];
            bones.Add(new((string)bone.Attribute("name")!, parent == null ? -1 : bones.FindIndex(it => it.Name == parent),
                new(at[0], at[1]), bone.Attribute("inside") != null,
                new(tied[0], tied[1]), hangs[0], hangs[1]));
        }
        skeleton = new(bones);
        stand = ReadPose(root.Element("Stand")!, new Vector3[bones.Count]);
    }

    /// <summary>Writes changed clips and deletes those whose move no longer exists.</summary>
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
        bool loops = (bool?)source.Attribute("loop") ?? false, isStill = (string?)source.Attribute("feet") == "still";
        float seconds = (float)source.Attribute("seconds")!, speed = ((float?)source.Attribute("speed") ?? 0) * PixelsPerUnit;
        var marks = source.Elements("Mark")
            .Select(mark => (At: (float)mark.Attribute("at")!, Name: (string)mark.Attribute("name")!)).ToList();
        var keys = source.Elements("Key").Select(key => ((float)key.Attribute("at")!, ReadPose(key, stand))).ToList();
        var move = new Move(keys, loops, speed * seconds, [.. marks.Where(mark => mark.Name == "HitEvent").Select(mark => mark.At)],
            skeleton.IsFoot);
        move.Hold();

        int count = Math.Max(4, (int)MathF.Round(seconds * FramesPerSecond));
        var poses = Enumerable.Range(0, count + 1).Select(i => move.At(loops && i == count ? 0 : (float)i / count)).ToArray();
        var places = poses.Select(skeleton.Place).ToArray();
        for (int i = 0; i < skeleton.Bones.Count; i++)
            if (skeleton.Bones[i].Hangs > 0)
                Hanging.Swing(skeleton.Bones[i], places, i, [.. poses.Select(pose => pose[i].X)], seconds / count, loops, speed);

        var clip = new XElement("Clip", new XAttribute("Length", Text(seconds)), new XAttribute("FrameRate", PoseRate));
        for (int i = 0; i < skeleton.Bones.Count; i++)
        {
            var bone = skeleton.Bones[i];
            string path = "Bones/" + (bone.IsInside ? skeleton.Bones[bone.Parent].Name + "/" : "") + bone.Name;
            var from = bone.IsInside ? bone.At - skeleton.Bones[bone.Parent].At : default;
            Add("X", 0.004f, frame => bone.IsInside ? from.X + poses[frame][i].Y : places[frame][i].At.X, PixelsPerUnit);
            Add("Y", 0.004f, frame => bone.IsInside ? from.Y + poses[frame][i].Z : places[frame][i].At.Y - ActorHeight, PixelsPerUnit);
            Add("Turn", 0.4f, frame => bone.IsInside ? poses[frame][i].X : places[frame][i].Turn, 1);
            if (places.Any(frame => frame[i].Length < 0.99f)) Add("ScaleY", 0.01f, frame => places[frame][i].Length, 1);

            void Add(string set, float tolerance, Func<int, float> value, float unit)
            {
                var all = Enumerable.Range(0, count + 1).Select(frame => new Vector2(frame * seconds / count, value(frame) / unit));
                var points = Thin([.. all], tolerance);
                if (points.Length == 2 && MathF.Abs(points[0].Y - points[1].Y) < tolerance) points = points[..1];
                clip.Add(new XElement("Track", new XAttribute("path", path), new XAttribute("set", set),
                    new XAttribute("keys", string.Join(' ', points.Select(p => $"{Text(p.X)},{Text(p.Y)}")))));
            }
        }
        foreach (string part in new[] { "idlefoot", "idlefootskin" }) Show("FrontFootBone/" + part, isStill ? "0,1" : "0,0");
        foreach (string part in new[] { "frontfoot", "frontfootskin" }) Show("FrontFootBone/" + part, isStill ? "0,0" : "0,1");
        Change("eyes", "open", ("HeadBone/head/face/EyeState/open", "open"), ("HeadBone/head/face/EyeState/closed", "closed"));
        Change("mouth", "calm", ("HeadBone/head/face/Mouth/joyful", "joyful"), ("HeadBone/head/face/Mouth/hurt", "hurt"));
        Change("skirt", "whole", ("HipBone/robe", "whole"));
        foreach (var track in source.Elements("Track"))
        {
            var stretched = Numbers(track.Attribute("keys")!).Chunk(2).Select(key => $"{Text(key[0] * seconds)},{Text(key[1])}");
            clip.Add(new XElement("Track", track.Attribute("path"), track.Attribute("set"),
                new XAttribute("keys", string.Join(' ', stretched))));
        }
        foreach (var (at, name) in marks)
            clip.Add(new XElement("Mark", new XAttribute("at", Text(at * seconds)), new XAttribute("name", name)));
        return clip;

        // These values stay the same until another pose changes them.
        void Change(string what, string atFirst, params (string Path, string When)[] parts)
        {
            var said = source.Elements("Key").Where(key => key.Attribute(what) != null)
                .Select(key => (At: Text((float)key.Attribute("at")! * seconds), Now: (string)key.Attribute(what)!)).ToList();
            if (said.Count == 0) return;
            if (said[0].At != "0") said.Insert(0, ("0", atFirst));
            foreach (var (path, when) in parts) Show(path, string.Join(' ', said.Select(it => it.At + (it.Now == when ? ",1" : ",0"))));
        }

        void Show(string path, string steps) =>
            clip.Add(new XElement("Track", new XAttribute("path", "Bones/" + path), new XAttribute("set", "Active"),
                new XAttribute("steps", steps)));
    }

    Vector3[] ReadPose(XElement source, Vector3[] rest)
    {
        var joints = (Vector3[])rest.Clone();
        foreach (var attribute in source.Attributes())
        {
            if (attribute.Name.LocalName is "at" or "eyes" or "mouth" or "skirt") continue;
            int index = skeleton.IndexOf(attribute.Name + "Bone");
            if (index == joints.Length) throw new ContentException(Place(attribute), $"there is no bone '{attribute.Name}'");
            if (skeleton.Follows(index)) throw new ContentException(Place(attribute), $"'{attribute.Name}' follows the others by itself");
            float[] numbers = Numbers(attribute);
            // A foot with only a rotation stands where it does in the pose "Stand".
            joints[index] = new(numbers[0], numbers.Length > 1 ? numbers[1] : skeleton.IsFoot(index) ? rest[index].Y : 0,
                numbers.ElementAtOrDefault(2));
        }
        return joints;
    }

    float[] Numbers(XAttribute from)
    {
        try { return [.. from.Value.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(n => float.Parse(n))]; }
        catch (FormatException) { throw new ContentException(Place(from), $"'{from.Value}' are no numbers"); }
    }

    string Place(IXmlLineInfo of) => $"{file}({of.LineNumber})";

    /// <summary>Simplifies a curve: keeps as few points as possible within the tolerance.</summary>
    static Vector2[] Thin(Vector2[] points, float tolerance)
    {
        if (points.Length < 3) return points;
        var (first, last) = (points[0], points[^1]);
        float slope = (last.Y - first.Y) / (last.X - first.X);
        var (off, worst) = Enumerable.Range(1, points.Length - 2)
            .Max(i => (MathF.Abs(points[i].Y - first.Y - slope * (points[i].X - first.X)), i));
        return off <= tolerance ? [first, last] : [.. Thin(points[..(worst + 1)], tolerance)[..^1], .. Thin(points[worst..], tolerance)];
    }

    static string Text(float number) => (MathF.Round(number, 3) + 0f).ToString("0.###");
}
