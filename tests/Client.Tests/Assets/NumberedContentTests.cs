using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Scene;

namespace Everglow.Client.Tests.Assets;

/// <summary>NPCs, monsters and music that are loaded by their number, outside of the world.</summary>
public sealed class NumberedContentTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(201, true)]                 // Marla is an NPC with clothes
    [InlineData(103, false)]                // the bramblewolf is a monster without any
    public void A_loaded_figure_is_ready_for_a_window(int id, bool isDressed)
    {
        SceneObject? figure = null;
        using var loader = new NPCLoader();
        loader.OnAssetLoaded += it => (figure = it)!.Transform.SetParent(null);
        game.Do(() => loader.LoadNPCByID(id));
        game.Until(() => loader.isDone, "the figure");
        game.Frames(2);
        Assert.True(figure.IsAlive());
        Assert.Equal(isDressed, figure.Get<CustomizableCharacter>() != null);
        Assert.Null(figure.GetBelow<ZOffset>(true));
        Assert.Equal(id, loader.Monster!.ID);
    }

    [Theory]
    [InlineData(201, "off")]
    [InlineData(103, "off")]
    [InlineData(201, "archives=broken")]
    [InlineData(103, "archives=broken")]
    public void A_figure_that_is_not_taken_or_cannot_be_built_leaves_nothing_in_the_scene(int id, string trouble)
    {
        game.Expect("archive", "AssetBundle");
        game.Trouble(trouble);
        int ends = 0;
        using var loader = new NPCLoader();
        loader.OnAssetLoaded += _ => ends++;
        loader.LoadFailed += _ => ends++;
        game.Do(() => loader.LoadNPCByID(id));
        game.Until(() => loader.isDone, "the end");
        game.Frames(3);
        Assert.Equal(1, ends);
        Assert.Null(Scenes.Find("Avatar"));
    }

    [Fact]
    public void An_unknown_number_is_reported()
    {
        var failures = new List<string>();
        using var loader = new NPCLoader();
        loader.LoadFailed += failures.Add;
        game.Do(() => loader.LoadNPCByID(99999));
        game.Until(() => loader.isDone, "the answer");
        Assert.Equal(["Mob not found or mob data could not be loaded"], failures);
    }

    [Fact]
    public void Music_is_loaded_by_number_and_its_archive_stays_until_it_is_released()
    {
        var heard = new List<(string Name, Sound Sound)>();
        var loader = new SoundtrackLoader();
        loader.OnAssetLoaded += (name, sound) => heard.Add((name, sound));
        game.Do(() => loader.LoadSoundtrackByID(2));
        game.Until(() => loader.isDone, "the music");
        Assert.Equal("town", Assert.Single(heard).Name);
        string address = loader.Loader!.FullUrl!;
        Assert.True(AssetBundleManager.IsLoaded(address));
        loader.Dispose();
        Assert.False(AssetBundleManager.IsLoaded(address));

        var failures = new List<string>();
        using var missing = new SoundtrackLoader();
        missing.LoadFailed += failures.Add;
        game.Do(() => missing.LoadSoundtrackByID(99999));
        game.Until(() => missing.isDone, "the answer");
        Assert.Equal(["Soundtrack data could not be loaded."], failures);
    }
}
