using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Hud;

// The panels of the player and of the target.
public sealed partial class HUDCanvas
{
    [Required] public UIPlayerPanel playerInfoPanel = null!, targetInfoPanel = null!;

    /// <summary>Whether an open window covers the target's panel.</summary>
    public bool windowIsOpen
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            showTarget(!value);
        }
    }

    void HearOfTargets()
    {
        Hear(Targetable.TargetAdded, onTargetAdded);
        Hear(Entity.PlayerTargetSet, target =>
        {
            if (target == null) showTarget(false);
        });
    }

    void onTargetAdded(Targetable it) => it.targetClicked.Add(onTargetClicked);

    void onTargetClicked(Entity entity)
    {
        targetInfoPanel.SetPlayerInfo(entity);
        showTarget(true);
    }

    /// <summary>Shows the panel of the player's target, or hides it.</summary>
    public void showTarget(bool show)
    {
        var chosen = show && !windowIsOpen ? Entity.mainPlayer?.target : null;
        targetInfoPanel.OrNull()?.Object.Get<UIMovementTransform>()?.MakeMoveIndex(chosen == null ? 0 : 1);
        if (chosen is { isHostile: true } && !LastUsedInputDevice.IsGamepad) UISkillSlots.Show(true);
    }
}
