using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Hud;
using Everglow.Photos;
using Everglow.Scripts;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Assets;

/// <summary>What downloaded archives cannot reach, because whoever made them may mean harm.</summary>
public sealed class ArchiveRightsTests
{
    /// <summary>Areas with secrets, choices and tools of the player or of staff.</summary>
    static readonly string[] Closed =
    [
        "Settings", "Social", "Hud", "Events", "Offers", "Editing", "Looks", "Photos", "Options", "SignIn", "Start", "Staff", "Tools",
        "Forge", "Films",
    ];

    [Fact]
    public void Windows_forms_and_tools_are_not_for_archives()
    {
        var open = typeof(Main).Assembly.GetTypes().Where(ForArchivesAttribute.IsOn).ToList();
        Assert.NotEmpty(open);
        Assert.DoesNotContain(open, static type => type.IsSubclassOf(typeof(UIWindow)) || Closed.Contains(type.Namespace!.Split('.')[1]));
        // A map that is typed into could ask for the password, and tell it to its server letter by letter.
        Assert.False(ForArchivesAttribute.IsOn(typeof(TextInput)));
    }

    [Theory]
    [InlineData("/screenshot")]
    [InlineData("//ScreenShot now")]
    public void A_map_cannot_type_the_commands_of_the_game_itself(string line)
    {
        using var game = new GameRun();
        game.Enter();
        game.Do(() => new SceneObject("Robber").Add<AS_PlayerSaytoChat>().message = line);
        game.Do(static () => Scenes.Find("Robber")!.Get<AS_PlayerSaytoChat>()!.StartAction());
        game.Frames(3);
        Assert.False(ScreenshotModeManager.IsActive);
        game.Do(() => UIChat.sendCommand(line));
        Assert.True(ScreenshotModeManager.IsActive);
    }

    /// <summary>Puts an object of an archive into the present map.</summary>
    internal static void Bring(string text, string part = "<Object/>")
    {
        string folder = Directory.CreateTempSubdirectory("everglow-").FullName;
        try
        {
            File.WriteAllText(Path.Combine(folder, "Thing.xml"), text);
            File.WriteAllText(Path.Combine(folder, "Part.xml"), part);
            var archive = new Catalog(static () => Library.Catalog, true) { IsArchive = true };
            archive.AddFolder(folder);
            ((Template)archive.LoadHere(typeof(Template), "Thing")!).Instantiate(Area.currentAreaGO!.Transform).Name = "Thing";
        }
        finally { Directory.Delete(folder, true); }
    }

    [Fact]
    public void A_map_gets_no_login_form()
    {
        using var game = new GameRun();
        game.Expect("archives may not use", "comes without");
        game.Enter();
        game.Do(static () => Bring("""<Object><Use template="UI/UIGuestUpgrade"/></Object>"""));
        game.Frames(3);
        var fields = new List<TextInput>();
        Scenes.Find("Thing")!.GetAllBelow(fields, true);
        Assert.Empty(fields);
    }

    [Fact]
    public void Nothing_of_a_map_lies_over_a_question()
    {
        using var game = new GameRun();
        game.Expect("archives may not use Foremost");
        game.Enter();
        game.Do(static () => Bring("""
            <Object layer="UI">
              <Object name="Picture" anchor="fill"><Canvas Mode="Overlay" SortingLayer="UI" Order="2147483647"/><Foremost/><Image/></Object>
              <Object name="Eye" at="0 0 -10"><Camera/></Object>
              <Object name="Sprite"><SpriteRenderer Sprite="Effects/glow" SortingLayer="UI" Order="2147483647"/></Object>
            </Object>
            """));
        game.Do(static () => UIConfirmation.Ask("Website", "Visit this website?", "Visit", null, "Not Now"));
        game.Frames(30);
        var drawn = new List<Drawable>();
        game.Do(() => DrawList.Root.List(uint.MaxValue, drawn));
        var names = drawn.ConvertAll(static it => it.Object.Name);
        Assert.Contains("Picture", names);
        Assert.Contains("Sprite", names);
        Assert.True(names.IndexOf("Overlays") > Math.Max(names.IndexOf("Picture"), names.IndexOf("Sprite")), string.Join(" ", names));
        // Nor does it take the press that is meant for an answer.
        var hits = new List<UiHit>();
        game.Do(() => HitTest.Run(Screen.Size / 2, hits));
        Assert.Equal("Overlays", hits[0].Canvas.Root.Object.Name);
    }

    [Fact]
    public void A_map_hears_keys_without_taking_them()
    {
        using var game = new GameRun();
        game.Enter();
        game.Do(static () => Bring("""
            <Object>
              <InputEventInvoker inputAction="Player/OpenCharacter" triggerPhase="Started">
                <On event="onInputTriggered" to="#door" call="UIMovementTransform.Toggle"/>
              </InputEventInvoker>
              <Object name="Door" id="door"><UIMovementTransform multipos="true" chainToggle="#gate"/></Object>
              <Object name="Gate" id="gate"><UIMovementTransform multipos="true"/></Object>
            </Object>
            """));
        game.Frames(2);
        FakeDevices.Press("<Gamepad>/select");
        game.Frames(2);
        FakeDevices.Release("<Gamepad>/select");
        Assert.True(Scenes.Find("Thing/Gate")!.Get<UIMovementTransform>()!.tog);
        game.Until(static () => UIWindowManager.instance!.newCharacterScreenInstance != null, "the player's own window");
    }

    [Fact]
    public void A_map_can_only_destroy_what_came_with_it()
    {
        using var game = new GameRun();
        game.Enter();
        const string Steps = """<Object name="State"><ActionState/><AS_DestroyMe/></Object>""";
        game.Do(static () => Bring($"""<Object><ActionStateManager myGamePieceIs="Parent"/>{Steps}</Object>"""));
        game.Frames(10);
        Assert.True(Area.currentArea.IsAlive());
        game.Do(static () => Scenes.Find("Thing")!.Destroy());
        game.Do(static () => Bring($"""
            <Object><Object name="Lamp"><Object name="Script"><ActionStateManager myGamePieceIs="Parent"/>{Steps}</Object></Object></Object>
            """));
        Assert.NotNull(Scenes.Find("Thing/Lamp"));
        game.Frames(10);
        Assert.Null(Scenes.Find("Thing/Lamp"));
    }

    [Theory]
    [InlineData("makes itself without end", """<Object><ScenarioVFXPlayer vfxPrefab="Thing" playOnStart="true"/></Object>""")]
    [InlineData("makes itself without end", """
        <Object><ScenarioVFXPlayer vfxPrefab="Thing" repeatTime="0" randomizeTime="false"/></Object>
        """)]
    [InlineData("AS_DoEvent of Thing.xml(2)) starts itself without end", """
        <Object><ActionState AutoStart="true"/>
          <AS_DoEvent><On event="Events" call="AS_DoEvent.InvokeEventNow"/><On event="Events" call="AS_DoEvent.InvokeEventNow"/></AS_DoEvent>
        </Object>
        """)]
    [InlineData("starts itself without end", """
        <Object>
          <Object id="a"><ActionState AutoStart="true"/><AS_ActionState_DoAllActions TargetActionState="#b"/><AS_ActionState_DoAllActions TargetActionState="#b"/></Object>
          <Object id="b"><ActionState/><AS_ActionState_DoAllActions TargetActionState="#a"/><AS_ActionState_DoAllActions TargetActionState="#a"/></Object>
        </Object>
        """)]
    [InlineData("starts itself without end", """
        <Object>
          <Object id="a"><ActionState AutoStart="true"/><AS_Disable_GameObject GameObjectToDisable="#b"/><AS_Enable_GameObject GameObjectToEnable="#b"/></Object>
          <Object id="b"><ActionState AutoStart="true"/><AS_Disable_GameObject GameObjectToDisable="#a"/><AS_Enable_GameObject GameObjectToEnable="#a"/></Object>
        </Object>
        """)]
    public void A_map_that_plays_itself_without_end_is_stopped_and_the_game_goes_on(string told, string text)
    {
        using var game = new GameRun();
        game.Expect("without end");
        game.Enter();
        int before = Host.Current.ObjectCount;
        game.Do(() => Bring(text));
        game.Frames(100);
        Assert.Contains(game.TakeErrors(), error => error.Contains(told));
        Assert.NotNull(Scenes.Find("Thing"));
        Assert.True(Host.Current.ObjectCount < before + 2000);
    }

    [Fact]
    public void A_map_fills_neither_the_memory_nor_the_frame_with_what_moves_and_draws()
    {
        using var game = new GameRun();
        game.Expect("there are too many", "too much covers the screen");
        game.Enter();
        static string Many(int count, string one) => string.Concat(Enumerable.Repeat($"<Object>{one}</Object>", count));
        game.Do(static () => Bring($"""
            <Object>
              {Many(600, "<BoxCollider/><RigidBody/>")}
              {Many(60, "<Camera/>")}
              {Many(4, """<ParticleSystem MostParticles="100000" Rate="1e9"/>""")}
              {Many(1, """<WorldText Text="Hello" Size="-5"/>""")}
            </Object>
            """));
        game.Frames(2);
        List<T> All<T>() where T : Component
        {
            var found = new List<T>();
            Scenes.Find("Thing")!.GetAllBelow(found);
            return found.FindAll(static it => it.IsRunning);
        }
        Assert.InRange(All<RigidBody>().Count, 100, 500);
        Assert.InRange(All<Camera>().Count, 10, 40);
        Assert.InRange(All<ParticleSystem>().Sum(static it => it.Count), 100_000, 200_000);
        // Whatever comes later has room again.
        game.Do(static () => Scenes.Find("Thing")!.Destroy());
        game.Do(static () => Bring("""<Object><RigidBody/><Camera/><ParticleSystem MostParticles="100000" Rate="1e9"/></Object>"""));
        game.Frames(2);
        Assert.Equal((1, 1, 100_000), (All<RigidBody>().Count, All<Camera>().Count, All<ParticleSystem>()[0].Count));
    }

    [Fact]
    public void A_map_cannot_use_the_rights_of_staff_who_visit_it()
    {
        ChatCommandCatalog.AddServerCommands([new() { name = "banish", access = 60, aliases = ["bn"] }, new() { name = "greet" }]);
        Assert.Equal([false, false, true], new[] { "/banish", "/BN", "/greet" }.Select(UIChatActions.IsForArchives));
        ChatCommandCatalog.ClearServerCommands();
    }
}
