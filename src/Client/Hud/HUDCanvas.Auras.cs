using Everglow.Entities;
using Everglow.Fight;

namespace Everglow.Hud;

// Messages about auras.
public sealed partial class HUDCanvas
{
    /// <summary>An aura was added or removed, or was resisted.</summary>
    public static void NotifyAura(ResponseAuraChange evt, Entity? caster, bool hide) => AuraNews.Tell(evt, caster, hide, News.Next());
    public static void EnqueueAuraText(Entity? target, string msg, BattleTextBouncer.AuraType type) =>
        AuraNews.EnqueueText(target, msg, type);

    protected override void OnDisabled() => AuraNews.Forget();
}
