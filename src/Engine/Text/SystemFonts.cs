using System.Globalization;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using SkiaSharp;

namespace Everglow.Engine.Text;

/// <summary>Finds letters that the game's fonts lack in those of the system, on another thread.</summary>
/// <remarks>Meanwhile a letter takes room and draws nothing; then the texts that wait for it are laid out again.</remarks>
static class SystemFonts
{
    /// <summary>The glyph of a letter whose font is still being looked for.</summary>
    public const ushort Awaited = TextGlyph.Nothing;

    static readonly List<Font> Found = [];
    static readonly HashSet<int> Missing = [];
    static readonly List<(Font Font, int Rune)> Asked = [];
    static readonly HashSet<TextBlock> Waiting = [];
    static Func<int, IEnumerable<SKTypeface?>>? search;
    static bool isLooking;

    /// <summary>Nobody sees a headless game, so it looks for no fonts.</summary>
    public static void Join(Host host)
    {
        Waiting.Clear();
        SearchWith(host.Options.Mode == HostMode.Headless ? null
            : OperatingSystem.IsLinux() ? FontConfig.Find : static rune => [SKFontManager.Default.MatchCharacter(rune)]);
    }

    /// <param name="way">Returns the fonts that may have a character, the best one first; called on another thread.</param>
    public static void SearchWith(Func<int, IEnumerable<SKTypeface?>>? way)
    {
        search = way;
        isLooking = false;
        Found.Clear();
        Missing.Clear();
        Renew();
    }

    /// <summary>The glyph of a character that no font of the game has; null if the system has none either.</summary>
    public static FontGlyph? Find(Font asker, int rune)
    {
        if (search == null || Missing.Contains(rune) || !IsLetter(rune)) return null;
        foreach (var font in Found)
            if (font.OwnGlyph(rune) is { } glyph) return glyph;
        Asked.Add((asker, rune));
        if (!isLooking) Host.Current.Post(Look);    // in the next frame, together with the other letters of the text
        isLooking = true;
        return new(asker, Awaited, WideLetters.Has(rune) ? 1 : asker.BoxWidth);
    }

    /// <summary>Lays a text out again when fonts have been found.</summary>
    public static void Await(TextBlock text) => Waiting.Add(text);

    static void Look()
    {
        if (search is not { } way) return;
        var (host, runes) = (Host.Current, Asked.Select(static it => it.Rune).Distinct().ToList());
        Task.Run(() =>
        {
            var fonts = new List<Font>();
            var missing = new List<int>();
            try
            {
                foreach (int rune in runes)
                {
                    if (fonts.Exists(font => font.OwnGlyph(rune) != null)) continue;
                    if (FontWith(rune, way(rune)) is { } font) fonts.Add(font);
                    else missing.Add(rune);
                }
            }
            catch (Exception error)
            {
                Log.Warning($"The system's fonts cannot be read, so {runes.Count} unknown letters are shown as boxes: {error.Message}");
                missing = runes;
            }
            host.Post(() =>
            {
                if (search != way) return;
                isLooking = false;
                Found.AddRange(fonts);
                Missing.UnionWith(missing);
                Renew();
            });
        });
    }

    static Font? FontWith(int rune, IEnumerable<SKTypeface?> faces) =>
        faces.OfType<SKTypeface>().Select(static face => new Font(face)).FirstOrDefault(font => font.HasOutline(rune));

    static void Renew()
    {
        foreach (var (font, rune) in Asked) font.Forget(rune);
        Asked.Clear();
        var texts = Waiting.ToList();
        Waiting.Clear();
        foreach (var text in texts) text.Renew();
    }

    static bool IsLetter(int rune) => CharUnicodeInfo.GetUnicodeCategory(rune) is not (UnicodeCategory.OtherNotAssigned
        or UnicodeCategory.PrivateUse or UnicodeCategory.Surrogate or UnicodeCategory.Control or UnicodeCategory.Format
        or UnicodeCategory.SpaceSeparator);
}
