using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>A text box of a cutscene, with the name of its speaker.</summary>
public sealed class Dialogger_BoxController : Component, IStaged
{
    const float Small = 0.94f, Smallest = 0.5f;

    [Required] public Dialogger_ScaleManager boxScaler = null!;
    /// <summary>The paper, which has the size.</summary>
    [Required] public UiRect BoxBGTF = null!;
    [Required] public Image boxBG = null!, namePlateBG = null!;
    [Required] public TextLabel text = null!, nameText = null!;
    /// <summary>The lead, which points to the speaker: it stands in one of these places, and shows one of its kinds.</summary>
    [Required] public UiRect smartArrow = null!;
    /// <inheritdoc cref="smartArrow"/>
    public List<UiRect> reallyDumbArrows = [];
    /// <inheritdoc cref="smartArrow"/>
    public Image[] leads = [];
    /// <summary>Shown while the player can turn the page.</summary>
    [Required] public SceneObject goOn = null!;
    public List<Sprite> skins = [];

    Vector2 usualSize;
    Dialogger_Manager? film;

    /// <summary>The number by which the pages name it.</summary>
    public int ID { get; private set; }
    public Dialogger_Command Line { get; private set; } = null!;
    public bool isVisible { get; private set; }
    /// <summary>The speaker, and what he is.</summary>
    public string nameStore => NameLine(0);
    /// <inheritdoc cref="nameStore"/>
    public string subStore => NameLine(1);

    string NameLine(int index) => ExtractOriginalStrings(Line.GetString(BoxLine.Name)).ElementAtOrDefault(index) ?? "";

    /// <summary>The lines of a name, which some films write with their sizes.</summary>
    static string[] ExtractOriginalStrings(string formattedString) => Util.RemoveHtmlTags(formattedString).Split('\n', 2);

    protected override void OnCreated() => usualSize = BoxBGTF.SizeDelta;

    /// <summary>Hides it until a page needs it.</summary>
    internal void Prepare(Dialogger_Manager shownIn, int number)
    {
        (film, ID, Line) = (shownIn, number, BoxLine.Usual(number));
        Apply();
    }

    public void Show(Dialogger_Command line, bool atOnce = false)
    {
        Line = line = Dialogger_Command.Of(line.Command, [.. line.Params, .. Line.Params.Skip(line.Params.Count)]);
        if (Transform is UiRect place) place.Place = line.GetPoint(BoxLine.X);
        bool wasVisible = isVisible;
        (isVisible, boxScaler.scale) = (line.GetInt(BoxLine.Visible) == 1, line.GetFloat(BoxLine.Scale));
        if (atOnce) boxScaler.BeginAt(boxScaler.scale);
        else if (!wasVisible) boxScaler.BeginAt(boxScaler.scale * Small);
        BoxBGTF.SizeDelta = usualSize * line.GetPoint(BoxLine.Width);
        DisplayText(line.GetString(BoxLine.Text));
        ChangeFontSize(line.GetInt(BoxLine.Letters));
        ChangeName(line.GetString(BoxLine.Name));
        (namePlateBG.Color, nameText.Color) = (GetHTMLColor(BoxLine.NameGround), GetHTMLColor(BoxLine.NameInk));
        ChangeBoxBGColor(GetHTMLColor(BoxLine.Ground));
        text.Color = GetHTMLColor(BoxLine.Ink);
        ChangeLead(line.GetInt(BoxLine.LeadStyle));
        CallArrow(line.GetInt(BoxLine.Lead));
        ChangeSkin(line.GetInt(BoxLine.Skin));
        Apply();
    }

    Color GetHTMLColor(int value)
    {
        if (Line.TryGetColor(value, out var color)) return color;
        Log.Warning($"text box {ID}: '{Line.GetString(value)}' is no HTML color");
        return Color.Black;
    }

    void DisplayText(string words) => text.Text = Spoken(words);

    /// <summary>A text that is too long for its box gets smaller letters.</summary>
    void ChangeFontSize(int size) => (text.Size, text.AutoSize) = (size, new(size * Smallest, size));

    void ChangeBoxBGColor(Color color)
    {
        boxBG.Color = color;
        foreach (var lead in leads) lead.Color = color;
    }

    void ChangeSkin(int index)
    {
        if (index >= 0 && index < skins.Count) boxBG.Sprite = skins[index];
    }

    void ChangeLead(int index)
    {
        for (int i = 0; i < leads.Length; i++) leads[i].Object.IsActive = i == index;
    }

    /// <param name="place">Of the lead, counted from 1. There is no lead anywhere else.</param>
    void CallArrow(int place)
    {
        smartArrow.Object.IsActive = place > 0 && place <= reallyDumbArrows.Count;
        if (smartArrow.Object.IsActive) smartArrow.CopyPlace(reallyDumbArrows[place - 1]);
        HangPlate(smartArrow.Object.IsActive && smartArrow.AnchorMin.X > 0.5f);
    }

    /// <summary>Staff see what they have written, and not their own names in it.</summary>
    string Spoken(string words) => film!.editor ? words : StringReplace.Replace(words);

    /// <param name="plate">The name, and below it what the speaker is.</param>
    void ChangeName(string plate)
    {
        string[] lines = [.. ExtractOriginalStrings(plate).Select(Spoken)];
        namePlateBG.Object.IsActive = lines[0] != "";
        nameText.Text = $"<size=42>{lines[0]}</size>" + (lines.Length > 1 ? $"\n<size=24>{lines[1]}</size>" : "");
    }

    /// <summary>The name hangs at that end of the box at which the speaker stands.</summary>
    void HangPlate(bool isRight)
    {
        var plate = namePlateBG.Rect;
        float end = isRight ? 1 : 0, inset = MathF.Abs(plate.Place.X);
        (plate.AnchorMin, plate.AnchorMax, plate.Pivot) = (new(end, 1), new(end, 1), new(end, plate.Pivot.Y));
        plate.Place = plate.Place with { X = isRight ? -inset : inset };
    }

    protected override void OnUpdate()
    {
        if (film != null) Apply();
    }

    void Apply()
    {
        bool isShown = isVisible && !film!.CheckInvisoboxes();
        if (BoxBGTF.Object.IsActive != isShown) BoxBGTF.Object.IsActive = isShown;
        bool mayTurn = isShown && film!.MayTurnAt(this);
        if (goOn.IsActive != mayTurn) goOn.IsActive = mayTurn;
    }
}
