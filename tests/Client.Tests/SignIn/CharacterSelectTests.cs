using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.SignIn;
using Everglow.Ui;

namespace Everglow.Client.Tests.SignIn;

/// <summary>The character screen between sign-in and server list.</summary>
public sealed class CharacterSelectTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("archives=missing&archivename=wayfarer", true)]
    [InlineData("archives=missing&archivename=hair/tousled", true)]
    [InlineData("off", false)]
    public void The_character_screen_always_shows_a_dressed_hero(string trouble, bool hasClothes)
    {
        game.Expect("404 Not Found", "Bundle is null");
        game.Trouble(trouble);
        game.Until(() => Scenes.First<UILoginActions>() != null, "the login");
        game.Do(() => Scenes.First<UILoginActions>()!.Login("Rowan", "lantern"));
        game.Until(() => GameRun.State == "CharSelect", "the character");
        if (!hasClothes)
        {
            game.Do(() => StateManager.ChangeState("ServerSelect"));
            SessionState.LoginData!.account!.chars![0].eqp = null;
            SessionState.LoginData.account.chars[0].customization = null;
            // As other servers may list them.
            SessionState.LoginData.bundles = new(SessionState.LoginData.bundles!.OrderByDescending(static archive => archive.Key));
            game.Do(() => StateManager.ChangeState("CharSelect"));
        }
        var screen = Scenes.First<CharacterSelect>()!;
        game.Until(() => screen.LoadingFlame is { IsActive: false }, "the figure");
        var figure = screen.CharHolder.GetBelow<CustomizableCharacter>()!;
        foreach (string part in (string[])["chest", "fronthair"])
            Assert.NotNull(figure.Object.FindDeep(part)!.Transform.Children[0].Object.Get<SpriteRenderer>()!.Sprite);
        game.Until(() => !UILoader.Instance.IsAlive(), "the end of the loading picture");
    }
}
