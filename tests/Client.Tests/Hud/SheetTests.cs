using Everglow.Core;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Hud;

/// <summary>The character sheet, the titles and the panel of a monster.</summary>
public sealed class SheetTests : IDisposable
{
    readonly GameRun run = new();

    public void Dispose() => run.Dispose();

    static UICharacterCanvas? Sheet => GameWindows.Find<UICharacterCanvas>();
    static UIEnemyPanel? Enemy => GameWindows.Find<UIEnemyPanel>();
    static Player Tobin => Entity.getPlayer("Tobin")!;
    static Player Wrenna => Entity.getPlayer("Wrenna")!;

    /// <summary>Whose sheet is open, and the weapon on it.</summary>
    static (string?, string?) Seen => (Sheet?.text_playerName.Text, Sheet?.container_sword.text.Text);

    [Fact]
    public void Nobodys_things_are_shown_under_another_name()
    {
        run.Enter();
        run.Do(UIMiniMenu.Instance!.OpenYourHero);
        Assert.Equal(("Rowan", "Plain Good Sword"), Seen);
        run.Do(() =>
        {
            UICharacterCanvas.InspectOtherPlayer(Tobin);
            UICharacterCanvas.InspectOtherPlayer(Wrenna);
        });
        run.Until(() => Sheet?.myPlayer == Wrenna, "the sheet asked for last");
        run.Frames(5);
        Assert.Equal(("Wrenna", "Lamp String"), Seen);

        // Tobin's answer comes while Wrenna's is awaited, and hers never.
        run.Do(() => GameWindows.CloseAll());
        run.Trouble("late=inspectPlayer");
        run.Do(() => UICharacterCanvas.InspectOtherPlayer(Tobin));
        run.Frames(260);
        run.Trouble("off");
        run.Trouble("lose=inspectPlayer");
        run.Do(() => UICharacterCanvas.InspectOtherPlayer(Wrenna));
        run.Frames(300);
        Assert.Null(Sheet);
        run.Do(UIMiniMenu.Instance!.OpenYourHero);
        Assert.Equal(("Rowan", "Plain Good Sword"), Seen);
    }

    [Fact]
    public void The_own_sheet_follows_the_stats_and_a_title_counts_once_the_server_agrees()
    {
        run.Enter();
        run.Trouble("lose=getPlayerTitles");
        run.Do(UIMiniMenu.Instance!.OpenYourHero);
        run.Do(Sheet!.ToggleTitles);
        var titles = Sheet!.titlesUI.Get<TitleList>()!;
        string Row(int index) => titles.titles.RowOf(index)!.Get<TitleOption>()!.title.Text;
        Assert.Equal(("loading...", false), (Row(0), titles.titlesSaveButton.Interactable));
        run.Trouble("off");
        run.Do(() => Tellum.Instance!.sendRequest(new RequestGetPlayerTitles()));
        run.Until(() => titles.titles.Count > 1, "the titles");
        Assert.Equal(("No title", 0), (Row(0), titles.titles.Selected));

        run.Do(() => titles.titles.Press(2));
        Assert.Equal("No title", Sheet!.TitleDisplayOnPanel.Text);
        run.Do(titles.SaveSelectedTitle);
        run.Until(() => Sheet!.TitleDisplayOnPanel.Text == "Friend of Ladders", "the title");
        Assert.Equal("Friend of Ladders", Entity.mainPlayer!.Title);
        Assert.True(titles.titles.RowOf(2)!.Get<TitleOption>()!.savedHighlight.IsActive);

        run.Do(static () => Entity.mainPlayer!.ApplyStats(new() { STR = 10, END = 12, DEX = 8, INT = 9, WIS = 11, LCK = 5 }));
        Assert.Equal("55", Sheet!.text_power.Text);
    }

    [Fact]
    public void A_monsters_panel_lists_its_drops_and_closes_with_it()
    {
        run.Enter();
        run.Do(static () => Area.moveToArea("mumblewood"));
        run.Until(static () => Area.currentArea?.allEntities.Any(UIEnemyPanel.CanInspect) == true && GameRun.State == "Game"
            && !UIManager.IsShown("Loader"), "the wood");
        Assert.False(UIEnemyPanel.CanInspect(Entity.mainPlayer));
        var monster = (Monster)Area.currentArea!.allEntities.First(UIEnemyPanel.CanInspect);
        run.Do(() => UIEnemyPanel.Open(monster));
        run.Until(() => Enemy?.drops.Count > 0, "the drops");
        int count = Enemy!.drops.Count;
        run.Do(() => ResponseGetMonDrops.OnDropsReceived.Raise((monster.ID + 1, [])));
        Assert.Equal((monster.Name, count), (Enemy.enemyName.Text, Enemy.drops.Count));

        run.Do(() => Enemy.drops.Press(1));
        Assert.NotNull(ItemPreviewNew.current);
        run.Do(() => GameWindows.CloseChosen());
        run.Frames(2);
        Assert.Equal((null, -1), (ItemPreviewNew.current, Enemy.drops.Selected));
        run.Do(monster.Dispose);
        Assert.Null(Enemy);
    }

    [Theory]
    [InlineData(1, 3, 0.125, "x1-3", "12.5%")]
    [InlineData(5, 5, 1, "x5", "100%")]
    [InlineData(1, 1, 0.0005, "", "0.05%")]
    public void Drops_tell_how_many_and_how_often(int least, int most, double rate, string quantity, string chance)
    {
        var drop = new MonDropItem { Quantity = least, QtyMax = most, Rate = rate };
        Assert.Equal((quantity, chance), (drop.QuantityText.Trim(), drop.RateText));
    }
}
