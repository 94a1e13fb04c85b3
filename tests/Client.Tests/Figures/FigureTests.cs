using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Figures;

/// <summary>The figures of the archives and how they move.</summary>
public sealed class FigureTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly string content = Library.MountGame()!;

    T Load<T>(string archive, string name) where T : class =>
        Library.LoadFrom<T>(name, Path.Combine(content, "Archives", archive), Path.Combine(content, ".baked", "Archives", archive))
            ?? throw new FileNotFoundException($"{archive}/{name}");

    [Theory]
    [InlineData("characters", "CustomizableCharacter", "Person")]
    [InlineData("monsters/mirelets", "Mirelet", "MireletMoves")]
    [InlineData("monsters/bramblewolf", "Bramblewolf", "WolfMoves")]
    [InlineData("monsters/wardens", "Runewarden", "WardenMoves")]
    [InlineData("items/glimfox", "glimfox", "FoxMoves")]
    public void Clips_move_existing_parts_and_every_attack_has_a_hit_event(string archive, string figure, string moves)
    {
        var body = Load<Template>(archive, figure).Instantiate();
        foreach (var state in Load<AnimatorSet>(archive, moves).States)
        {
            var clip = Assert.IsType<Clip>(state.Clip);
            Assert.All(clip.Tracks, track => Assert.True(body.Find(track.Path) != null, $"{state.Name} moves {track.Path}"));
            // Players hold this one until another clip hits, and nothing may interrupt it.
            bool isHeld = (moves, state.Name) == ("Person", "Castcharge");
            if (isHeld) Assert.True(state.Loop && !clip.Marks.Any(static mark => mark.Name == "AnimationInterruptable"));
            bool isAttack = !isHeld && new[] { "Attack", "Stab", "thrash", "Kick", "Cast", "Custom" }.Any(state.Name.Contains);
            if (isAttack) Assert.Contains(clip.Marks, mark => mark.Name == "HitEvent" && mark.Time < clip.Length);
        }
    }

    [Fact]
    public void Players_have_every_animation_that_the_practice_world_uses()
    {
        var moves = Load<AnimatorSet>("characters", "Person");
        JObject Read(string file) => JObject.Parse(File.ReadAllText(Path.Combine(content, "Practice", file)));
        var emotes = Read("chat.json")["emotes"]!.Select(emote => (string)emote["animationState"]!);
        var skills = Read("skills.json").Descendants().OfType<JProperty>()
            .Where(it => it.Name == "Animation" && it.Value.Type == JTokenType.String)
            .SelectMany(it => ((string)it.Value!).Split(',')).Where(name => name != "None" && !name.StartsWith("Hit-"));
        Assert.All(emotes.Concat(skills), name => Assert.True(moves.Find(name) != null, name));
        Assert.True(emotes.Count() >= 10);
    }

    [Theory]
    [InlineData("<WeaponSlots weapon='Effects/shadow' backweapon='Effects/firefly'/>")]
    [InlineData("<WeaponSlots><slots><SpriteSlot slot='weapon' sprite='Effects/shadow'/><SpriteSlot slot='backweapon' sprite='Effects/firefly'/></slots></WeaponSlots>")]
    public void A_template_names_the_weapons_of_both_hands_in_either_way(string slots)
    {
        string folder = Directory.CreateTempSubdirectory("everglow").FullName;
        File.WriteAllText(Path.Combine(folder, "fists.xml"), $"<Object>{slots}</Object>");
        var fists = Library.LoadFrom<Template>("fists", folder)!;
        Directory.Delete(folder, true);
        var figure = Load<Template>("characters", "CustomizableCharacter").Instantiate().Get<CustomizableCharacter>()!;
        figure.Init();
        figure.LoadWeapon(iType.Gauntlet, fists, fists);
        var held = new List<SpriteRenderer>();
        figure.Object.GetAllBelow(held);
        Assert.Equal(["firefly", "shadow"], held.Where(static it => it.Object.Name == "fists(Clone)").Select(static it => it.Sprite!.Name).Order());
    }

    [Theory]
    [InlineData("hair/topknot")]
    [InlineData("hair/bob")]
    [InlineData("hair/ponytail")]
    [InlineData("items/dawnhelm")]
    public void Nothing_of_the_former_hairstyle_stays(string next)
    {
        int[] Wear(params string[] styles)
        {
            var figure = Load<Template>("characters", "CustomizableCharacter").Instantiate().Get<CustomizableCharacter>()!;
            figure.SkipComposite = true;
            figure.Init();
            foreach (string style in styles) figure.setupHelm(Load<Template>(style, "HelmGO"));
            string[] places = ["HeadBone/head/helm", "HeadBone/head/fronthair", "BackHairBone/backhair"];
            return [.. places.Select(place => figure.Object.Find("Bones/" + place)!.Transform.Children.Count)];
        }
        Assert.Equal([0, 1, 1], Wear("hair/braid"));
        Assert.Equal(Wear(next), Wear("hair/braid", next));
    }
}
