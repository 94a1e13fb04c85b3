using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;

namespace Everglow.Story;

/// <summary>A picture, a person or a thing on the stage of a cutscene.</summary>
public sealed class CutsceneActor : Component, IStaged
{
    /// <summary>How large figures are drawn, whose own units are those of the world.</summary>
    /// <remarks>One pixel of a picture is one unit of the stage.</remarks>
    const float FigureSize = 60;
    /// <summary>In seconds. Films write the moment of a pause with few digits.</summary>
    const float LongestResume = 0.1f;
    /// <summary>What is tagged so helps staff to place somebody. No player sees it.</summary>
    const string Guide = "Cutscene Guide";

    static readonly int hidden = Layers.Find("Default"), seen = Layers.Find("Cutscene");

    /// <summary>Its sprites with their own colours, once a film has tinted them.</summary>
    readonly Dictionary<SpriteRenderer, Color> allTheSpriteColors = [];
    Dialogger_MovementTransform mover = null!;
    SortingGroup group = null!;
    SceneObject it = null!;
    /// <summary>Whether it is seen, and with what helps staff, since its parts were told so.</summary>
    (bool, bool)? dressed;

    internal Dialogger_Manager film { get; private set; } = null!;
    /// <summary>The number by which the pages name it.</summary>
    public int ID { get; private set; }
    public string Name { get; private set; } = "";
    /// <summary>What staff see, who need its number too.</summary>
    public string theyveGotANameForYou => $"O{ID} {Name}";
    /// <summary>How it was loaded: "bg", "player", "npc" or "actor".</summary>
    public string Kind { get; private set; } = "";
    public bool isBG => Kind == "bg";

    /// <summary>The second one is for what moves by itself, such as a lantern in somebody's hand.</summary>
    public Animator? anim { get; private set; }
    /// <inheritdoc cref="anim"/>
    public Animator? anim2 { get; private set; }
    /// <summary>What the film lets them play; empty before.</summary>
    public string lastAnimName { get; private set; } = "";
    /// <inheritdoc cref="lastAnimName"/>
    public string lastAnim2Name { get; private set; } = "";
    /// <summary>When a page has sent him to a moment within his animation; null if he plays it from its beginning.</summary>
    float? sentAt;
    /// <summary>Whether he plays on without waiting for pages, because one has sent him into his animation.</summary>
    internal bool PlaysOn => sentAt != null;
    /// <summary>Whether he goes on just now. The pause at which he begins has been made already.</summary>
    internal bool IsResuming => Clock.Now - sentAt < LongestResume;

    public IEnumerable<string> stateNames => StatesOf(anim);
    public IEnumerable<string> stateNames2 => StatesOf(anim2);

    public Dialogger_Command Line { get; private set; } = null!;

    static IEnumerable<string> StatesOf(Animator? animator) => animator?.Set?.States.Select(static state => state.Name) ?? [];

    /// <summary>Takes something over that was made for the stage.</summary>
    /// <remarks>It rests until the first page, and so do its animations and sounds.</remarks>
    internal static CutsceneActor Mount(SceneObject it, Dialogger_Manager film, int number, string name, string kind)
    {
        var carrier = new SceneObject($"OBJ {number} - {name}", film.cam.Transform) { IsActive = false };
        var made = carrier.Add<CutsceneActor>();
        (made.it, made.film, made.ID, made.Name, made.Kind) = (it, film, number, name, kind);
        (made.mover, made.group) = (carrier.Add<Dialogger_MovementTransform>(), carrier.Add<SortingGroup>());
        made.group.SortingLayer = "Cutscene-0";
        made.Line = ActorLine.Usual(number, made.isBG);
        float size = made.isBG ? 1 : FigureSize;
        it.Transform.SetParent(carrier.Transform, false);
        (it.Transform.Position, it.Transform.Scale) = (default, new(size, size, 1));
        it.IsActive = true;
        var own = it.GetBelow<Dialogger_MetaData>(true);
        if (own == null && kind == "actor")
            Log.Warning($"Note to CONTENT TEAM: {name} doesn't have any metadata. It might not be a cutscene object. "
                + "If you know it is, make sure it's built correctly when published.");
        (made.anim, made.anim2) = (own?.anim ?? it.GetBelow<Animator>(true), own?.anim2);
        return made;
    }

    /// <summary>Shows, moves and tints it.</summary>
    public void Show(Dialogger_Command line, bool atOnce = false)
    {
        Line = Complete(line);
        it.IsActive = Line.GetInt(ActorLine.Active) == 1;
        ShowGuides();
        group.Order = Line.GetInt(ActorLine.Order);
        ApplyColorToAllSprites(Line.GetColor(ActorLine.Tint, Color.Clear));
        float scale = Line.GetFloat(ActorLine.Scale);
        mover.Swing = isBG ? 1 / Dialogger_MovementTransform.Unit : scale * FigureSize;
        // The stage begins at 0.
        var at = new Vector3(Line.GetPoint(ActorLine.X), MathF.Max(0, Line.GetFloat(ActorLine.Z)));
        mover.StartMove(at, scale, Line.GetFloat(ActorLine.Turn),
            atOnce ? null : Motion.Read(Line.GetString(ActorLine.Motion)),
            Line.GetFloat(ActorLine.Curve), Line.GetInt(ActorLine.Facing) == -1);
    }

    /// <summary>Older lines are shorter, and a line may leave how somebody looks, and whether he acts, as it is.</summary>
    Dialogger_Command Complete(Dialogger_Command line)
    {
        string[] values = [.. line.Params, .. Line.Params.Skip(line.Params.Count)];
        for (int i = line.Params.Count; i < ActorLine.Active; i++) values[i] = "0";
        if (line.GetInt(ActorLine.Facing) is not (1 or -1)) values[ActorLine.Facing] = Line.GetString(ActorLine.Facing);
        if (line.GetInt(ActorLine.Active) == -1) values[ActorLine.Active] = Line.GetString(ActorLine.Active);
        return Dialogger_Command.Of(line.Command, values);
    }

    /// <summary>Shows or hides all of it, as its line and the stage want it.</summary>
    internal void ShowGuides()
    {
        var wanted = (Line.GetInt(ActorLine.Visible) != 0, film.ShowsGuides);
        if (dressed == wanted) return;
        dressed = wanted;
        GetOnTheLayer(Object, wanted.Item1);
    }

    void GetOnTheLayer(SceneObject part, bool isSeen)
    {
        isSeen &= film.ShowsGuides || part.Tag != Guide;
        part.Layer = isSeen ? seen : hidden;
        foreach (var child in part.Transform.Children) GetOnTheLayer(child.Object, isSeen);
    }

    void ApplyColorToAllSprites(Color tint)
    {
        if (allTheSpriteColors.Count == 0 && tint != Color.White) BiblicallyAccurateColorTint();
        foreach (var (sprite, own) in allTheSpriteColors)
            if (sprite.IsAlive()) sprite.Color = own * tint;
    }

    /// <summary>Remembers how it looks without a tint.</summary>
    void BiblicallyAccurateColorTint()
    {
        var sprites = new List<SpriteRenderer>();
        it.GetAllBelow(sprites, true);
        foreach (var sprite in sprites) allTheSpriteColors[sprite] = sprite.Color;
    }

    /// <summary>Plays an animation, and behind "#" that of the second animator; "n" keeps both.</summary>
    /// <remarks>Behind a comma it may say at which share of it to begin.</remarks>
    public void Play(Dialogger_Command line)
    {
        string[] states = line.GetString(1).Split('#', 2);
        if (states[0] == "n") return;
        if (states[0] != "" && states[0] != lastAnimName && CallAnimation(anim, states[0], line.GetFloat(3)))
        {
            lastAnimName = states[0];
            sentAt = states[0].Contains(',') || line.GetFloat(3) > 0 ? Clock.Now : null;
        }
        if (states is [_, { Length: > 0 } second] && second != lastAnim2Name && CallAnimation(anim2, second, 0)) lastAnim2Name = second;
    }

    bool CallAnimation(Animator? animator, string state, float start)
    {
        string[] parts = state.Split(',', 2);
        if (parts.Length > 1) start = Dialogger_Command.ReadNumber(parts[1]);
        if (animator?.Has(parts[0]) != true)
        {
            Log.Warning($"{Object.Name} has no animation '{parts[0]}'");
            return false;
        }
        animator.Speed = 1;
        animator.Play(parts[0], start > 0 ? start : null);
        return true;
    }

    /// <summary>Goes back to what it did before any page let it play something.</summary>
    internal void Rest()
    {
        if (lastAnimName != "") anim!.Play(anim.Set!.States[0].Name);
        if (lastAnim2Name != "") anim2!.Play(anim2.Set!.States[0].Name);
        lastAnimName = lastAnim2Name = "";
        sentAt = null;
    }
}
