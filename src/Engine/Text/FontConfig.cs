using System.Runtime.InteropServices;
using SkiaSharp;

namespace Everglow.Engine.Text;

/// <summary>The fonts of a Linux desktop, in the order that its user prefers.</summary>
static unsafe partial class FontConfig
{
    const string Library = "libfontconfig.so.1";

    struct FontSet
    {
        public int Count, Room;
        public nint* Fonts;
    }

    // The library's own structures last as long as the game.
    static readonly Lazy<nint> Sorted = new(static () =>
    {
        if (!NativeLibrary.TryLoad(Library, out _)) return 0;
        nint config = FcInitLoadConfigAndFonts(), wish = FcPatternCreate();
        FcPatternAddString(wish, "family", "sans-serif");
        FcConfigSubstitute(config, wish, 0);
        FcDefaultSubstitute(wish);
        return FcFontSort(config, wish, 0, 0, out _);
    });

    /// <summary>Loads the fonts that have a character, one after the other; none without this library.</summary>
    public static IEnumerable<SKTypeface?> Find(int rune) => Enumerable.Range(0, Count).Select(at => Load(at, rune));

    static int Count => Sorted.Value == 0 ? 0 : ((FontSet*)Sorted.Value)->Count;

    static SKTypeface? Load(int at, int rune)
    {
        nint font = ((FontSet*)Sorted.Value)->Fonts[at];
        if (FcPatternGetCharSet(font, "charset", 0, out nint letters) != 0 || FcCharSetHasChar(letters, (uint)rune) == 0) return null;
        if (FcPatternGetString(font, "file", 0, out nint file) != 0) return null;
        if (FcPatternGetInteger(font, "index", 0, out int index) != 0) index = 0;
        // The upper half of the index counts variations of the same font.
        // Mapped, not read: some are larger than all else that the game keeps in memory.
        return SKData.Create(Marshal.PtrToStringUTF8(file)!) is { } mapped ? SKTypeface.FromData(mapped, index & 0xffff) : null;
    }

    [LibraryImport(Library)] private static partial nint FcInitLoadConfigAndFonts();
    [LibraryImport(Library)] private static partial nint FcPatternCreate();
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternAddString(nint pattern, string name, string value);
    [LibraryImport(Library)] private static partial int FcConfigSubstitute(nint config, nint pattern, int kind);
    [LibraryImport(Library)] private static partial void FcDefaultSubstitute(nint pattern);
    [LibraryImport(Library)] private static partial nint FcFontSort(nint config, nint pattern, int trims, nint letters, out int result);
    [LibraryImport(Library)] private static partial int FcCharSetHasChar(nint letters, uint rune);
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetCharSet(nint pattern, string name, int at, out nint letters);
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetString(nint pattern, string name, int at, out nint text);
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetInteger(nint pattern, string name, int at, out int value);
}
