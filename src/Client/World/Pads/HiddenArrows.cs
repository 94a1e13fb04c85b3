using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>Finds exits that players cannot see because an object covers their arrow or its text. For the check of the content.</summary>
public static class HiddenArrows
{
    /// <summary>Checks all maps of a content folder; returns one line for each badly placed object.</summary>
    public static List<string> Find(string content)
    {
        var faults = new List<string>();
        foreach (var (file, map) in MapTemplates.Open(content))
        {
            var cells = new List<MapCell>();
            map.GetAllBelow(cells, true);
            foreach (var cell in cells) faults.AddRange(In(cell).Select(fault => $"{file}: in {cell.Object.Name} {fault}"));
        }
        return faults;
    }

    static IEnumerable<string> In(MapCell cell)
    {
        var (arrows, things) = (new List<MapArrow>(), new List<SortingGroup>());
        cell.Object.GetAllBelow(arrows, true);
        cell.Object.GetAllBelow(things, true);
        // A wall replaces the arrow.
        things.RemoveAll(static thing => thing.Object.Path.Contains("/PathWall", StringComparison.Ordinal));
        foreach (var arrow in arrows)
        {
            arrow.Apply();
            foreach (var sign in new Renderer?[] { arrow.Object.Get<SpriteRenderer>(), arrow.Object.GetBelow<WorldText>(true) })
                foreach (var thing in things)
                    if (sign != null && thing.Object.Get<SpriteRenderer>() is { Sprite: not null } before
                        && Body(before.Bounds).Overlaps(sign.Bounds))
                        yield return $"'{thing.Object.Name}' stands on the {(sign is WorldText ? "name" : "arrow")} of "
                            + $"'{arrow.Transform.Parent?.Object.Name}'";
        }
    }

    /// <summary>The corners of a sprite are mostly empty.</summary>
    static Rect Body(Rect picture) =>
        Rect.FromCorners(picture.Min + picture.Size * new Vector2(0.1f, 0.04f), picture.Max - picture.Size * new Vector2(0.1f, 0.04f));
}
