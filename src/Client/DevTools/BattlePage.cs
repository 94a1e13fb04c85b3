using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities.Avatars;
using Everglow.World.Depth;

namespace Everglow.DevTools;

/// <summary>How an effect moves: it stands, sticks to somebody, flies to the other side, finds its way there in threes, falls from above, or fills on the ground.</summary>
public enum CueWay { Stand, Stick, Fly, Seek, Fall, Fill }

/// <summary>One effect of a blow.</summary>
public sealed class Cue
{
    /// <summary>A template of an archive, such as "classes/farlight/Loose".</summary>
    public string Effect = "";
    /// <summary>Seconds after the blow began, and how long it stays.</summary>
    public float Time, Life = 3;
    public CueWay Way;
    /// <summary>Whether it belongs to the one who is hit, and whether to the breast instead of the feet.</summary>
    public bool AtOther, AtBreast;
    /// <summary>From there, as far as people measure; forward is the way they look.</summary>
    public Vector2 Offset;
    public Vector2 Scale = Vector2.One;
    /// <summary>Units of the world a second.</summary>
    public float Speed = 30;
    /// <summary>Seconds until a mark on the ground is full; as long as it stays if none are given.</summary>
    public float Fill;
    /// <summary>Of a wave: when it begins to fill, when it shows that, and the share of it that an earlier one has taken.</summary>
    public float Wait, Opens, Hole;
    /// <summary>Whether the mark is the place to stand in.</summary>
    public bool Safe;
}

/// <summary>A skill or an attack, as others see it.</summary>
public sealed class Blow
{
    public string Name = "", Note = "";
    public string Pose = "Attack1", OtherPose = "";
    /// <summary>Who strikes, or is struck: the one with the sword, the staff or the bow.</summary>
    public int Hero;
    /// <summary>Whether the monster strikes.</summary>
    public bool IsFoes;
    public string Foe = "monsters/mirelets/Mirelet";
    public float Length = 1.6f, Gap = 6;
    public List<Cue> Cues = [];
}

/// <summary>Lets ten heroes strike at once, each with another skill of the own class, to see whether one still sees who strikes whom. Single blows are played by <see cref="FightPage"/>.</summary>
public sealed class BattlePage : Component
{
    const int Classes = 3, Heroes = 10;
    const float Rest = 0.5f, PersonScale = 0.62f, Later = 0.03f;
    static readonly Vector2 Middle = new(2.5f, -7);
    static readonly string[] Hairs = ["tousled", "swept", "curls", "tied", "ponytail", "braid", "bob", "waves"];
    static readonly int[] Cloths = [0x3E6FA8, 0xA84A4A, 0x5C8A4E, 0x8A5CA8, 0xC08A3A, 0x3A8A8A, 0x6A6A7A, 0xB86A8A, 0x4A5AB0, 0x9A7A5A];

    [Required] public Transform? Wood, People;
    public List<Blow> Blows = [];

    readonly List<Player> heroes = [];
    readonly List<(Blow Blow, Transform Hero, float Delay)> acting = [];
    readonly List<(SceneObject It, float End)> shown = [];
    readonly List<(Transform It, Vector2 From, Vector2 Bend, Vector2 To, float Start, float Length)> flying = [];
    readonly List<(SceneObject It, Cue Cue, float Start)> filling = [];
    SceneObject? foe;
    string foeName = "";
    int current = -1;
    float start;
    readonly HashSet<(int, Cue)> given = [];

    public bool IsReady { get; private set; }

    protected override void OnStart()
    {
        if (Gallery.Find("maps/mumblewood/mumblewood")?.Instantiate(Wood) is { } wood) wood.Get<StateMachine>()?.Change("Enter");
        for (int i = 0; i < Heroes; i++) heroes.Add(Stand(i));
    }

    Player Stand(int number)
    {
        var look = new AvatarCustomization([0x744418, 0x0D319A, 0xFFD290]) { BaseColor = Cloths[number % Cloths.Length], TrimColor = 0xFFD98A, AccessoryColor = 0x994400 };
        look.SetHair(0, Hairs[number % Hairs.Length], Archive("hair/" + Hairs[number % Hairs.Length]));
        var (weapon, kind) = (number % Classes) switch { 0 => ("sword", iType.Sword), 1 => ("staff", iType.Staff), _ => ("bow", iType.Bow) };
        var person = new Player(new ComUserData { uid = number + 1, Name = "Hero" + number, strGender = number % 2 == 0 ? "M" : "F", customization = look, showHelm = true, showCloak = true, eqp = [] });
        person.equips![EquipSpots.Armor] = new() { EquipSpot = EquipSpots.Armor, ItemType = iType.Armor, Bundle = Archive("items/wayfarer"), PrefabName = "ArmorBones" };
        person.init();
        person.eGO!.Transform.SetParent(People, false);
        person.EquipItem(new() { EquipSpot = EquipSpots.Weapon, ItemType = kind, Bundle = Archive("items/weapons"), PrefabName = weapon });
        return person;
    }

    static AssetBundleData Archive(string name) => new(name + ".ostrel3d") { VersionContent = 1 };

    protected override void OnUpdate()
    {
        IsReady = heroes.TrueForAll(hero => hero.avt?.getAnimator() != null);
        if (!IsReady) return;
        if (current < 0 || Clock.Now - start > Blows[current].Length + Rest) Show((current + 1) % Blows.Count);
        for (int i = 0; i < acting.Count; i++)
        {
            var (blow, hero, delay) = acting[i];
            foreach (var cue in blow.Cues)
                if (Clock.Now - start >= cue.Time + delay && given.Add((i, cue))) Give(blow, cue, hero);
        }
        Move();
    }

    /// <summary>Begins the blow of that name; false when there is none.</summary>
    public bool Show(string name)
    {
        int number = Blows.FindIndex(blow => blow.Name == name);
        if (number >= 0) Show(number);
        return number >= 0;
    }

    void Show(int number)
    {
        foreach (var (it, _) in shown)
            if (it.IsAlive()) it.DestroyNow();
        shown.Clear();
        flying.Clear();
        filling.Clear();
        given.Clear();
        acting.Clear();
        (current, start) = (number, Clock.Now);
        var first = Blows[number];
        if (foeName != first.Foe || !foe.IsAlive())
        {
            foe?.DestroyNow();
            foe = Gallery.Find(foeName = first.Foe)?.Instantiate(People);
        }
        Place(foe!.Transform, Middle, -1);
        foe.GetBelow<Animator>()?.Play(first.IsFoes ? first.Pose : first.OtherPose == "" ? "Idle" : first.OtherPose, 0);
        if (first.IsFoes) acting.Add((first, heroes[0].eGO!.Transform, 0));
        for (int i = 0; i < heroes.Count; i++)
        {
            var own = Blows.FindAll(blow => !blow.IsFoes && blow.Hero == i % Classes);
            var blow = own[(number + i / Classes) % own.Count];
            int side = i % 2 == 0 ? 1 : -1;
            Act(blow, heroes[i], new(Middle.X - side * (blow.Gap * 0.75f + i % Classes * 0.8f), -5 - i * 0.66f), side, i * Later);
        }
    }

    void Act(Blow blow, Player hero, Vector2 at, int side, float delay)
    {
        acting.Add((blow, hero.eGO!.Transform, delay));
        Place(hero.eGO.Transform, at, side);
        hero.avt!.getAnimator()!.Play(blow.IsFoes ? "2H_Fight" : blow.Pose, 0);
    }

    void Place(Transform it, Vector2 at, int side)
    {
        it.Position = new(at / PersonScale, 0);
        it.Scale = new(MathF.Abs(it.Scale.Y) * side, MathF.Abs(it.Scale.Y), 1);
    }

    Vector2 Spot(Transform who, bool atBreast, Vector2 offset)
    {
        var at = new Vector2(who.WorldPosition.X, who.WorldPosition.Y);
        if (atBreast && who.Object.FindDeep("CastTarget") is { } breast) at = new(breast.Transform.WorldPosition.X, breast.Transform.WorldPosition.Y);
        return at + offset * new Vector2(MathF.Sign(who.Scale.X), 1) * PersonScale;
    }

    void Give(Blow blow, Cue cue, Transform hero)
    {
        var (own, other) = blow.IsFoes ? (foe!.Transform, hero) : (hero, foe!.Transform);
        var at = Spot(cue.AtOther ? other : own, cue.AtBreast, cue.Offset);
        var aim = Spot(other, cue.AtBreast, default);
        int side = MathF.Sign(own.Scale.X);
        for (int i = cue.Way == CueWay.Seek ? 3 : 1; i > 0; i--)
        {
            if (Gallery.Find(cue.Effect)?.Instantiate(People, false, false) is not { } it) return;
            it.Transform.WorldPosition = new(at, 0);
            it.Transform.Scale = new(cue.Scale.X * (cue.Way is CueWay.Fill or CueWay.Fall ? 1 : side), cue.Scale.Y, 1);
            if (cue.Way != CueWay.Fill)
            {
                it.Add<SortingGroup>();
                it.Add<ZOffset>().yOffset = it.Transform.WorldPosition.Y - (cue.AtOther || cue.Way >= CueWay.Fly ? other : own).WorldPosition.Y + 0.5f;
            }
            var from = at;
            float length = Vector2.Distance(from, aim) / cue.Speed;
            var bend = (from + aim) / 2;
            if (cue.Way == CueWay.Seek) (bend, length) = (bend + new Vector2(0, (i - 2) * 2.2f), 0.3f + i * 0.04f);
            if (cue.Way == CueWay.Fall)
            {
                from = at + new Vector2(-3 * side, 10) * PersonScale;
                (aim, length) = (at, Vector2.Distance(from, at) / cue.Speed);
                bend = (from + aim) / 2;
                it.Transform.Angles = new(0, 0, MathF.Atan2(aim.Y - from.Y, aim.X - from.X) * 180 / MathF.PI);
                it.Transform.WorldPosition = new(from, 0);
            }
            if (cue.Way is CueWay.Fly or CueWay.Seek or CueWay.Fall) flying.Add((it.Transform, from, bend, aim, Clock.Now, length));
            if (cue.Way == CueWay.Fill) filling.Add((it, cue, Clock.Now));
            if (cue.Effect.EndsWith("SquareTile", StringComparison.Ordinal)) (it.Transform.Angles, it.Transform.Position) = (new(0, 0, 90), default);
            if (cue.Safe)
                foreach (string part in new[] { "Inner", "Outer" }) it.Find(part)!.Get<SpriteRenderer>()!.Color = new(0, 1, 0, 1);
            it.IsActive = true;
            shown.Add((it, Clock.Now + cue.Life));
        }
    }

    void Move()
    {
        foreach (var (it, from, bend, to, began, length) in flying)
        {
            if (!it.IsAlive()) continue;
            float share = Math.Clamp((Clock.Now - began) / length, 0, 1);
            it.WorldPosition = new(Vector2.Lerp(Vector2.Lerp(from, bend, share), Vector2.Lerp(bend, to, share), share), 0);
        }
        foreach (var (it, cue, began) in filling)
            if (it.IsAlive()) Fill(it, cue, Clock.Now - began);
        for (int i = shown.Count - 1; i >= 0; i--)
        {
            var (it, end) = shown[i];
            if (it.IsAlive() && Clock.Now < end) continue;
            if (it.IsAlive()) it.Destroy();
            shown.RemoveAt(i);
        }
    }

    static void Fill(SceneObject it, Cue cue, float age)
    {
        float share = Math.Clamp((age - cue.Wait) / (cue.Fill > 0 ? cue.Fill : cue.Life), 0, 1), full = share < 1 ? 0.1f + 0.9f * share * share * (3 - 2 * share) : 1;
        it.Find("Fill")!.Transform.Scale = cue.Effect.EndsWith("CircleTile", StringComparison.Ordinal) ? new(full, full, 1) : new(1, 1 - full, 1);
        it.Find("Mask")!.IsActive = share == 1 || age < cue.Opens;
        var hole = it.Find("Mask2")!;
        hole.IsActive = cue.Hole > 0 && age >= cue.Opens;
        hole.Transform.Scale = new(cue.Hole);
    }
}
