using Everglow.Engine.Text;

namespace Everglow.Hud;

/// <summary>Says how much the player has of one kind of money.</summary>
public sealed class TextPlayerMoney : Component
{
    /// <summary>Of the premium currency, not of gold.</summary>
    public bool isAC;
    public TextLabel? textBox;

    /// <summary>Of dust, whatever else is set.</summary>
    [CodeOnly] public bool showDust { get; private set; }

    protected override void OnEnabled()
    {
        textBox ??= Object.Get<TextLabel>();
        Hear(PlayerInfo.MoneyUpdated, SetText);
        SetText();
    }

    public void SetDustMode(bool dust)
    {
        showDust = dust;
        SetText();
    }

    public void SetText()
    {
        if (textBox == null || Entity.mainPlayer == null || Entity.myPlayerData.Info is not { } info) return;
        int amount = showDust ? info.Dust : isAC ? info.Coins : info.Gold;
        textBox.Text = amount.ToString("N0", CultureInfo.InvariantCulture) + (showDust || isAC ? "" : "<color=#f6bc41>g</color>");
    }
}
