/*
 * Writes the player's dust, coins or gold into a label. Enabling and SetDustMode write silently;
 * the tween plays only from UpdateValue, when MoneyUpdated brings an amount that SetText finds to
 * be new.
 */
using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>The player's balance of one currency.</summary>
public sealed class TextPlayerMoney : Component
{
    /// <summary>Glintmarks instead of gold.</summary>
    public bool isAC;
    public TextLabel? textBox;
    /// <summary>Plays when the amount has changed.</summary>
    public TweenPlayer? UpdatedValueTween;

    bool showDust;
    /// <summary>
    /// The amount last written. SetDustMode puts it back to -1, because two currencies can have
    /// equal amounts and the label would then keep the wrong suffix.
    /// </summary>
    int shown = -1;

    protected override void OnEnabled()
    {
        textBox ??= Object.Get<TextLabel>();
        Hear(PlayerInfo.MoneyUpdated, UpdateValue);
        SetText();
    }

    public void SetDustMode(bool dust)
    {
        (showDust, shown) = (dust, -1);
        SetText();
    }

    /// <returns>Whether the amount has changed.</returns>
    bool SetText()
    {
        if (textBox == null || Entity.myPlayerData.Info is not { } info) return false;
        int amount = showDust ? info.Dust : isAC ? info.Coins : info.Gold;
        if (amount == shown) return false;
        shown = amount;
        textBox.Text = amount.ToString("N0") + (showDust || isAC ? "" : "<color=#f6bc41>g</color>");
        return true;
    }

    void UpdateValue()
    {
        if (SetText()) UpdatedValueTween?.Restart();
    }
}
