/*
 * Holds four fixed tables of colours, each entry a "#RRGGBB" text with the name for it. Hair, Skin
 * and Eyes match the categories of the same name in CharColorCategory, while the armour has one
 * table for its parts. Names hold only within their table: "Dark Brown" is #3E250D for hair but
 * #351B09 for eyes, and #FFD856 is "Blonde" for hair but "Golden Yellow" for eyes. The arrays are
 * shared and readonly protects only the reference, so callers must not write to the elements.
 */
namespace Everglow.Looks;

/// <summary>The colours to choose from with their names, in the order in which they are shown.</summary>
static class CharPalettes
{
    /// <summary>
    /// Browns come first, then reds, a mixed middle part, oranges and blondes. The last ten entries
    /// run from black to white with a slight violet tint: "Gray" is #8A838E, which is 138, 131,
    /// 142. Black is #000001 here and in Eyes, but #000000 in Armor, so a comparison with pure
    /// black misses it.
    /// </summary>
    public static readonly (string Hex, string Name)[] Hair =
    [
        ("#251607", "Very Dark Brown"), ("#3E250D", "Dark Brown"), ("#4D2E10", "Deep Brown"), ("#744418", "Brown"),
        ("#93561E", "Warm Brown"), ("#936329", "Auburn"), ("#AD7430", "Chestnut"), ("#330000", "Darkest Red"), ("#4F0000", "Very Dark Red"),
        ("#720000", "Dark Red"), ("#930000", "Crimson"), ("#AD0000", "Scarlet"), ("#BB0056", "Hot Pink"), ("#620083", "Purple"),
        ("#3800AA", "Indigo"), ("#3885AA", "Teal Blue"), ("#258554", "Forest"), ("#078507", "Bright Green"), ("#91851E", "Dark Blonde"),
        ("#A3401A", "Copper"), ("#BF4E17", "Burnt Orange"), ("#DE850B", "Golden Brown"), ("#FF9900", "Orange"), ("#FFC22A", "Golden"),
        ("#FFD856", "Blonde"), ("#FFE58E", "Platinum Blonde"), ("#000001", "Black"), ("#1F1722", "Near Black"),
        ("#423C46", "Dark Charcoal"), ("#645E68", "Dark Gray"), ("#8A838E", "Gray"), ("#A39BA8", "Silver"), ("#BEB5C4", "Light Silver"),
        ("#D0C6D7", "Pale Silver"), ("#E2D7E9", "Ghost White"), ("#F7EBFF", "White"),
    ];

    /// <summary>
    /// The order goes by groups, not by brightness overall: tans, browns, olives, blues, reds up to
    /// peach, greens, and two greys at the end. Within a group it runs from dark to light, so a new
    /// colour belongs inside its group; "Caramel" closes the browns before "Dark Olive" starts the
    /// next.
    /// </summary>
    public static readonly (string Hex, string Name)[] Skin =
    [
        ("#EBB976", "Tan"), ("#EDC486", "Warm Tan"), ("#FFD290", "Sandy"), ("#FFE8AF", "Pale"), ("#54330C", "Darkest Brown"),
        ("#643E0F", "Ebony"), ("#7E4E14", "Dark Brown"), ("#98612D", "Brown"), ("#987448", "Warm Brown"), ("#BB8E58", "Caramel"),
        ("#B6A25E", "Dark Olive"), ("#D0B96B", "Olive"), ("#E2C974", "Warm Olive"), ("#ECD27D", "Sandy Olive"), ("#F5E392", "Light Olive"),
        ("#3C649C", "Deep Blue"), ("#4A7CC2", "Blue"), ("#57A6DE", "Sky Blue"), ("#7AB4DE", "Light Blue"), ("#9CC6DE", "Pale Blue"),
        ("#BFD4DE", "Icy Blue"), ("#A3261E", "Crimson"), ("#B4422C", "Dark Scarlet"), ("#B45936", "Scarlet"), ("#B47150", "Warm Red"),
        ("#CD815B", "Salmon"), ("#E08D63", "Light Salmon"), ("#F5AF79", "Peach"), ("#FFD19A", "Light Peach"), ("#284311", "Deep Forest"),
        ("#38561A", "Forest"), ("#4C7430", "Woodland"), ("#869335", "Sage"), ("#A6AD6B", "Pale Green"), ("#202020", "Charcoal"),
        ("#E0DBDB", "Ash"),
    ];

    /// <summary>
    /// Has 36 entries, as Hair and Skin do, in short groups: browns, blues, greens, ambers, reds,
    /// oranges, violets, teals, pinks and greys. The five greys at the end reuse values from Hair,
    /// some under other names: #A39BA8 is "Light Gray" here and "Silver" there.
    /// </summary>
    public static readonly (string Hex, string Name)[] Eyes =
    [
        ("#351B09", "Dark Brown"), ("#582D0F", "Warm Brown"), ("#934B19", "Brown"), ("#A86523", "Hazel Brown"), ("#C69243", "Hazel"),
        ("#C6A36E", "Light Hazel"), ("#061748", "Navy"), ("#0A2470", "Deep Blue"), ("#0D319A", "Blue"), ("#50639A", "Steel Blue"),
        ("#002500", "Very Dark Green"), ("#005B00", "Forest Green"), ("#00A300", "Green"), ("#332B09", "Dark Amber"), ("#625211", "Amber"),
        ("#B6981F", "Golden"), ("#720000", "Dark Red"), ("#AD0000", "Crimson"), ("#FF0000", "Bright Red"), ("#C26100", "Dark Orange"),
        ("#FF9900", "Orange"), ("#FFD856", "Golden Yellow"), ("#660066", "Dark Violet"), ("#950095", "Violet"),
        ("#DB00DB", "Bright Violet"), ("#01563C", "Forest Teal"), ("#08A17B", "Teal"), ("#0AD7A4", "Bright Teal"), ("#CC59BE", "Mauve"),
        ("#F069E0", "Pink"), ("#F09AD7", "Light Pink"), ("#000001", "Black"), ("#343035", "Near Black"), ("#645E68", "Dark Gray"),
        ("#A39BA8", "Light Gray"), ("#E2D7E9", "White"),
    ];

    /// <summary>
    /// Eleven neutral greys come first, in steps of about a tenth of 255: #1A1A1A is 26, #333333 is
    /// 51, and so on to #FFFFFF. Nine groups of six follow, from red through orange, gold, green,
    /// teal, blue, violet and rose to brown, each from dark to light. That makes 65 entries, more
    /// than the 36 of the other tables, so an index from one table may not fit another.
    /// </summary>
    public static readonly (string Hex, string Name)[] Armor =
    [
        ("#000000", "Black"), ("#1A1A1A", "Near Black"), ("#333333", "Dark Gray"), ("#4D4D4D", "Charcoal"), ("#666666", "Gray"),
        ("#808080", "Silver"), ("#999999", "Light Gray"), ("#B3B3B3", "Light Silver"), ("#CCCCCC", "Pale Gray"), ("#E6E6E6", "Off White"),
        ("#FFFFFF", "White"), ("#4D0000", "Darkest Red"), ("#800000", "Maroon"), ("#B30000", "Dark Red"), ("#FF0000", "Red"),
        ("#FF4D4D", "Light Red"), ("#FF9999", "Pale Red"), ("#4D2200", "Dark Bronze"), ("#994400", "Dark Orange"), ("#CC5500", "Orange"),
        ("#FF6600", "Bright Orange"), ("#FF9933", "Light Orange"), ("#FFCC80", "Pale Orange"), ("#4D3D00", "Dark Gold"),
        ("#806600", "Dark Yellow"), ("#B38F00", "Gold"), ("#FFD700", "Bright Gold"), ("#FFE566", "Yellow"), ("#FFF0A3", "Pale Yellow"),
        ("#003300", "Darkest Green"), ("#006600", "Forest Green"), ("#009900", "Green"), ("#00CC00", "Bright Green"),
        ("#33FF33", "Light Green"), ("#99FF99", "Pale Green"), ("#003333", "Dark Teal"), ("#006666", "Teal"), ("#009999", "Medium Teal"),
        ("#00CCCC", "Bright Teal"), ("#00FFFF", "Cyan"), ("#99FFFF", "Pale Cyan"), ("#000033", "Dark Navy"), ("#000066", "Navy"),
        ("#0000B3", "Dark Blue"), ("#0000FF", "Blue"), ("#4D4DFF", "Bright Blue"), ("#9999FF", "Pale Blue"), ("#330033", "Dark Violet"),
        ("#660066", "Violet"), ("#9900CC", "Purple"), ("#CC00FF", "Bright Purple"), ("#E066FF", "Lilac"), ("#F0B3FF", "Pale Lilac"),
        ("#4D0026", "Dark Rose"), ("#990033", "Dark Magenta"), ("#CC0044", "Magenta"), ("#FF0066", "Bright Magenta"), ("#FF66AA", "Pink"),
        ("#FFB3CC", "Pale Pink"), ("#1A0D00", "Dark Brown"), ("#4D2600", "Warm Brown"), ("#7A3B00", "Brown"), ("#A05000", "Bronze"),
        ("#C86400", "Copper"), ("#E07820", "Light Copper"),
    ];
}
