using System.Numerics;
using Everglow.Settings;

namespace Everglow.Entities;

public sealed partial class Player
{
    const float OwnNameSize = 1.25f;
    static readonly Vector3 PopUpPlace = new(0.18f, 8.3f, 0);
    NameplateView? nameTagView;

    public override void createNameTag()
    {
        if (HangNameTag("UI/NameText_New", "NamePopUp", Name)?.Get<NameplateView>() is not { } view) return;
        nameTagView = view;
        RefreshNameplate();
        view.SetGuildVisible(false);
        if (SettingsManager.ShowNameTagHealthBars) HangHealthBar();
        AuraIconRow.AttachWhenNeeded(this, view.healthBarParent.Transform, 0);
        if (isMainPlayer) view.nameText.Size *= OwnNameSize;
        // No other name covers the player's own.
        else if (mainPlayer?.nameTag is { } own && own.IsAlive()) own.Transform.Index = int.MaxValue;
    }

    void HangHealthBar()
    {
        if (nameTagView.OrNull() is { } view && view.Object.GetBelow<NameTagHealthBar>(true) == null)
            NameTagHealthBar.Attach(this, view.healthBarParent.Transform, view.healthBarSiblingIndex, false);
    }

    /// <summary>Adds the health bars when they are switched on. Most players never do that.</summary>
    public static void HangHealthBars(bool areShown)
    {
        if (!areShown) return;
        foreach (var player in playersByID.Values) player.HangHealthBar();
    }

    /// <summary>Rewrites the name, since the player may have ignored somebody or taken a new title.</summary>
    public void RefreshNameplate()
    {
        if (nameTagView.OrNull() is not { } view) return;
        view.SetName(SettingsManager.IsIgnoring(Name) ? "(IGNORED) " + ShownName : ShownName);
        string title = PlayerNames.ShownTitle(Title);
        view.SetTitle(title);
        view.SetTitleVisible(title != "");
        updateNameColor();
    }

    public static void RefreshAllNameplates()
    {
        foreach (var player in playersByID.Values) player.RefreshNameplate();
    }

    /// <summary>Moves his name and what he says along with his head.</summary>
    internal void ShiftOverHead(Vector2 by)
    {
        ShiftNameTag(by);
        if (popup.OrNull() is { } place) place.Transform.Position = PopUpPlace + new Vector3(by, 0);
    }

    internal override void updateNameColor() => nameTagView.OrNull()?.SetNameColor(Util.GetAccessLevelColor(AccessLevel, false));
}
