/*
 * Turns the palettes into lists from which the buttons are made, and into tables that lead from
 * 0xRRGGBB to a name. A click travels from UIColorButton through ClickedColor to OnSelectedColor,
 * where the mirror stores the colour under currentCategory. That category must therefore be set
 * before InstantiateColors, as the mirror does whenever it opens the list. Base, trim and
 * accessory share the armour palette.
 */
using Everglow.Engine.Ui;

namespace Everglow.Looks;

/// <summary>Fills a window with the colours to choose from, and knows their names.</summary>
public sealed class UICharColorList : Component
{
    static readonly OrderedDictionary<int, string> _hairColorNames = NamesOf(CharPalettes.Hair),
        _skinColorNames = NamesOf(CharPalettes.Skin);
    static readonly OrderedDictionary<int, string> _eyeColorNames = NamesOf(CharPalettes.Eyes),
        _armorColorNames = NamesOf(CharPalettes.Armor);

    readonly List<Color> _hairColors = ColorsOf(CharPalettes.Hair), _skinColors = ColorsOf(CharPalettes.Skin);
    readonly List<Color> _armorColors = ColorsOf(CharPalettes.Armor), _eyeColors = ColorsOf(CharPalettes.Eyes);

    [Required] public Template colorButtonPrefab = null!;
    [Required] public UiRect container = null!;
    public CharColorCategory currentCategory;

    public event Action<Color>? OnSelectedColor;

    static OrderedDictionary<int, string> NamesOf((string Hex, string Name)[] palette)
    {
        var names = new OrderedDictionary<int, string>();
        // Whole bytes serve as keys, so that tiny differences between floats do not hide a name.
        // Of two entries with the same colour, the later name wins.
        foreach (var (hex, name) in palette) names[Bytes(H(hex))] = name;
        return names;
    }

    static List<Color> ColorsOf((string Hex, string Name)[] palette) => [.. palette.Select(entry => H(entry.Hex))];

    public static Color H(string hex) => Color.Parse(hex);

    /// <summary>Red, green and blue as 0xRRGGBB, each rounded.</summary>
    static int Bytes(Color color) => Byte(color.R) << 16 | Byte(color.G) << 8 | Byte(color.B);
    /// <summary>
    /// Clamping keeps a part above 1 from spilling into its neighbour's bits; 0.5 gives 127.5,
    /// which rounds to the even 128.
    /// </summary>
    static int Byte(float part) => (int)MathF.Round(Num.Clamp01(part) * 255);

    protected override void OnStart()
    {
        // Fills the list only if it is still empty, since the mirror calls InstantiateColors
        // before it shows the window.
        if (container.Children.Count == 0) InstantiateColors();
    }

    public List<Color> GetActiveList() => currentCategory switch
    {
        CharColorCategory.Skin => _skinColors,
        CharColorCategory.Eyes => _eyeColors,
        CharColorCategory.Base or CharColorCategory.Trim or CharColorCategory.Accessory => _armorColors,
        _ => _hairColors,
    };

    /// <summary>Replaces the shown colours by those of the present category.</summary>
    public void InstantiateColors()
    {
        container.ClearChildren();
        int number = 0;
        foreach (var color in GetActiveList())
        {
            var button = colorButtonPrefab.Instantiate(container);
            button.Name = $"ColorItem_{currentCategory}_{++number}";
            if (button.Get<UIColorButton>() is not { } choice) continue;
            choice.SetColor(color);
            choice.myColorList = this;
        }
    }

    public void ClickedColor(Color color) => OnSelectedColor?.Invoke(color);

    /// <summary>The name of a colour: its own, else the fallback, else that of the nearest colour.</summary>
    public static string GetColorName(Color color, CharColorCategory category, string? fallback = null)
    {
        var names = category switch
        {
            CharColorCategory.Hair => _hairColorNames,
            CharColorCategory.Skin => _skinColorNames,
            CharColorCategory.Eyes => _eyeColorNames,
            _ => _armorColorNames,
        };
        int bytes = Bytes(color);
        // With a fallback the nearest colour is not sought; the mirror gives none, so an unlisted
        // colour bears its neighbour's name.
        return names.TryGetValue(bytes, out string? name) ? name : fallback ?? NearestColorName(bytes, names);
    }

    /// <summary>If two are equally near, the first one is used.</summary>
    static string NearestColorName(int color, OrderedDictionary<int, string> names)
    {
        int nearest = int.MaxValue;
        string? found = null;
        foreach (var (other, name) in names)
        {
            int red = (color >> 16) - (other >> 16), green = (color >> 8 & 255) - (other >> 8 & 255), blue = (color & 255) - (other & 255);
            // The squared distance is enough to compare: 0x102030 and 0x132030 differ by 3 in red
            // alone, which gives 9.
            int distance = red * red + green * green + blue * blue;
            if (distance < nearest) (nearest, found) = (distance, name);
        }
        // Only an empty table leads here without a name; the colour is then written as hex, such
        // as #0A0B0C.
        return found ?? "#" + color.ToString("X6");
    }
}
