using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Items;
using Everglow.SignIn;
using Everglow.Skills;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Staff;

/// <summary>
/// Plays any skill and any monster's attack in the real game, again and again, and lists the messages between client and server.
/// </summary>
public sealed class FightPage : Component
{
    const string HeroName = "Nora", Map = "wickworks", Cell = "Start";
    const float Apart = 7, HoldTime = 1.2f, Quiet = 0.4f, Longest = 12, Pause = 0.6f;
    const int MostLines = 10, Helpers = 9;
    /// <summary>A sword, a staff and a bow, in the order of the classes.</summary>
    static readonly int[] Weapons = [1002, 1003, 1004];
    static readonly int[] Speeds = [5, 10, 25, 50, 100, 200];

    /// <summary>A class or a kind of monster, with its skills or attacks.</summary>
    sealed record Fighter(string Name, int ID, bool IsClass, List<string> Attacks);

    [Required] public ComboBox? Who, What, Against, Speed;
    [Required] public TextLabel? Title, Talk;

    readonly List<Fighter> fighters = [];
    readonly List<string> talk = [];
    Routine? running;
    bool repeats = true, isNewHere = true;
    float began;
    int wielded;

    Fighter Chosen => fighters[Math.Max(Who!.Value, 0)];
    List<Fighter> Monsters => fighters.FindAll(static it => !it.IsClass);
    /// <summary>The monster that is attacked, or attacks.</summary>
    Fighter Opponent => Chosen.IsClass ? Monsters[Math.Max(Against!.Value, 0)] : Chosen;
    int Percent => Speeds[Math.Max(Speed!.Value, 0)];

    static Player? Hero => Entity.mainPlayer;
    static Monster? Foe => Area.currentArea?.Monsters.Values.FirstOrDefault(static it => it.monMapID < 0);

    /// <summary>Whether the hero is ready for the next attack.</summary>
    public bool IsReady { get; private set; }
    /// <summary>Whether an attack is running, until all its effects are over.</summary>
    public bool IsStriking { get; private set; }
    public IEnumerable<string> Attacks => fighters.SelectMany(static it => it.Attacks);

    protected override void OnStart()
    {
        var skills = Read("skills", "skills").ToDictionary(static it => (int)it["id"]!, static it => (string)it["nam"]!);
        foreach (var it in Read("classes", "classes"))
            fighters.Add(new((string)it["Name"]!, (int)it["item"]!, true,
                [.. it["skills"]!.Select(slot => skills[(int)((JProperty)slot).Value])]));
        foreach (var it in Read("monsters", "monsters"))
            fighters.Add(new((string)it["record"]!["strMonName"]!, (int)it["record"]!["MonID"]!, false,
                [.. it["attacks"]!.Select(static attack => (string)attack["nam"]!)]));
        Who!.SetOptions(fighters.Select(static it => it.Name));
        Against!.SetOptions(Monsters.Select(static it => it.Name));
        Speed!.SetOptions(Speeds.Select(static percent => $"{percent} %"));
        Speed.SetSilently(Array.IndexOf(Speeds, 100));
        Who.SetSilently(0);
        Against.SetSilently(0);
        Offer();
        Hear(Who.Changed, _ =>
        {
            Offer();
            Restart();
        });
        Hear(What!.Changed, _ => Restart());
        Hear(Against.Changed, _ => Restart());
        Hear(Speed.Changed, _ => SetPace());
        Hear(Tellum.RawRequestSent, line => Tell("<color=#FFD98A>", line));
        // It is raised on the thread that reads.
        Hear(Tellum.RawResponseReceived, line => Host.Current.Post(() => Tell("<color=#9FDDE8>", line)));
        Scenes.Keep(Object);
        Scenes.Load(SceneInitializer.FirstScene);
        running = Run(Play());
    }

    static IEnumerable<JToken> Read(string file, string list) =>
        JObject.Parse(File.ReadAllText(Path.Combine(Gallery.Content ?? "content", "Practice", file + ".json")))[list]!;

    void Offer()
    {
        What!.SetOptions(Chosen.Attacks);
        What.SetSilently(0);
        Against!.Interactable = Chosen.IsClass;
    }

    protected override void OnUpdate()
    {
        // No automatic attacks between the chosen ones.
        if (!isNewHere) Combat.Instance?.stopAutoTimer();
    }

    void SetPace()
    {
        Host.Current.Clock.Scale = Percent / 100f;
        Ask($"pace={Percent}");
    }

    static Task<HttpReply> Ask(string trouble) => Http.PostForm($"{Main.BaseURL}practice/trouble?{trouble}", []);

    /// <summary>Starts again with the present selection.</summary>
    [Bindable]
    public void Restart()
    {
        if (isNewHere) return;
        running?.Stop();
        running = Run(Play());
    }

    [Bindable] public void Repeat(bool on)
    {
        repeats = on;
        if (on && !IsStriking) Restart();
    }

    [Bindable]
    public void ShowBoxes(bool on)
    {
        if (Combat.Instance is { } driver) driver.showHitboxes = on;
    }

    /// <summary>Adds nine other players who fight too, or removes them.</summary>
    [Bindable]
    public void Help(bool on)
    {
        if (!isNewHere) Ask($"help={(on ? Helpers : 0)}");
    }

    /// <summary>Selects a skill or an attack by its name; false if there is none.</summary>
    public bool Choose(string name)
    {
        int who = fighters.FindIndex(it => it.Attacks.Contains(name));
        if (who < 0) return false;
        Who!.SetSilently(who);
        Offer();
        What!.SetSilently(fighters[who].Attacks.IndexOf(name));
        repeats = false;
        Restart();
        return true;
    }

    IEnumerator<Wait> Play()
    {
        if (isNewHere) yield return Wait.For(Enter());
        do
        {
            IsStriking = false;
            yield return Wait.For(Prepare());
            (IsStriking, began) = (true, Clock.Now);
            string name = Chosen.Attacks[Math.Max(What!.Value, 0)];
            Title!.Text = name;
            talk.Clear();
            Talk!.Text = "";
            yield return Wait.For(Chosen.IsClass ? UseSkill(What.Value) : LetStrike(name));
            IsStriking = false;
            Title.Text = $"{name}  <size=70%>{Clock.Now - began:0.0} s</size>";
            yield return Wait.Seconds(Pause);
        }
        while (repeats);
    }

    static bool IsFree => Hero?.FootprintRing != null && !UIManager.IsShown("Loader") && InputManager.InputEnabled;

    IEnumerator<Wait> Enter()
    {
        Title!.Text = "Nora comes";
        yield return Wait.Until(static () => Scenes.First<UILoginActions>() != null);
        Scenes.First<UILoginActions>()!.Login(HeroName, "lantern");
        yield return Wait.Until(static () =>
            Scenes.First<CharacterSelect>() != null && Scenes.Find("StateManager")?.Get<StateMachine>()?.Current?.Name == "CharSelect");
        Scenes.First<CharacterSelect>()!.GoPlay();
        yield return Wait.Until(static () => IsFree);
        Tellum.Instance?.sendRequest(new RequestMoveToArea(HeroName, Map, "", Cell, "Spawn"));
        yield return Wait.Until(static () => Area.currentArea?.mapName == Map && IsFree);
        isNewHere = false;
        SetPace();
    }

    /// <summary>Places the hero and the opponent, with the right equipment.</summary>
    IEnumerator<Wait> Prepare()
    {
        int slot = Math.Max(What!.Value, 0);
        if (Chosen.IsClass && !HasSkill(slot))
        {
            Tellum.Instance?.sendRequest(new RequestEquipItem(Chosen.ID));
            yield return Wait.Until(() => HasSkill(slot) && Hero is { isClassBundleReady: true, IsDressing: false });
        }
        if (Foe is { } former && former.ID != Opponent.ID)
        {
            former.DestroyGameObject();
            Area.currentArea!.removeEntity(former);
        }
        yield return Wait.For(Ask("spar=" + Opponent.ID));
        if (Chosen.IsClass && Weapons[Who!.Value % Weapons.Length] is var weapon && weapon != wielded)
            Tellum.Instance?.sendRequest(new RequestEquipItem(wielded = weapon));
        yield return Wait.Until(() => Foe is { } foe && foe.ID == Opponent.ID && foe.animation.IsAlive() && foe.FootprintRing != null
            && Hero is { IsDressing: false });
        Hero!.FullSkillReset();
        Foe!.animation!.ForceCancelCurrentAnimation();
        Foe!.walk?.StopWalking();
        Foe.setLocalPosition(Foe.X, Foe.Y);
        Hero!.setLocalPosition(Foe.X - Apart, Foe.Y);
        Hero.direction = Entity.Direction.Right;
        Foe.walk?.LookAt(Foe.X - Apart);
        if (Chosen.IsClass) Hero.setTarget(Foe);
        else Hero.targetDead();
        yield return Wait.Seconds(Pause);
        IsReady = true;
    }

    bool HasSkill(int slot) => UISkillSlots.Instance?.GetSlot(slot)?.sk?.Name == Chosen.Attacks[slot];

    IEnumerator<Wait> UseSkill(int slot)
    {
        var button = UISkillSlots.Instance!.GetSlot(slot)!;
        yield return Wait.For(Press(button));
        // Some skills have a second step, or an effect that has to end.
        if (button.resetRing is { IsShowing: true } || Hero is { isMonTransformed: true }) yield return Wait.For(Press(button));
    }

    IEnumerator<Wait> Press(SkillSlotButton button)
    {
        yield return Wait.Until(() => button.cooldown?.cooldownActive() != true);
        InputManager.SetKeyDownMap(button.SlotNum, true);
        button.PressSkill();
        yield return Wait.Seconds(Skill.IsAboveFlex(button.sk!.Action) ? HoldTime : 0.05f);
        InputManager.SetKeyDownMap(button.SlotNum, false);
        yield return Wait.For(UntilCalm());
    }

    IEnumerator<Wait> LetStrike(string attack)
    {
        yield return Wait.For(Ask("strike=" + Uri.EscapeDataString(attack)));
        yield return Wait.For(UntilCalm());
    }

    /// <summary>Waits until nothing moves, and all projectiles, tiles and effects are gone.</summary>
    static IEnumerator<Wait> UntilCalm()
    {
        var clock = Host.Current.Clock;
        for (float start = clock.Now, last = start; clock.Now - last < Quiet && clock.Now - start < Longest;)
        {
            if (IsBusy(Hero) || IsBusy(Foe) || IsLoud() || clock.Now - start < Pause) last = clock.Now;
            yield return Wait.NextFrame;
        }
    }

    static bool IsBusy(Entity? it) => it is { isDashing: true } or { isCharging: true } or { damageTickets: > 0 }
        || it?.animation.OrNull() is { } control
            && (control.queuedAnimations.Count > 0 || control.currentAnimation is { } now && !control.IsRestState(now.animationState)
                && control.IsAnimationPlaying(now.animationState));

    static bool IsLoud()
    {
        foreach (var it in CombatPlayer.ProjectileContainer?.Children ?? [])
            if (it.Object.Get<Flight>() != null) return true;
        foreach (var it in Game.getEntityContainer().Transform.Children)
            foreach (var part in it.Object.Components)
                if (part is TileGame or MonsterShow or HotTile or PlayerHotTile) return true;
        return Combat.Instance is { } driver && (driver.ExecutionState.HasSlotsProcessing || driver.ExecutionState.HasSlotsAwaitingInput);
    }

    /// <summary>Lists a message about the attack; messages about walking and healing are left out.</summary>
    void Tell(string color, string line)
    {
        if (!IsStriking) return;
        JObject message;
        try { message = JObject.Parse(line); }
        catch (Newtonsoft.Json.JsonException) { return; }
        string name = (string?)message["Cmd"] ?? "";
        string? what = name switch
        {
            "Attack" when (string?)message["Caster"] is { } caster && (caster == Hero?.TargetString || caster == Foe?.TargetString) =>
                $"{caster}: {string.Join(", ", (message["Nodes"] as JArray ?? []).Select(static node => (string?)node["Name"]))}",
            "igai" or "MonReq" => $"asks {message["Response"]?["Name"]}",
            "gar" or "gai" or "gas" or "gmai" or "gmah" or "pmah" or "gimp" or "mvtgt" or "pickupCollect" => string.Join(" ",
                (message["Params"] as JArray ?? []).Select(static word => (string?)word)),
            _ => null,
        };
        if (what == null) return;
        talk.Add($"{Clock.Now - began:0.00}  {color}{name}</color>  {what}");
        if (talk.Count > MostLines) talk.RemoveAt(0);
        Talk!.Text = string.Join('\n', talk);
    }
}
