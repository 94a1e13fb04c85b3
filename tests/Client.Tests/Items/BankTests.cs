using Everglow.Core;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Client.Tests.Items;

public sealed class BankTests
{
    static int Windows => Landmarks.WindowArea!.Transform.Children.Count(static window => window.Object.Get<UIBank>() != null);

    [Fact]
    public void The_bank_opens_once_and_only_while_the_player_waits_for_it()
    {
        using var run = new GameRun();
        run.Enter();
        int asked = 0;
        void Count(string line) => asked += line.Contains("\"loadBank\"") ? 1 : 0;
        Tellum.RawRequestSent.Add(Count);
        try
        {
            foreach (var (trouble, seconds, opened) in new[] { ("delay=400", 1, 1), ("twice=LoadBank", 1, 1), ("late=LoadBank", 7, 0) })
            {
                Entity.myPlayerData.playerInventory = new();             // the bank is not known yet
                asked = 0;
                run.Trouble(trouble);
                run.Do(UIBank.OpenBank);
                run.Do(UIBank.OpenBank);
                run.Frames(seconds * 50);
                run.Until(static () => Entity.myPlayerData.playerInventory.BankLoaded, "the answer");
                run.Trouble("off");
                Assert.Equal((trouble, opened), (trouble, Windows));
                run.Do(UIBank.OpenBank);
                Assert.Equal((trouble, 1, 1), (trouble, Windows, asked));
                run.Do(() => GameWindows.CloseAll());
                run.Frames(2);
            }
        }
        finally { Tellum.RawRequestSent.Remove(Count); }
    }
}
