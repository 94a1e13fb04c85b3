using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;

namespace Everglow.Forge;

/// <summary>The colours, sizes, pictures and fonts of the graph.</summary>
public sealed class SkillForgeTheme
{
    public Color canvas = Color.Parse("#1B1C1F"), panel = Color.Parse("#202125"), node = Color.Parse("#2A2C31");
    public Color field = Color.Parse("#1F2024"), piece = Color.Parse("#262C38");
    public Color border = Color.Parse("#3A3D44"), divider = Color.Parse("#303238"), headerDivider = Color.Parse("#34373D");
    public Color textPrimary = Color.Parse("#E6E7EA"), textSecondary = Color.Parse("#A9ADB6"), textMuted = Color.Parse("#8A8F99");
    public Color accent = Color.Parse("#4C8DFF"), save = Color.Parse("#3D6FE0");
    public Color fits = Color.Parse("#4FC3D1"), refused = Color.Parse("#E06666");
    public Color pieceBorder = Color.Parse("#3B4D73"), pieceLabel = Color.Parse("#8CB4FF");
    public Color hover = Color.Parse("#2A2C31"), selectedRow = Color.Parse("#262C38");
    public Color toggleOn = Color.Parse("#2C3E66"), toggleOnText = Color.Parse("#E6EEFF"), nullDash = Color.Parse("#4A4E57");
    public Color flowLine = Color.Parse("#6B7079"), minimapViewport = Color.Parse("#6B7079");

    public Color familyStart = Color.Parse("#8A8F99"), familyTargeting = Color.Parse("#46B3A8");
    public Color familyAttacks = Color.Parse("#E0675A"), familyAuras = Color.Parse("#E0B04A");
    public Color familyMovement = Color.Parse("#5FB3E8"), familyTiming = Color.Parse("#9A7FE0");
    public Color familyVisual = Color.Parse("#E07AA8"), familyHelpers = Color.Parse("#7BC46A");

    public Color socketFlow = Color.Parse("#C9CCD2"), socketNumber = Color.Parse("#7BC46A"), socketCondition = Color.Parse("#D77AD0");
    public Color socketActivator = Color.Parse("#E0B04A"), socketMany = Color.Parse("#4FC3D1"), socketOnImpact = Color.Parse("#F0913A");

    public float rowHeight = 32, headerHeight = 36, headerStripe = 3, fieldHeight = 24, grid = 4;
    public float nodeRadius = 8, fieldRadius = 5, buttonRadius = 6, chipRadius = 4;
    public float nodeWidthSmall = 200, nodeWidthMedium = 250, nodeWidthLarge = 300;
    public float socketDot = 10, socketRing = 2, socketHit = 20, portNotchRadius = 7;
    public Vector2 portNotch = new(64, 15);
    public bool showPortNotch;
    public float sizeTitle = 22, sizeNodeTitle = 14, sizeBody = 13.5f, sizeLabel = 13, sizeSmall = 12, sizeValue = 13, sizeSection = 12;

    public Sprite? spPixel, spField, spFieldNull, spToggleYes, spToggleNo, spChevron, spFamily, spGlow, spStripe;
    public Sprite? spRound4Fill, spRound4Outline, spRound5Fill, spRound5Outline;
    public Sprite? spRound6Fill, spRound6Outline, spRound8Fill, spRound8Outline;
    public Sprite? spSocketCircle, spSocketDiamond, spSocketRoundSquare, spSocketRingDot, spSocketTriangle, spNotchFill, spNotchOutline;
    public Sprite? spSearch, spClose, spBack, spPlus;
    public Font? sansRegular, sansMedium, sansSemiBold, monoRegular;

    static SkillForgeTheme? instance;

    public static SkillForgeTheme Instance => instance ??= Library.Load<SkillForgeTheme>("SkillForgeTheme") ?? new();

    /// <summary>The colour of a family of nodes.</summary>
    public static Color Family(string? name) => name switch
    {
        "Targeting" => Instance.familyTargeting,
        "Attacks" => Instance.familyAttacks,
        "Auras" => Instance.familyAuras,
        "Movement" => Instance.familyMovement,
        "Timing" => Instance.familyTiming,
        "Visual" => Instance.familyVisual,
        "Helpers" => Instance.familyHelpers,
        _ => Instance.familyStart,
    };
}
