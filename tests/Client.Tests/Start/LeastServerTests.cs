using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.SignIn;
using Everglow.Ui;

namespace Everglow.Client.Tests.Start;

/// <summary>A server that says no more than it must.</summary>
public sealed class LeastServerTests : OnBareServer
{
    [Fact]
    public void A_server_that_only_lets_a_player_in_is_enough_to_walk_about()
    {
        game.Enter();
        Assert.Equal(("Rowan", 300), (Entity.mainPlayer!.Name, Entity.mainPlayer.HP));
        Assert.Equal(3, Entity.myPlayerData.playerInventory!.getItemQuantity(1051));
        game.Frames(500);
        Assert.True(Everglow.Input.InputManager.InputEnabled);
    }

    [Fact]
    public void A_server_that_keeps_no_preferences_leaves_the_player_his_own()
    {
        game.Enter();
        Assert.True(SettingsManager.CanGetWhispers && SettingsManager.IsGotoOn && SettingsManager.ShowCloak);
        game.Do(static () => SettingsManager.ShowPet.Set(false, true, true, true));
        server.Send(server.Arrival);
        game.Frames(50);
        Assert.False(SettingsManager.ShowPet);
        Assert.True(SettingsManager.CanGetWhispers);
    }

    [Theory]
    [InlineData("""{"Cmd":"loginResponse","failMessage":"You are banned."}""", "You are banned.")]
    [InlineData("""{"Cmd":"loginResponse"}""", "The server has refused the sign-in.")]
    [InlineData("""{"Cmd":"kicked"}""", "The server has ended your visit.")]
    public void Whoever_is_sent_away_reads_why_and_not_that_the_server_then_closes_the_connection(string message, string why)
    {
        server.Answer("Login", _ => Refuse());
        game.Until(static () => Scenes.First<UILoginActions>() != null, "the login");
        game.Do(static () => Scenes.First<UILoginActions>()!.Login("Rowan", "lantern"));
        game.Until(static () => GameRun.State == "CharSelect", "the character");
        game.Do(static () => Scenes.First<CharacterSelect>()!.GoPlay());
        game.Until(static () => GameRun.State == "Login" && Scenes.First<UIMessageBox>() != null, "the way out");
        Assert.Equal(why, UIMessageBox.instance!.TextMessage.Text);

        IEnumerable<string> Refuse()
        {
            yield return message;
            server.Dispose();
        }
    }
}
