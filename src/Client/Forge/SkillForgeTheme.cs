using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Text;

namespace Everglow.Forge;

/// <summary>The look of the skill forge: colours, sizes, pictures and fonts, each said here or in its file and nowhere else.</summary>
/// <remarks>
/// Templates write a value as {name}, drawings of staff tools a colour. The build, which draws them, has this class too,
/// so it needs nothing else of the client.
/// </remarks>
public sealed class SkillForgeTheme
{
    public Color canvas = Color.Parse("#1B1C1F"), panel = Color.Parse("#202125"), node = Color.Parse("#2A2C31");
    public Color field = Color.Parse("#1F2024"), piece = Color.Parse("#262C38"), well = Color.Parse("#141518");
    public Color border = Color.Parse("#3A3D44"), strongBorder = Color.Parse("#4A4E57");
    public Color divider = Color.Parse("#303238"), headerDivider = Color.Parse("#34373D");
    public Color textPrimary = Color.Parse("#E6E7EA"), textSecondary = Color.Parse("#A9ADB6"), textMuted = Color.Parse("#8A8F99");
    public Color textExample = Color.Parse("#B9CCFF"), faintSign = Color.Parse("#6B7079");
    public Color accent = Color.Parse("#4C8DFF"), selectionBox = Color.Parse("#4D99FF");
    public Color fits = Color.Parse("#4FC3D1"), refused = Color.Parse("#E06666");
    public Color pieceBorder = Color.Parse("#3B4D73"), pieceLabel = Color.Parse("#8CB4FF"), pieceLabelHover = Color.Parse("#E6EEFF");
    public Color hover = Color.Parse("#2A2C31"), selectedRow = Color.Parse("#262C38");
    public Color toggleOn = Color.Parse("#2C3E66"), toggleOnText = Color.Parse("#E6EEFF"), nullDash = Color.Parse("#4A4E57");
    public Color flowLine = Color.Parse("#6B7079"), minimapViewport = Color.Parse("#6B7079");

    public Color buttonHover = Color.Parse("#34373D"), dangerHover = Color.Parse("#402628"), dangerText = Color.Parse("#E98B8B");
    public Color save = Color.Parse("#3D6FE0"), savePressed = Color.Parse("#315CC0");
    public Color saveHover = Color.Parse("#4A7BEA"), saveHoverBorder = Color.Parse("#6B96F2");

    // What fits a plug, and hints about steps that may not work.
    public Color fitsFill = Color.Parse("#22363B"), fitsBorder = Color.Parse("#3B7C86"), fitsText = Color.Parse("#A6E3EA");
    public Color amber = Color.Parse("#E0B04A"), amberFill = Color.Parse("#2E2A1E"), amberBorder = Color.Parse("#6B5A2A");
    public Color amberHover = Color.Parse("#3D3622");

    public Color familyStart = Color.Parse("#8A8F99"), familyTargeting = Color.Parse("#46B3A8");
    public Color familyAttacks = Color.Parse("#E0675A"), familyAuras = Color.Parse("#E0B04A");
    public Color familyMovement = Color.Parse("#5FB3E8"), familyTiming = Color.Parse("#9A7FE0");
    public Color familyVisual = Color.Parse("#E07AA8"), familyHelpers = Color.Parse("#7BC46A");

    public Color socketFlow = Color.Parse("#C9CCD2"), socketNumber = Color.Parse("#7BC46A"), socketCondition = Color.Parse("#D77AD0");
    public Color socketActivator = Color.Parse("#E0B04A"), socketMany = Color.Parse("#4FC3D1"), socketOnImpact = Color.Parse("#F0913A");

    /// <summary>The grid is the step for what stands between the rows of a node and its edges.</summary>
    public float rowHeight = 32, headerHeight = 36, headerStripe = 3, fieldHeight = 24, grid = 4;
    public float nodeRadius = 8, fieldRadius = 5, buttonRadius = 6, chipRadius = 4;
    public float nodeWidthSmall = 200, nodeWidthMedium = 250, nodeWidthLarge = 300;
    /// <summary>A plug: its shape, the gap around it, and what takes the pointer.</summary>
    public float socketDot = 10, socketRing = 2, socketHit = 20;
    public Vector2 portNotch = new(64, 15);
    public float portNotchRadius = 7;
    public bool showPortNotch;
    public float sizeTitle = 22, sizeNodeTitle = 14, sizeBody = 13.5f, sizeLabel = 13, sizeSmall = 12, sizeValue = 13, sizeSection = 12;
    /// <summary>Of names in bars and lists, in larger entries, and of what an empty graph says.</summary>
    public float sizeName = 14, sizeEntry = 15, sizeGraphHint = 24;

    public Sprite? spPixel, spField, spFieldNull, spToggleYes, spToggleNo, spChevron, spFamily, spGlow, spStripe;
    public Sprite? spRound4Fill, spRound4Outline, spRound5Fill, spRound5Outline;
    public Sprite? spRound6Fill, spRound6Outline, spRound8Fill, spRound8Outline;
    public Sprite? spSocketCircle, spSocketDiamond, spSocketRoundSquare, spSocketRingDot, spSocketTriangle, spNotchFill, spNotchOutline;
    public Sprite? spSearch, spClose, spBack, spPlus;
    public Texture? texDots;
    public Font? sansRegular, sansMedium, sansSemiBold, monoRegular;

    static SkillForgeTheme? instance;

    public static SkillForgeTheme Instance => instance ??= Library.Load<SkillForgeTheme>("SkillForgeTheme") ?? new();

    public Color glow => accent.WithAlpha(0.25f);
    public Color selectionFill => selectionBox.WithAlpha(0.3f);
    /// <summary>Of explanations.</summary>
    public float sizeNote => sizeLabel - 0.5f;
    /// <summary>How far the middle of a node's title is below its upper edge.</summary>
    public float titleMiddle => headerHeight / 2 + 1;
    public float socketRim => socketDot + 2 * socketRing;
    /// <summary>The height of the round end of a node's last piece.</summary>
    public float pieceFoot => 2 * nodeRadius;

    // How much smaller than drawn the corners of pictures are, in percent. Their names say with which radius they are drawn.
    public float nodeCorners => 100 * 8 / nodeRadius;
    public float buttonCorners => 100 * 6 / buttonRadius;
    public float fieldCorners => 100 * 5 / fieldRadius;
    public float chipCorners => 100 * 4 / chipRadius;
    public float notchCorners => 100 * 7 / portNotchRadius;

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
