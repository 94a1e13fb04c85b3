using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Reads every file of a content folder and says what is wrong with it.</summary>
public static class ContentCheck
{
    /// <summary>Checks a folder of resources, or the game's whole content folder with its archives and samples.</summary>
    public static IReadOnlyList<string> Run(string folder)
    {
        var faults = new List<string>();
        string resources = Path.Combine(folder, "Resources");
        if (!Directory.Exists(resources))
        {
            Check(Shelf(folder, null), faults);
            return faults;
        }
        var main = Shelf(resources, null, Path.Combine(folder, ".baked", "Resources"));
        Check(main, faults);
        if (Directory.Exists(Path.Combine(folder, "Samples"))) Check(Shelf(Path.Combine(folder, "Samples"), main), faults);
        foreach (string root in new[] { Path.Combine(folder, "Archives"), Path.Combine(folder, ".baked", "Archives") })
            if (Directory.Exists(root))
                foreach (string archive in Directory.EnumerateDirectories(root).Order())
                    Check(Shelf(archive, main, looksUpFileNames: true), faults);
        return faults;
    }

    static Catalog Shelf(string folder, Catalog? beyond, string? second = null, bool looksUpFileNames = false)
    {
        var catalog = new Catalog(beyond) { LooksUpFileNames = looksUpFileNames };
        foreach (string? root in new[] { folder, second })
            if (root != null && Directory.Exists(root))
                foreach (string path in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
                    catalog.Add(new(Path.GetRelativePath(root, path).Replace('\\', '/'), Path.GetExtension(path), () => File.OpenRead(path), path));
        return catalog;
    }

    static void Check(Catalog catalog, List<string> faults)
    {
        var seen = new HashSet<string>();
        catalog.Faults = text =>
        {
            if (seen.Add(text)) faults.Add(text);
        };
        catalog.ReadSprites();
        foreach (var file in catalog.Files.Distinct().OrderBy(file => file.Path, StringComparer.Ordinal))
        {
            if (file.Path.EndsWith("sprites.xml", StringComparison.OrdinalIgnoreCase) || file.Path.EndsWith("fonts.xml", StringComparison.OrdinalIgnoreCase)) continue;
            if (!file.Ending.Equals(".xml", StringComparison.OrdinalIgnoreCase)) continue;
            string root = Catalog.RootOf(file);
            var kind = root is "Object" or "Use" ? typeof(Template) : KindOf(root);
            if (kind == null) catalog.Faults($"{file.Path}(1): nothing reads a file that begins with '{root}'");
            else if (catalog.TryLoad(kind, file.Key, "", out object? it) && it is Template template) Check(template, file, catalog);
        }
    }

    static Type? KindOf(string root) =>
        root == "" ? typeof(Template) : Library.RegisteredKinds.FirstOrDefault(kind => kind.Name == root) ?? TypeIndex.Find(root, typeof(object));

    static void Check(Template template, ContentFile file, Catalog catalog) => Check(template.Root, file, catalog);

    static void Check(ObjectNode node, ContentFile file, Catalog catalog)
    {
        foreach (var component in node.Components)
        {
            foreach (var member in Members.Of(component.Type).All)
                if (member.IsRequired && !component.Fields.Exists(field => field.Member == member))
                    catalog.Faults!($"{file.Path}({component.Line}): {component.Type.Name} needs '{member.Name}'");
            foreach (var child in component.Type.GetCustomAttributes<NeedsChildAttribute>(true))
                if (!HasChild(node, child.Path))
                    catalog.Faults!($"{file.Path}({component.Line}): {component.Type.Name} needs a child '{child.Path}'");
            foreach (var (_, value) in component.Fields)
                foreach (var (kind, path, scope) in value.Content())
                    if (!scope.Has(kind, path))
                        catalog.Faults!($"{file.Path}({component.Line}): there is no {kind.Name} '{path}'");
        }
        foreach (var child in node.Children) Check(child, file, catalog);
    }

    static bool HasChild(ObjectNode node, string path)
    {
        foreach (string step in path.Split('/'))
        {
            if (node.Children.Find(child => child.Name == step) is not { } next) return false;
            node = next;
        }
        return true;
    }
}
