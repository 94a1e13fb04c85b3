using System.Numerics;
using System.Security.Cryptography;
using System.Text.RegularExpressions;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.Core;

/// <summary>Small services that the whole client shares.</summary>
public static partial class Util
{
    const int LongestName = 32, LongestTitle = 60;
    /// <summary>How long a text may get by what is put into it. Nobody reads more in one place.</summary>
    public const int LongestFilled = 20_000;
    const char ZeroWidthSpace = '\u200B';
    const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789!@#$%^&*()_-+=";

    static readonly Color Green = Bytes(134, 220, 64), Red = Bytes(210, 63, 63), Orange = Bytes(255, 102, 0), Purple = Bytes(142, 54, 217),
        Blue = Bytes(52, 155, 242), Gold = Bytes(255, 194, 46), Grey = Bytes(46, 46, 46);

    [GeneratedRegex(@"https?://[^\s<>()]|www\.[^\s<>()]|\b\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}\b",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex urlRegex { get; }

    static Color Bytes(int r, int g, int b) => new(r / 255f, g / 255f, b / 255f);

    /// <summary>Reads one value out of a JSON text by cutting it at commas and colons; the first piece that holds the key wins.</summary>
    public static string extractValueFromJsonString(string key, string text)
    {
        foreach (string piece in text.Split(','))
        {
            if (!piece.Contains(key, StringComparison.Ordinal)) continue;
            string[] parts = piece.Split(':');
            if (parts.Length >= 2) return parts[1].Trim(' ', '"', '}');
        }
        return "";
    }

    public static int ParseInt(string? s) => int.TryParse(s, NumberStyles.Integer, null, out int value) ? value : 0;
    /// <summary>Reads a number that the player typed; the player sees the exception's message.</summary>
    public static int Whole(string word) =>
        int.TryParse(word, out int number) ? number : throw new ArgumentException($"'{word}' is not a whole number.");

    public static DateTime ParseDate(string? s) => DateTime.TryParse(s, out var value) ? value : DateTime.MinValue;
    public static string UppercaseFirst(string? s) => string.IsNullOrEmpty(s) ? "" : char.ToUpperInvariant(s[0]) + s[1..];
    /// <summary>The text with a capital at the beginning of each word.</summary>
    public static string ToTitleCase(string? s) => CultureInfo.InvariantCulture.TextInfo.ToTitleCase(s ?? "");
    /// <summary>A text without its tags. What else stands between angle brackets stays.</summary>
    public static string RemoveHtmlTags(string input) => TextTags.Remove(input);

    /// <summary>The beginning of a text that is too long.</summary>
    public static string Cut(string text, int longest) =>
        text.Length <= longest ? text : text[..(char.IsHighSurrogate(text[longest - 1]) ? longest - 1 : longest)];

    /// <summary>Puts a value wherever a text names it; less of the value if it would get too long.</summary>
    public static string Fill(string text, string token, string value)
    {
        int count = text.AsSpan().Count(token);
        return count == 0 ? text
            : text.Replace(token, Cut(value, token.Length + Math.Max(LongestFilled - text.Length, 0) / count), StringComparison.Ordinal);
    }

    /// <summary>Makes tags in a text ineffective; it looks the same.</summary>
    public static string NeutralizeTags(string? text) =>
        string.IsNullOrEmpty(text) ? "" : text.Replace("<", "<" + ZeroWidthSpace).Replace(">", ZeroWidthSpace + ">");

    /// <summary>A player's name for use in a text: on one line, not longer than names are, and its tags have no effect.</summary>
    public static string PlainName(string? name) => OnOneLine(name, LongestName);

    /// <summary>The same for what staff call their work, which may be longer.</summary>
    public static string PlainTitle(string? title) => OnOneLine(title, LongestTitle);

    static string OnOneLine(string? name, int longest)
    {
        static bool EndsLine(char letter) => char.IsControl(letter) || letter is '\u2028' or '\u2029';
        string line = string.Concat((name ?? "").Select(static letter => EndsLine(letter) ? ' ' : letter));
        if (line.Length > longest) line = Cut(line, longest) + "...";
        return NeutralizeTags(line);
    }

    /// <summary>Whether a text holds something that looks like a link.</summary>
    public static bool IsURL(string? s) => !string.IsNullOrWhiteSpace(s) && (urlRegex.IsMatch(s) || WebEndings.AreIn(s));

    public static string? PickRandomIfStringHasCommas(string? input)
    {
        if (string.IsNullOrWhiteSpace(input)) return input;
        string[] pieces = input.Split(',', StringSplitOptions.RemoveEmptyEntries);
        return pieces.Length == 0 ? "" : pieces[Random.Shared.Next(pieces.Length)].Trim();
    }

    /// <summary>Used for passwords, so it needs a secure random source.</summary>
    public static string RandomString(int len) => RandomNumberGenerator.GetString(Letters, len);

    /// <summary>"a/b/file.png" with 3 becomes "a/b/file/3/file.png".</summary>
    public static string InsertVersion(string? s, int version)
    {
        if (string.IsNullOrEmpty(s)) return "";
        int dot = s.LastIndexOf('.'), slash = s.LastIndexOf('/');
        if (dot < 0 || slash < 0) throw new ArgumentException($"'{s}' has no folder or no ending");
        return $"{s[..dot]}/{version.ToString()}{s[slash..]}";
    }

    public static int GetAge(DateTime dob)
    {
        var now = DateTime.Now;
        int years = now.Year - dob.Year;
        return now.Month < dob.Month || now.Month == dob.Month && now.Day < dob.Day ? years - 1 : years;
    }

    /// <summary>The folder of the archives on the content server.</summary>
    public static string GetPlatform() => "android";

    public static string GetAspectRatio() => (Camera.Main?.Aspect ?? 16f / 9) switch
    {
        >= 2.3f => "21:9", >= 1.7f => "16:9", >= 1.6f => "16:10", >= 1.3f => "4:3", >= 1 => "1:1", _ => "16:9",
    };

    public static Color IntToColor(int aCol, bool alpha = true) => Bytes(aCol >> 16 & 255, aCol >> 8 & 255, aCol & 255);
    public static int ColorToInt(Color color) => (int)(color.R * 255) << 16 | (int)(color.G * 255) << 8 | (int)(color.B * 255);

    public static Color JustGetTheRarityColor(int i) => i switch
    {
        13 => Green,
        14 or 15 or 16 => Red,
        12 or 17 or 18 or 21 or 22 or 23 or 24 or 40 or 50 or 55 or 60 or 65 => Orange,
        19 or 20 or 35 => Purple,
        30 or 70 or 75 or 80 or 90 or 95 => Blue,
        100 => Gold,
        _ => Grey,
    };

    /// <summary>One to nine digits and nothing else.</summary>
    public static bool IsInt(string? text) => text is { Length: > 0 and < 10 } && text.All(char.IsAsciiDigit);

    public static Color GetAccessLevelColor(int accessLevel, bool upgraded) => accessLevel switch
    {
        30 => Bytes(0, 206, 145),
        40 => Bytes(191, 255, 0),
        50 or 100 => Bytes(187, 109, 255),
        60 or 61 or 62 => Bytes(254, 203, 56),
        _ => upgraded ? Bytes(140, 213, 255) : Color.White,
    };

    public static T? GetComponentInParentRecursive<T>(SceneObject? gameObject) where T : class => gameObject?.GetAbove<T>(true);
    public static SceneObject? RecursiveFindChild(SceneObject parent, string childName) => parent.FindDeep(childName);
    public static string GetFullPath(Transform t) => t.Object.Path;

    public static void DestroyChildren(Transform t)
    {
        foreach (var child in t.Children) child.Object.Destroy();
    }

    public static void CopyTransform(Transform target, Transform source) =>
        (target.Position, target.Angles, target.Scale) = (source.Position, source.Angles, source.Scale);

    public static void SetLayerRecursively(SceneObject go, int layer)
    {
        go.Layer = layer;
        foreach (var child in go.Transform.Children) SetLayerRecursively(child.Object, layer);
    }

    public static void SetChildToParentLayer(SceneObject? childGO)
    {
        if (childGO == null) return;
        if (childGO.Transform.Parent is { } parent) SetLayerRecursively(childGO, parent.Object.Layer);
        else Log.Error("Can't set Child layer without Parent Layer");
    }

    public static uint MaskForLayer(int layer) => 1u << layer;
    public static uint RemoveLayerFromMask(uint mask, int layer) => mask & ~MaskForLayer(layer);

    /// <summary>Moves the sprites of a sorting layer to another one; those with a collider stay.</summary>
    public static void ReplaceSortingLayerName(SceneObject mapObj, string replaceLayerName, string newLayerName)
    {
        var sprites = new List<SpriteRenderer>();
        mapObj.GetAllBelow(sprites, true);
        foreach (var sprite in sprites)
            if (sprite.SortingLayer == replaceLayerName && sprite.Object.Get<Collider>() == null) sprite.SortingLayer = newLayerName;
    }

    /// <summary>Lets all sprites and particles below an object be seen only inside masks.</summary>
    public static void MaskSprites(SceneObject go)
    {
        var all = new List<Renderer>();
        go.GetAllBelow(all, true);
        foreach (var one in all)
            if (one is SpriteRenderer or ParticleSystem) one.Mask = MaskMode.Inside;
    }

    /// <summary>The same for the children and what is active below them.</summary>
    public static void MaskChildren(Transform t)
    {
        var below = new List<SpriteRenderer>();
        foreach (var child in t.Children)
        {
            if (child.Object.Get<SpriteRenderer>() is { } own) own.Mask = MaskMode.Inside;
            child.Object.GetAllBelow(below);
        }
        MaskSprites(below);
    }

    public static void MaskSprites(IEnumerable<SpriteRenderer> sprites)
    {
        foreach (var sprite in sprites) sprite.Mask = MaskMode.Inside;
    }

    /// <summary>Whether the main camera shows the position of an object, edges included.</summary>
    public static bool isSeenByCamera(SceneObject go) =>
        Camera.Main?.WorldToView(go.Transform.WorldPosition) is { Z: > 0, X: >= 0 and <= 1, Y: >= 0 and <= 1 };

    public static bool CanCameraCanSeePoint(Vector3 point) =>
        Camera.Main?.WorldToView(point) is { Z: > 0, X: >= 0 and < 1, Y: >= 0 and < 1 };

    public static bool isOnScreen(SceneObject go) =>
        Camera.Main?.WorldToScreen(go.Transform.WorldPosition) is { X: > 0, Y: > 0 } at && at.X < Engine.Platform.Screen.Width
            && at.Y < Engine.Platform.Screen.Height;

    public static float SignedAngleBetween(Vector3 a, Vector3 b, Vector3 normal) =>
        MathF.Atan2(Vector3.Dot(normal, Vector3.Cross(a, b)), Vector3.Dot(a, b)) * 57.29578f;

    public static Vector2 ScaleWidth(Vector2 orig, float newWidth) => orig - orig * ((orig.X - newWidth) / orig.X);
    public static Vector2 ScaleHeight(Vector2 orig, float newHeight) => orig - orig * ((orig.Y - newHeight) / orig.Y);
}
