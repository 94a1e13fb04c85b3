using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>A text box of a cutscene, with the name of its speaker.</summary>
public sealed class Dialogger_BoxController : Component, IStaged
{
    const float Small = 0.94f, Swiftness = 15, Smallest = 0.5f;

    [Required] public UiRect scaler = null!, box = null!;
    [Required] public Image boxBG = null!, namePlateBG = null!;
    [Required] public TextLabel text = null!, nameText = null!;
    /// <summary>The tails that point to the speaker; at most one is shown.</summary>
    public Image[] leads = [];
    /// <summary>Shown while the player can turn the page.</summary>
    [Required] public SceneObject goOn = null!;
    public List<Sprite> skins = [];

    Vector2 usualSize;
    Dialogger_Manager? film;
    float scale = 1, wanted = 1;
    bool isVisible;

    /// <summary>The number by which the pages name it.</summary>
    public int ID { get; private set; }
    public Dialogger_Command Line { get; private set; } = null!;
    public bool IsVisible => isVisible;

    protected override void OnCreated() => usualSize = box.SizeDelta;

    /// <summary>Hides it until a page needs it.</summary>
    internal void Prepare(Dialogger_Manager shownIn, int number)
    {
        (film, ID, Line) = (shownIn, number, BoxLine.Usual(number));
        Apply();
    }

    public void Show(Dialogger_Command line, bool atOnce = false)
    {
        Line = line = Dialogger_Command.Of(line.Command, [.. line.Params, .. Line.Params.Skip(line.Params.Count)]);
        if (Transform is UiRect place) place.Place = line.GetPoint(1);
        bool wasVisible = isVisible;
        (isVisible, wanted) = (line.GetInt(4) == 1, line.GetFloat(3));
        if (atOnce) scale = wanted;
        else if (!wasVisible) scale = wanted * Small;
        box.SizeDelta = usualSize * line.GetPoint(5);
        int letters = line.GetInt(11);
        (text.Text, text.Size) = (Spoken(line.GetString(8)), letters);
        // A text that is too long for its box gets smaller letters.
        text.AutoSize = new(letters * Smallest, letters);
        ChangeName(line.GetString(7));
        (namePlateBG.Color, nameText.Color) = (line.GetColor(12, Color.Black), line.GetColor(13, Color.Black));
        (boxBG.Color, text.Color) = (line.GetColor(14, Color.Black), line.GetColor(15, Color.Black));
        int lead = line.GetInt(16) < 0 ? -1 : line.GetInt(17), skin = line.GetInt(18);
        for (int i = 0; i < leads.Length; i++) (leads[i].Object.IsActive, leads[i].Color) = (i == lead, boxBG.Color);
        HangPlate(lead >= 0 && lead < leads.Length && leads[lead].Rect.AnchorMin.X > 0.5f);
        if (skin >= 0 && skin < skins.Count) boxBG.Sprite = skins[skin];
        Apply();
    }

    /// <summary>Staff see what they have written, and not their own names in it.</summary>
    string Spoken(string words) => film!.editor ? words : StringReplace.Replace(words);

    /// <param name="plate">The name, and below it what the speaker is.</param>
    void ChangeName(string plate)
    {
        string[] lines = Spoken(Util.RemoveHtmlTags(plate)).Split('\n', 2);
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
        if (film == null) return;
        scale += (wanted - scale) * MathF.Min(Clock.Delta * Swiftness, 1);
        Apply();
    }

    void Apply()
    {
        scaler.Scale = new(scale, scale, 1);
        bool isShown = isVisible && !film!.HoldsBoxesBack;
        if (box.Object.IsActive != isShown) box.Object.IsActive = isShown;
        bool mayTurn = isShown && film!.MayTurnAt(this);
        if (goOn.IsActive != mayTurn) goOn.IsActive = mayTurn;
    }
}
