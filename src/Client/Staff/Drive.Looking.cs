using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Photos;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Staff;

// What a script sees: texts, objects and people on the screen, and where they are.
public sealed partial class Drive
{
    bool Holds(List<string> what) => what[0] switch
    {
        "no" => !Holds(what[1..]),
        "text" => Find(what[1]) != null,
        "object" => Scenes.Find(what[1]) is { IsDrawn: true } && (what.Count == 2 || IsNear(what[1], what[2..])),
        // It exists before it becomes visible.
        "loader" => UILoader.Instance != null,
        "cursor" => Scenes.First<CursorManager>()?.current.ToString() == what[1],
        "player" => Entity.mainPlayer is { } player && IsNear(player.TargetString, what[1..]),
        "hero" => Entity.getPlayer(what[1]) is { } hero && Scenes.Find(hero.TargetString) is { IsDrawn: true }
            && (what.Count == 2 || IsNear(hero.TargetString, what[2..])),
        "sent" => WasSent(what[1]),
        "photo" => IsOnPhoto(Place(what[1..])),
        "state" => Landmarks.StateManager?.Get<StateMachine>()?.Current?.Name == what[1],
        _ => throw new FormatException($"'{what[0]}' is none of text, object, loader, state, cursor, player, hero, sent, photo"),
    };

    /// <summary>Whether a request with that text was sent (quotation marks aside); forgets all requests up to it.</summary>
    bool WasSent(string text)
    {
        int at = sent.FindIndex(request => request.Replace("\"", "").Contains(text, StringComparison.Ordinal));
        if (at >= 0) sent.RemoveRange(0, at + 1);
        return at >= 0;
    }

    /// <summary>Whether the player's newest photo shows at that point of the screen what is there now.</summary>
    static bool IsOnPhoto(Vector2 at)
    {
        const int Side = 9, Alike = 12;
        if (Photographer.LastScreenshotPath is not { } newest) throw new StepFailed("there is no photo");
        var photo = Texture.Decode(File.ReadAllBytes(newest), false);
        byte[] taken = new byte[Side * Side * 4], now = Screen.ReadPixels();
        var area = new RectInt((int)at.X - Side / 2, (int)at.Y - Side / 2, Side, Side);
        photo.Read(area, taken);
        photo.Destroy();
        int difference = 0;
        for (int row = 0, i = 0; row < Side; row++)
            for (int from = ((area.Y + row) * Screen.Width + area.X) * 4, end = from + Side * 4; from < end; from++, i++)
                difference += Math.Abs(taken[i] - now[from]);
        return difference < taken.Length * Alike;
    }

    bool IsNear(string what, List<string> where)
    {
        int word = where.IndexOf("within");
        float near = word < 0 ? NearBy : Number(where[word + 1]);
        return Vector2.Distance(Place(["object", what]), Place(word < 0 ? where : where[..word])) < near * Screen.Width / 1280;
    }

    /// <summary>The first visible label with that text.</summary>
    TextLabel? Find(string text)
    {
        labels.Clear();
        Scenes.All(labels);
        foreach (var label in labels)
            if (label.Enabled && Tags().Replace(label.Text, "").Contains(text, StringComparison.Ordinal) && IsSeen(label)) return label;
        return null;
    }

    /// <summary>All visible texts, for the error message: scripts mostly run without a window.</summary>
    IEnumerable<string> Seen()
    {
        Find("\0");                            // fills the list of labels
        return labels.Where(label => label.Enabled && label.Text != "" && IsSeen(label)).Select(label => Tags().Replace(label.Text, ""));
    }

    static bool IsSeen(Graphic graphic)
    {
        if (!graphic.Object.IsDrawn || graphic.Color.A <= 0 || graphic.Canvas is not { } canvas) return false;
        for (var at = graphic.Transform; at != null; at = at.Parent)
            if (at is UiRect { Group.Alpha: < 0.05f }) return false;
        var at2 = canvas.WorldToScreen(graphic.Rect.ToWorld(graphic.Rect.Area.Center));
        return at2.X >= 0 && at2.Y >= 0 && at2.X < Screen.Width && at2.Y < Screen.Height;
    }

    /// <summary>
    /// A point of the screen: the centre of a text, of its first link or of an object, or coordinates in a 1280 x 720 screen from its
    /// upper left corner.
    /// </summary>
    Vector2 Place(List<string> what)
    {
        if (what[0] is "text" or "link")
        {
            var label = Find(what[1]) ?? throw new StepFailed("no such text is seen");
            if (what[0] == "text") return Middle(label.Rect);
            foreach (var glyph in label.Layout.Glyphs)
                if (glyph.Link >= 0) return OnScreen(label.Rect, glyph.Box.Center);
            throw new StepFailed("the text has no link");
        }
        if (what[0] == "hero")
            return Place(["object", Entity.getPlayer(what[1])?.TargetString ?? throw new StepFailed("nobody is called that")]);
        if (what[0] != "object") return new(Number(what[0]) * Screen.Width / 1280, Screen.Height - Number(what[1]) * Screen.Height / 720);
        var it = Scenes.Find(what[1]) ?? throw new StepFailed("there is no such object");
        if (it.Transform is UiRect rect) return Middle(rect);
        var at = Camera.Main!.WorldToScreen(it.Transform.WorldPosition);
        return new(at.X, at.Y);
    }

    static Vector2 Middle(UiRect rect) => OnScreen(rect, rect.Area.Center);

    static Vector2 OnScreen(UiRect rect, Vector2 point) =>
        rect.RootCanvas is { } canvas ? canvas.WorldToScreen(rect.ToWorld(point))
            : throw new StepFailed("it stands on no canvas");

    static void PrintTree(SceneObject it, string indent)
    {
        var at = it.Transform.WorldPosition;
        string parts = string.Join(" ", it.Components.Skip(1).Select(part => part.GetType().Name));
        Console.WriteLine($"{indent}{it.Name}{(it.IsActive ? "" : " (off)")} {at.X:0.##} {at.Y:0.##} {parts}");
        foreach (var child in it.Transform.Children) PrintTree(child.Object, indent + "  ");
    }
}
