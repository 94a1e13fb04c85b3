using System.Net;
using System.Net.Sockets;
using Everglow.Audio;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Start;
using Platform = Everglow.Core.Platform;

namespace Everglow.Client.Tests.Settings;

/// <summary>The player's settings from one start of the game to the next.</summary>
public sealed class SettingsTests : IDisposable
{
    const string Version = "0.0.214";
    static readonly string[] Marks =
    [
        "MobileFpsDefault30Migrated", "MobileFpsDefault60Migrated", "MobileFps40OptionMigrated", "AntiAliasingQualityMigrated"
    ];
    readonly string folderBefore = Folders.Data, folder = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName());
    Host host;

    public SettingsTests()
    {
        Log.ToConsole = false;
        host = Start();
    }

    public void Dispose()
    {
        Platform.Pretend(null);
        Entity.clearEntities();
        Store.IsKept = false;
        Folders.Data = folderBefore;
        Start();
        if (Directory.Exists(folder)) Directory.Delete(folder, true);
    }

    /// <summary>Starts the game with these stored values.</summary>
    static Host Start(params (string Key, string Value)[] stored)
    {
        var host = new Host(HostOptions.Headless);
        foreach (var (key, value) in stored) Store.SetText(key, value);
        SettingsManager.Restart();
        return host;
    }

    /// <summary>Starts the game with the files on the disk.</summary>
    void StartFromDisk()
    {
        Folders.Data = folder;
        host = new Host(HostOptions.Headless);
        Store.IsKept = true;
        SettingsManager.Restart();
    }

    [Theory]
    [InlineData("android", 2, 60)]
    [InlineData("linux", 1, -1)]                 // a desktop uses vertical sync
    public void A_first_start_selects_the_best_quality(string system, int fpsLimit, int framesPerSecond)
    {
        Platform.Pretend(system);
        Start();
        Assert.Equal((1, 3, true, true, false),
            (SettingsManager.PerformanceMode.value, SettingsManager.AntiAliasing.value, SettingsManager.UseHDR.value,
                SettingsManager.UsePostProcessing.value, SettingsManager.AllowScreenSleep.value));
        Assert.Equal((fpsLimit, framesPerSecond), (SettingsManager.FpsLimit.value, Screen.FrameLimit));
        Assert.Equal(30, SettingsManager.SkillEffectsLimitValue);
        Assert.Equal(Version, Store.GetText("SettingsVersion"));
        Assert.All(Marks, mark => Assert.Equal(1, Store.GetInt(mark)));
        Assert.False(Store.Has("ServerName"));
    }

    [Theory]
    [InlineData(0, "FpsLimit", "0", 2)]
    [InlineData(1, "FpsLimit", "0", 2)]
    [InlineData(2, "FpsLimit", "1", 2)]
    [InlineData(2, "FpsLimit", "0", 0)]
    [InlineData(3, "AntiAliasing", "1", 3)]
    [InlineData(3, "AntiAliasing", "0", 0)]
    [InlineData(4, "AntiAliasing", "1", 1)]
    [InlineData(4, "FpsLimit", "1", 1)]
    [InlineData(4, "FpsLimit", "many", 2)]
    public void Values_of_an_older_version_are_converted_once(int marksThere, string key, string before, int after)
    {
        List<(string, string)> stored = [("SettingsVersion", Version), ("gfx_perfMode", "2"), (key, before)];
        stored.AddRange(Marks.Take(marksThere).Select(mark => (mark, "1")));
        Start([.. stored]);
        Assert.Equal(after, Setting<int>.GetSettingByPref(key)!.value);
        Assert.All(Marks, mark => Assert.True(Store.Has(mark)));
    }

    [Fact]
    public void Settings_of_an_incompatible_version_are_reset_but_ignored_players_and_maps_are_kept()
    {
        Start(("SettingsVersion", "0.0.213"), ("gam_showPet", "0"), ("ctl_key_jump", "40"), ("MusicVolume", "0.1"), ("Macro3", "/dance"),
            ("Ignore", "bob,,eve"), ("KnownMaps", " Harbour ,tower,,harbour"));
        Assert.True(SettingsManager.ShowPet);
        Assert.True(KeyBindings.FindById("jump")!.IsDefault);
        Assert.Equal(AudioChannelSettings.Get(SoundChannel.Music).defaultVolume, SettingsManager.ChannelVolume(SoundChannel.Music).value);
        Assert.Equal("", SettingsManager.GetMacroText(3));
        Assert.Equal(["bob", "", "eve"], SettingsManager.ignoreList);
        Assert.Equal("Harbour", SettingsManager.knownMaps[^1]);
        Assert.Equal(11, SettingsManager.knownMaps.Count);
        Assert.Equal(Version, Store.GetText("SettingsVersion"));
    }

    [Fact]
    public void Settings_are_kept_after_the_game_ends_and_a_damaged_file_loses_only_the_damaged_part()
    {
        StartFromDisk();
        SettingsManager.ShowNameTags.Set(false, true, true, true);
        SettingsManager.WindowScale.Set(0.75f, true, true, true);
        SettingsManager.SaveMacro(0, "/wave \"you\"");
        Store.Flush();
        StartFromDisk();
        Assert.Equal((false, 0.75f, "/wave \"you\""),
            (SettingsManager.ShowNameTags.value, SettingsManager.WindowScale.value, SettingsManager.GetMacroText(0)));

        string file = Path.Combine(folder, "settings.json");
        File.WriteAllText(file,
            File.ReadAllText(file).Replace("\"gen_winscale\": \"0.75\"", "\"gen_winsc\0\0\0").Replace("SettingsVersion", "Sett\0"));
        StartFromDisk();
        Assert.Equal((false, 0.5f, "/wave \"you\""),
            (SettingsManager.ShowNameTags.value, SettingsManager.WindowScale.value, SettingsManager.GetMacroText(0)));
        Assert.Single(Directory.GetFiles(folder, "*broken*"));
    }

    [Fact]
    public void Two_games_of_one_player_add_to_the_same_lists()
    {
        StartFromDisk();
        SettingsManager.Ignore("Bob");
        Store.Flush();
        string file = Path.Combine(folder, "settings.json");
        // Written by the other game.
        File.WriteAllText(file, File.ReadAllText(file).Replace("\"bob\"", "\"bob,eve\", \"KnownMaps\": \"harbour\""));
        SettingsManager.Ignore("Ann");
        SettingsManager.AddKnownMap("Mill");
        Assert.Equal(("bob,eve,ann", "harbour,mill"), (ServerStore.GetText("Ignore"), ServerStore.GetText("KnownMaps")));
    }

    [Theory]
    [InlineData("-1", 0)]
    [InlineData("99", 1)]
    [InlineData("2147483647", 1)]
    public void Values_far_out_of_range_do_no_harm(string value, float size)
    {
        Start([("SettingsVersion", Version), .. Marks.Select(mark => (mark, "1")),
            .. Setting<int>.settings.Select(it => (it.playerPref, value)),
            .. Setting<float>.settings.Select(it => (it.playerPref, value))]);
        Assert.Equal((size, size, size),
            (SettingsManager.WindowScale.value, SettingsManager.HudScale.value, SettingsManager.ChannelVolume(SoundChannel.Music).value));
        Assert.Equal((1, 1, 15, 1),
            (SettingsManager.DisplayMode.value, SettingsManager.TextureQuality.value, SettingsManager.ChatTextSize.value,
                SettingsManager.PerformanceMode.value));
    }

    [Fact]
    public void Setting_the_same_value_does_nothing_and_only_1_means_true()
    {
        int heard = 0;
        SettingsManager.NameTagsUpdated.Add(Hear);
        SettingsManager.ShowNameTags.Set(true, true, true, true);
        Assert.False(Store.Has("gam_nameTags"));
        SettingsManager.ShowNameTags.Set(false, false, false, true);
        Assert.False(Store.Has("gam_nameTags"));
        SettingsManager.ShowNameTags.Set(true, true, false, false);
        Assert.Equal((1, 1), (Store.GetInt("gam_nameTags"), heard));
        SettingsManager.NameTagsUpdated.Remove(Hear);
        Store.SetInt("gam_nameTags", 2);
        SettingsManager.ShowNameTags.LoadValueFromPlayerPref();
        Assert.False(SettingsManager.ShowNameTags);

        void Hear(bool on) => heard++;
    }

    [Fact]
    public void No_two_settings_share_a_key()
    {
        string[] keys = [.. Setting<bool>.settings.Select(it => it.playerPref), .. Setting<int>.settings.Select(it => it.playerPref),
            .. Setting<float>.settings.Select(it => it.playerPref), .. Setting<string>.settings.Select(it => it.playerPref)];
        Assert.Equal(keys.Length, keys.Distinct().Count());
    }

    [Fact]
    public void Anti_aliasing_needs_post_processing()
    {
        SettingsManager.UsePostProcessing.Set(false, true, true, true);
        Assert.Equal(0, SettingsManager.AntiAliasing);
        SettingsManager.AntiAliasing.Set(1, true, true, true);
        Assert.True(SettingsManager.UsePostProcessing);
        SettingsManager.PerformanceMode.Set(SettingsManager.PerformanceMode_BatterySaver, true, true, true);
        Assert.Equal((0, false, true),
            (SettingsManager.AntiAliasing.value, SettingsManager.UsePostProcessing.value, SettingsManager.AllowScreenSleep.value));
    }

    [Fact]
    public void Post_processing_comes_back_with_the_anti_aliasing_of_before_also_after_another_start()
    {
        SettingsManager.Choose(SettingsManager.AntiAliasing, 2);
        SettingsManager.Choose(SettingsManager.UsePostProcessing, false);
        SettingsManager.Restart();
        SettingsManager.Choose(SettingsManager.UsePostProcessing, true);
        Assert.Equal(2, SettingsManager.AntiAliasing);
        SettingsManager.Choose(SettingsManager.AntiAliasing, 0);
        SettingsManager.PostProcessingAction(true);
        Assert.Equal(0, SettingsManager.AntiAliasing);
    }

    [Fact]
    public void Before_somebody_plays_restoring_defaults_opens_nothing_that_his_hero_has_shut()
    {
        SettingsManager.CanGetWhispers.Set(false, true, true, true);
        SettingsManager.ShowNameTags.Set(false, true, true, true);
        SettingsManager.ResetAllSettingsToDefault(alsoSocial: false);
        Assert.Equal((false, true), (SettingsManager.CanGetWhispers.value, SettingsManager.ShowNameTags.value));
        SettingsManager.ResetAllSettingsToDefault();
        Assert.True(SettingsManager.CanGetWhispers);
    }

    [Fact]
    public void A_frame_limit_counts_only_without_vertical_sync()
    {
        Platform.Pretend("linux");
        Start();
        SettingsManager.FpsLimit.Set(2, true, true, true);
        Assert.Equal((-1, true), (Screen.FrameLimit, Screen.VerticalSync));
        SettingsManager.VerticalSync.Set(0, true, true, true);
        Assert.Equal((30, false), (Screen.FrameLimit, Screen.VerticalSync));
        SettingsManager.SaveGraphicsSettings(1, 2, 2, 0, false, 1, 4, 0);
        Assert.Equal((-1, 4, 2, false),
            (Screen.FrameLimit, SettingsManager.FpsLimit.value, SettingsManager.AntiAliasing.value, SettingsManager.UseBloom.value));
    }

    [Fact]
    public void Ignored_players_are_matched_in_any_case_and_the_oldest_is_removed_from_a_full_list()
    {
        for (int i = 0; i < 31; i++) SettingsManager.Ignore($"Player{i}");
        SettingsManager.Ignore("PLAYER30");
        Assert.Equal((30, false, true, false),
            (SettingsManager.ignoreList.Count, SettingsManager.IsIgnoring("player0"), SettingsManager.IsIgnoring("pLAYER30"),
                SettingsManager.IsIgnoring("")));
        SettingsManager.UnIgnore("Player30");
        Start(("Ignore", ServerStore.GetText("Ignore")));
        Assert.Equal((29, "player1"), (SettingsManager.ignoreList.Count, SettingsManager.ignoreList[0]));
    }

    [Fact]
    public void Restoring_defaults_also_changes_the_running_game()
    {
        Platform.Pretend("linux");
        Start();
        var usual = Screen.Size;
        SettingsManager.VerticalSync.Set(0, true, true, true);
        SettingsManager.Choose(SettingsManager.FpsLimit, 4);
        Screen.Set(1000, 900, WindowKind.Window);
        SettingsManager.SaveAndApplyResolutionSettings(0, 2);
        Assert.Equal((15, WindowKind.Borderless), (Screen.FrameLimit, Screen.Kind));

        SettingsManager.ResetAllSettingsToDefault();
        Assert.Equal((usual, WindowKind.Window), (Screen.Size, Screen.Kind));
        Assert.Equal((-1, true, 60),
            (Screen.FrameLimit, Screen.VerticalSync, SettingsManager.AvailableFpsLimits[SettingsManager.FpsLimit]));

        // Without a chosen resolution the next window keeps its own size.
        Screen.Set(1111, 777, WindowKind.Window);
        SettingsManager.Restart();
        Assert.Equal((1111, 777), (Screen.Width, Screen.Height));
    }

    [Fact]
    public void Declining_a_new_display_mode_restores_the_old_window()
    {
        Platform.Pretend("linux");
        Start();
        Screen.Set(1111, 777, WindowKind.Window);
        var before = SettingsManager.CurrentDisplay;
        SettingsManager.TryDisplay(0, 0);
        Assert.Equal(WindowKind.FullScreen, Screen.Kind);
        Screen.Set(1920, 1080, WindowKind.FullScreen);
        SettingsManager.RestoreDisplay(before);
        Assert.Equal((1111, 777, WindowKind.Window), (Screen.Width, Screen.Height, Screen.Kind));
        Assert.False(Store.Has("FullscreenType"));
    }

    [Theory]
    [InlineData(false, WindowKind.Borderless)]
    [InlineData(true, WindowKind.Window)]
    public void The_chosen_display_returns_unless_a_size_was_asked_for(bool keepsSize, WindowKind shown)
    {
        Platform.Pretend("linux");
        host = new Host(HostOptions.Headless with { KeepsSize = keepsSize });
        Screen.Set(1000, 700, WindowKind.Window);
        Store.SetText("FullscreenType", "2");
        SettingsManager.Restart();
        Assert.Equal(shown, Screen.Kind);
    }

    [Fact]
    public void The_players_display_settings_are_kept()
    {
        Platform.Pretend("linux");
        Start();
        SettingsManager.Choose(SettingsManager.AntiAliasing, 1);
        SettingsManager.Choose(SettingsManager.UseHDR, false);
        SettingsManager.Restart();
        Assert.Equal((1, false, 2),
            (SettingsManager.AntiAliasing.value, SettingsManager.UseHDR.value, SettingsManager.PerformanceMode.value));
    }

    [Theory]
    [InlineData("-1", 0)]
    [InlineData("99", 1)]
    [InlineData("3.4e38", 1)]
    public void Scales_out_of_range_are_clamped(string stored, float expected)
    {
        Start(("SettingsVersion", Version), ("gen_winscale", stored), ("gen_hudscale", stored));
        Assert.Equal((expected, expected), (SettingsManager.WindowScale.value, SettingsManager.HudScale.value));
    }

    [Fact]
    public void Only_new_maps_are_stored()
    {
        SettingsManager.AddKnownMap("TOWER");
        Assert.Equal("", ServerStore.GetText("KnownMaps"));
        SettingsManager.AddKnownMap("Harbour");
        Assert.Equal("harbour", ServerStore.GetText("KnownMaps"));
        SettingsManager.ResetKnownMaps();
        Assert.Equal(("", 10), (ServerStore.GetText("KnownMaps"), SettingsManager.knownMaps.Count));
    }

    [Theory]
    [InlineData(Entity.State.Alive, false)]
    [InlineData(Entity.State.Combat, true)]
    public void Equipment_cannot_be_changed_in_combat(Entity.State state, bool keepsHelm)
    {
        new SceneObject("Game").Add<Combat>();
        Player.createMainPlayer(new ComUserData { Name = "Hero", uid = 1, intState = (int)state });
        SettingsManager.ShowHelm.Set(false, true, true, true);
        Assert.Equal(keepsHelm, SettingsManager.ShowHelm);
        Assert.Equal(keepsHelm ? 1 : 0, Store.GetInt("gam_showHelm"));
    }

    [Fact]
    public void Preferences_chosen_before_the_sign_in_are_sent_with_it_and_received_ones_are_not_sent_back()
    {
        var sent = new List<string>();
        Tellum.RawRequestSent.Add(sent.Add);
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        Launch.PointAt("http://127.0.0.1/", "");
        var tellum = new SceneObject("Tellum").Add<Tellum>();
        SettingsManager.IsGotoOn.Set(false, true, true, true);
        SettingsManager.ShowPet.Set(false, true, true, true);
        SettingsManager.ShowPet.Set(true, true, true, true);
        for (int i = 0; i < 100; i++) host.RunFrame(0.02f);
        Assert.Empty(sent);
        tellum.connect("127.0.0.1", ((IPEndPoint)server.LocalEndpoint).Port, 1);
        SettingsManager.ApplyUserPrefs(new UserPrefData(true) { ShowPet = false });
        for (int i = 0; i < 100; i++) host.RunFrame(0.02f);
        Assert.Equal(2, sent.Count);
        Assert.Contains("\"ShowPet\",\"True\"", sent[0]);
        Assert.Contains("\"Goto\",\"False\"", sent[1]);
        Assert.Equal((true, false), (SettingsManager.ShowPet.value, SettingsManager.IsGotoOn.value));

        SettingsManager.ApplyUserPrefs(new UserPrefData(false) { Party = true });
        for (int i = 0; i < 100; i++) host.RunFrame(0.02f);
        Tellum.RawRequestSent.Remove(sent.Add);
        tellum.Object.DestroyNow();
        Assert.Equal(2, sent.Count);
        Assert.Equal((false, true, false),
            (SettingsManager.ShowPet.value, SettingsManager.CanGetPartyInvites.value, SettingsManager.CanGetWhispers.value));
        SettingsManager.Restart();
        Assert.Equal((true, true, false),
            (SettingsManager.ShowPet.value, SettingsManager.CanGetWhispers.value, SettingsManager.IsGotoOn.value));
    }

    [Fact]
    public void The_debug_displays_follow_their_settings()
    {
        Library.MountGame();
        LogHistory.Begin();
        var root = new SceneObject("Tools");
        var rate = Library.Load<Template>("UI/Dev/FrameRate")!.Instantiate(root.Transform, false);
        var log = Library.Load<Template>("UI/Dev/LogConsole")!.Instantiate(root.Transform, false);
        SettingsManager.FPSMonitor.Set(true, true, true, true);
        root.Add<SettingsObserver>();
        for (int i = 0; i < 60; i++) host.RunFrame(0.02f);
        Assert.Equal((true, false), (rate.IsActive, log.IsActive));
        Assert.StartsWith("50 fps", rate.GetBelow<FrameRateCounter>()!.Label!.Text);

        Log.Warning("a </noparse><size=99>bad</size> day");
        SettingsManager.FPSMonitor.Set(false, true, true, true);
        SettingsManager.DebugOutputLog.Set(true, true, true, true);
        for (int i = 0; i < 4; i++) host.RunFrame(0.02f);
        Assert.Equal((false, true), (rate.IsActive, log.IsActive));
        Assert.Contains("<noparse>a <size=99>bad</size> day</noparse>", log.Get<LogConsole>()!.Output!.Text);
        log.Get<LogConsole>()!.Close();
        Assert.False(log.IsActive);
    }

    [Fact]
    public void Pets_of_other_players_are_hidden_and_the_own_one_is_shown()
    {
        Player.createMainPlayer(new ComUserData { Name = "Hero", uid = 1, intState = 1 });
        var (own, other) = (PetOf(Player.Main!), PetOf(new Player(new ComUserData { Name = "Eve", uid = 2 })));
        new SceneObject("Tools").Add<SettingsObserver>();
        SettingsManager.ShowOtherPets.Set(false, true, true, true);
        Assert.Equal((true, false), (own.IsActive, other.IsActive));
        SettingsManager.ShowPet.Set(false, true, true, true);
        SettingsManager.ShowOtherPets.Set(true, true, true, true);
        Assert.Equal((false, true), (own.IsActive, other.IsActive));

        static SceneObject PetOf(Player player)
        {
            var figure = new SceneObject("figure") { IsActive = false }.Add<HumanoidAvatar>();
            (figure.character, player.avt, player.petGO) = (player, figure, new SceneObject("pet"));
            return player.petGO!;
        }
    }

    [Fact]
    public void A_hot_phone_lowers_its_quality_and_checks_again_only_after_a_minute()
    {
        DeviceThermalWatch.Reset();
        AndroidDeviceTemperature.Reset();
        int tenths = 449, readings = 0;
        AndroidDeviceTemperature.ReadTenths = () =>
        {
            readings++;
            return tenths;
        };
        Pass(1);
        Assert.Equal(0, readings);                    // a desktop
        Platform.Pretend("android");
        Pass(11);
        Assert.Equal((2, 1), (readings, SettingsManager.PerformanceMode.value));
        tenths = 450;
        Pass(10);
        Assert.Equal((3, 0), (readings, SettingsManager.PerformanceMode.value));
        Pass(30);
        Assert.Equal(3, readings);
        SettingsManager.PerformanceMode.Set(1, true, true, true);
        Pass(20);
        Assert.Equal(1, SettingsManager.PerformanceMode);
        Pass(20);
        Assert.Equal(0, SettingsManager.PerformanceMode);
        SettingsManager.PerformanceMode.Set(1, true, true, true);
        AndroidDeviceTemperature.ReadTenths = () => throw new IOException("gone");
        Pass(10);
        AndroidDeviceTemperature.ReadTenths = () => 900;
        Pass(80);
        Assert.Equal(1, SettingsManager.PerformanceMode);
        AndroidDeviceTemperature.Reset();

        void Pass(int seconds)
        {
            for (int i = 0; i < seconds * 10; i++)
            {
                host.RunFrame(0.1f);
                DeviceThermalWatch.Tick();
            }
        }
    }
}
