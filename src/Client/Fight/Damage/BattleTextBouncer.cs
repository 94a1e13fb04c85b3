/*
 * Shows damage, aura messages and rewards as animated text on the HUD canvas. A Create method
 * makes an inactive popup from a template and fills it in; the matching Activate method places it,
 * starts the motion and, for damage, applies the ticket to the target. OnUpdate then moves, shakes
 * and fades it until it destroys itself. Deaths depend on this path, since a ticket that is shown
 * or settled lowers the target's count of open hits. Static fields remember the last hit and the
 * live messages, so that texts on one entity keep apart.
 */
using System.Numerics;
using System.Text;
using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>A number or text that pops up over an entity, drifts away and fades.</summary>
public sealed class BattleTextBouncer : Component
{
    public enum DamageType { Normal, Crit, Dodge, Miss, Blocked, DoT }
    public enum AuraType { Aura, Buff, BuffFade, Debuff }

    const float SizeStep = 5, RowTime = 0.7f, RowHeight = 0.65f, OverName = 0.45f, TallestName = 4, UsualHeight = 2.5f;
    const float PhoneScale = 1.5f;
    const int Rows = 3;
    static readonly StringBuilder letters = new();

    /// <summary>Raised for every hit that is shown.</summary>
    [field: PerVisit] public static Signal<BattleTextBouncer> damageDone { get; } = new();

    [PerVisit] static Entity? lastHit;
    [PerVisit] static readonly List<BattleTextBouncer> messages = [];
    static float lastTime;
    static int row;

    /// <summary>
    /// Letter i starts i * timeBetweenLetters after the first: with these values the third letter
    /// of "250" starts at 0.06 s and ends at 0.30 s. reachBiggestSizeNormalized is the share of
    /// that time spent growing and must stay below 1, as Between divides by what is left.
    /// </summary>
    public float letterAnimationDuration = 0.24f, timeBetweenLetters = 0.03f, reachBiggestSizeNormalized = 0.5f;
    public float startingSizePercent = 40, biggestSizePercent = 150, finalSizePercent = 100;
    public float startingVerticalOffset, biggestVerticalOffset, finalVerticalOffset;
    public bool useMotion = true;
    /// <summary>
    /// The direction in which it drifts, in degrees from where the fighter faces, with a random deviation: so the numbers of two
    /// fighters part.
    /// </summary>
    public float moveAngle = 110, randomizeAngleAmount = 15;
    /// <summary>In world units.</summary>
    public float moveDistance = 2, moveDuration = 1;
    public Ease easingCurve = Ease.OutCubic;
    public Vector2 spawnOffset;
    public bool shakeText;
    public float shakeTimer = 0.3f, shakeIntesity = 0.12f;
    /// <summary>Seconds until it begins to fade.</summary>
    public float selfDestructTimer = 0.7f, fadeOutTime = 0.3f;

    TextLabel? label;
    CanvasGroup? group;
    string myString = "";
    /// <summary>
    /// Both ends of the drift. OnUpdate works out the position from them anew each frame, so
    /// moveTarget may still be changed while the text is on its way.
    /// </summary>
    Vector2 spawnPoint, moveTarget;
    float startTime;
    bool isAnimatingText, flipText, atFootprint;

    /// <summary>
    /// Set by the first activation and not taken back, so a popup plays once and its ticket can't
    /// be applied twice.
    /// </summary>
    public bool isPlaying { get; private set; }
    /// <summary>The damage that it shows.</summary>
    public DamageTicket ticket { get; private set; } = new();
    public DamageType type => ticket.dType;
    public int damageAmount => ticket.damage;
    public Entity? targetEntity { get; private set; }
    public Entity? sourceEntity { get; private set; }

    /// <summary>The damage that this client's player deals or takes. Others fight without numbers.</summary>
    /// <returns>Null where none can be shown.</returns>
    public static BattleTextBouncer? CreateDamage(Entity? source, Entity? target, DamageTicket ticket, Template? template = null,
        bool atFootprint = false)
    {
        // A null source or target is allowed as long as the other one is the player.
        if (Entity.mainPlayer is not { } player || source != player && target != player) return null;
        if (Game.IsTalking)
        {
            Log.Debug("Apop active, could not create damage text");
            return null;
        }
        if (Make(template ?? TemplateFor(ticket.dType, ticket.damage < 0, target)) is not { } text)
        {
            Log.Error($"Failed to instantiate damage prefab to create damage text : {ticket.dType}");
            return null;
        }
        text.sourceEntity = source;
        text.targetEntity = target;
        text.ticket = ticket;
        text.atFootprint = atFootprint;
        return text;
    }

    /// <summary>
    /// Healing is asked before the kind of target, so a critical heal on a player takes
    /// popupHealCrit, not popupPlayerWasCrit. Without a Combat instance there is no template, and
    /// CreateDamage returns null.
    /// </summary>
    static Template? TemplateFor(DamageType type, bool heals, Entity? target)
    {
        if (Combat.Instance is not { } all) return null;
        bool isPlayer = target is { isPlayer: true };
        return type switch
        {
            DamageType.Dodge => all.popupDodge,
            DamageType.Miss or DamageType.Blocked => all.popupMiss,
            DamageType.DoT => heals ? all.popupHOT : all.popupDOT,
            DamageType.Crit => heals ? all.popupHealCrit : isPlayer ? all.popupPlayerWasCrit : all.popupCrit,
            _ => heals ? all.popupHeal : isPlayer ? all.popupPlayerWasHit : all.popupNormal,
        };
    }

    static BattleTextBouncer? Make(Template? template)
    {
        if (template == null || Landmarks.HudCanvas is not { } canvas) return null;
        var made = template.Instantiate(canvas.Transform);
        if (made.Get<BattleTextBouncer>() is { } text)
        {
            if (PhonePlace.IsPhone) made.Transform.Scale *= PhoneScale;
            // It stays hidden until StartBattleTextBouncer has set its place and text.
            made.IsActive = false;
            return text;
        }
        // The template lacks this component, so nothing would ever remove the instance from the
        // canvas.
        made.Destroy();
        return null;
    }

    /// <summary>Shows the number, and applies the hit.</summary>
    public void Activate()
    {
        if (isPlaying) return;
        isPlaying = true;
        // A projectile may land after the player has left the cell.
        if (targetEntity is not { } hit || !hit.eGO.IsAlive() || !hit.inSameFrame() || sourceEntity?.inSameFrame() == false)
        {
            // The ticket must still be counted off, or a monster or the main player would wait for
            // a hit that is never shown.
            SettleTicket(targetEntity, ticket);
            Object.Destroy();
            return;
        }
        Place(hit);
        // A hit of 0 gets an empty text but is still applied. The cast to long is needed because
        // Math.Abs throws for the lowest int; a heal of -40 shows as 40.
        StartBattleTextBouncer(type switch
        {
            DamageType.Dodge => "DODGE",
            DamageType.Blocked => "IMMUNE",
            DamageType.Miss => "MISS",
            _ => damageAmount == 0 ? "" : Math.Abs((long)damageAmount).ToString(),
        });
        // Must follow StartBattleTextBouncer, which sets the moveTarget that is lowered here.
        StackOn(hit);
        // Must come before the question of death: it takes this hit off damageTickets, and only at
        // 0 can the entity die.
        Take(hit, ticket);
        damageDone.Raise(this);
        if (DamageTicketManager.CanEntityDie(hit))
        {
            // The player sees the last hit before the screen goes dark.
            if (hit.isMainPlayer) Combat.Instance?.Run(DieSoon(hit));
            else hit.Die(hit.deathHP);
        }
        else if (type is DamageType.Normal or DamageType.Crit && damageAmount > 0) hit.animation.OrNull()?.Hit();
    }

    /// <summary>Numbers that follow each other quickly stand in rows.</summary>
    void StackOn(Entity hit)
    {
        // Rows go 0, 1, 2 and then 0 again while hits on the same entity come less than 0.7 s
        // apart, so the texts end 0, 0.65 and 1.3 units lower. Another target or a longer pause
        // starts again at row 0.
        row = hit == lastHit && Clock.Now - lastTime < RowTime ? (row + 1) % Rows : 0;
        lastHit = hit;
        lastTime = Clock.Now;
        moveTarget.Y -= row * RowHeight;
    }

    static IEnumerator<Wait> DieSoon(Entity hit)
    {
        yield return Wait.Seconds(0.1f);
        // Asked again, because within the wait the entity may have been revived or a new hit may
        // have been counted.
        if (DamageTicketManager.CanEntityDie(hit)) hit.Die(hit.deathHP);
    }

    /// <summary>
    /// Applies a ticket to its target, whether or not a number was shown.
    /// </summary>
    static void Take(Entity hit, DamageTicket ticket)
    {
        // A hit told before the revival belongs to the former life and must not touch the new
        // health.
        if (ticket.told < hit.revived) return;
        hit.damageReceived(ticket.damage, ticket.targetHP, ticket.told);
        // Ticks of damage over time are left out of the count, so they must not use up the place
        // of a real hit. The count may already be 0, since MonDeath can clear it.
        if (ticket.dType != DamageType.DoT && hit.damageTickets > 0) hit.damageTickets--;
    }

    /// <summary>Applies a hit whose number can't be shown.</summary>
    public static void SettleTicket(Entity? hit, DamageTicket ticket)
    {
        // Null and other players are left alone: their deaths don't wait for tickets.
        if (hit is not ({ isMainPlayer: true } or Monster)) return;
        Take(hit, ticket);
        if (DamageTicketManager.CanEntityDie(hit)) hit.Die(hit.deathHP);
    }

    /// <summary>Shows a hit now.</summary>
    public static void Dispense(Entity? source, Entity? target, DamageTicket ticket, Template? template = null, bool atFootprint = false)
    {
        // Either way the ticket is dealt with once: Activate applies it, or SettleTicket does when
        // no popup could be made.
        if (CreateDamage(source, target, ticket, template, atFootprint) is { } text) text.Activate();
        else SettleTicket(target, ticket);
    }

    /// <summary>A text about an aura; show it with <see cref="ActivateMessage"/>.</summary>
    public static BattleTextBouncer? CreateMessage(Entity? target, string message, AuraType kind)
    {
        if (Game.IsTalking || Combat.Instance is not { } all) return null;
        var text = Make(kind switch
        {
            AuraType.Buff => all.popupBuff,
            AuraType.BuffFade => all.popupBuffFade,
            AuraType.Debuff => all.popupDebuff,
            _ => all.popupAura,
        });
        if (text == null) return null;
        text.targetEntity = target;
        text.myString = message.ToUpperInvariant();
        return text;
    }

    public void ActivateMessage()
    {
        if (isPlaying) return;
        isPlaying = true;
        // A missing main player does not stop the message; one whose object is gone does.
        if (targetEntity is not { } over || !over.eGO.IsAlive() || !Entity.mainPlayer?.eGO.IsAlive() == true)
        {
            Object.Destroy();
            return;
        }
        Place(over);
        StartBattleTextBouncer(myString);
        // Earlier messages make room, like lines of a list.
        messages.RemoveAll(static text => !text.IsAlive());
        // Each earlier message on the same entity ends one row higher, so after three the oldest
        // has been raised by 1.3 units. The new one joins the list only afterwards and keeps its
        // own target.
        foreach (var earlier in messages)
            if (earlier.targetEntity == over) earlier.moveTarget.Y += RowHeight;
        messages.Add(this);
    }

    /// <summary>A reward of a fight; show it with <see cref="ActivateReward"/>.</summary>
    public static BattleTextBouncer? CreateReward(Vector3 position, string message, Template? template)
    {
        if (Game.IsTalking || Make(template) is not { } text) return null;
        text.spawnPoint = position.AsVector2();
        text.myString = message.ToUpperInvariant();
        return text;
    }

    public void ActivateReward()
    {
        if (isPlaying) return;
        isPlaying = true;
        // Rewards have a fixed position instead of an entity, so Place is not called, flipText
        // stays false and spawnOffset is added here.
        spawnPoint += spawnOffset;
        StartBattleTextBouncer(myString);
    }

    /// <summary>
    /// Chooses the starting point and the side of the drift. Callers must have checked that the
    /// entity's object is alive.
    /// </summary>
    void Place(Entity over)
    {
        var own = over.eGO!.Transform;
        // The footprint ring comes first if asked for, then the child "PopUp"; without either the
        // text starts 2.5 units above the entity's own position.
        var anchor = (atFootprint ? over.FootprintRing : null) ?? own.Object.Find("PopUp")?.Transform;
        var at = anchor?.WorldPosition ?? own.WorldPosition + new Vector3(0, UsualHeight, 0);
        // At the footprint the height is kept, since the name tag would pull the text up again.
        spawnPoint = new(at.X, atFootprint ? at.Y : AboveName(over, at.Y));
        // The main player's text is mirrored by the way he is turned, that of others when they
        // stand to his right. At 110 degrees the drift goes up and left, so mirroring sends theirs
        // to the right, away from him.
        if (over.isMainPlayer) flipText = own.Scale.X < 0;
        else flipText = Entity.mainPlayer?.eGO.OrNull()?.Transform is { } player && own.WorldPosition.X > player.WorldPosition.X;
    }

    /// <summary>Numbers start above the name tag, whatever else it holds.</summary>
    static float AboveName(Entity over, float y)
    {
        if (over.nameTag.OrNull()?.Transform is not UiRect tag) return y;
        float top = tag.ToWorld(tag.Area.Max).Y + OverName;
        // The tag counts only when its top lies above the anchor by less than 4 units. For an
        // anchor at 2, a top at 3 is taken, while one at 6.5 leaves the text at 2.
        return top > y && top < y + TallestName ? top : y;
    }

    /// <summary>
    /// Common start of the three kinds of popup; spawnPoint and flipText must be set before. With
    /// the default values the angle lies between 95 and 125 degrees.
    /// </summary>
    void StartBattleTextBouncer(string text)
    {
        myString = text;
        float angle = (moveAngle + EitherWay() * randomizeAngleAmount) * Num.Radians;
        var way = useMotion ? new Vector2(MathF.Cos(angle) * (flipText ? -1 : 1), MathF.Sin(angle)) * moveDistance : default;
        moveTarget = spawnPoint + way;
        startTime = Clock.Now;
        isAnimatingText = true;
        Transform.WorldPosition = new(spawnPoint, 0);
        Object.IsActive = true;
        label = Object.GetBelow<TextLabel>(true);
        group = Object.Get<CanvasGroup>();
        // Sets the first frame at once, so the template's own text is not seen before the next
        // update.
        DoTextAnimation(0);
    }

    /// <summary>From -1 to 1.</summary>
    static float EitherWay() => Random.Shared.NextSingle() * 2 - 1;

    protected override void OnUpdate()
    {
        if (!isPlaying) return;
        float age = Clock.Now - startTime;
        if (isAnimatingText) DoTextAnimation(age);
        var at = Vector2.Lerp(spawnPoint, moveTarget, Easing.At(easingCurve, Math.Clamp(age / moveDuration, 0, 1)));
        // The shaking dies down evenly: at half of shakeTimer the reach is 0.06 instead of 0.12.
        // It is added to the position of this frame only and does not build up.
        if (shakeText && age < shakeTimer) at += new Vector2(EitherWay(), EitherWay()) * (shakeIntesity * (1 - age / shakeTimer));
        Transform.WorldPosition = new(at, 0);
        if (age < selfDestructTimer) return;
        // Falls from 1 to 0 after selfDestructTimer: with 0.7 and 0.3 s, an age of 0.85 s gives an
        // alpha of 0.5, and at 1 s the object goes.
        float left = 1 - (age - selfDestructTimer) / fadeOutTime;
        if (left <= 0) Object.Destroy();
        else if (group != null) group.Alpha = left;
    }

    /// <summary>Each letter grows beyond its size and shrinks back, one after the other.</summary>
    void DoTextAnimation(float age)
    {
        if (label == null) return;
        letters.Clear();
        // Stays false only if no letter is still under way; OnUpdate then stops rebuilding the
        // text.
        isAnimatingText = false;
        for (int i = 0; i < myString.Length; i++)
        {
            float share = Math.Clamp((age - i * timeBetweenLetters) / letterAnimationDuration, 0, 1);
            isAnimatingText |= share < 1;
            // Steps of 5 percent make neighbouring frames often yield the same string, and an
            // equal string is not assigned to the label again.
            float size = MathF.Round(Between(share, startingSizePercent, biggestSizePercent, finalSizePercent) / SizeStep) * SizeStep;
            float offset = Between(share, startingVerticalOffset, biggestVerticalOffset, finalVerticalOffset);
            letters.Append($"<size={size}%>");
            if (offset != 0) letters.Append($"<voffset={offset:0.#}>");
            letters.Append(myString[i]).Append(offset != 0 ? "</voffset></size>" : "</size>");
        }
        // At the end the tags would change nothing, so the label gets the plain text. With another
        // final size or offset they have to stay.
        if (!isAnimatingText && finalSizePercent == 100 && finalVerticalOffset == 0) label.Text = myString;
        else if (!letters.Equals(label.Text)) label.Text = letters.ToString();
    }

    /// <summary>
    /// Two straight lines that meet at the biggest value. For the sizes 40, 150 and 100 with the
    /// peak at 0.5, a share of 0.25 gives 95, 0.5 gives 150 and 0.75 gives 125.
    /// </summary>
    float Between(float share, float start, float biggest, float final) => share < reachBiggestSizeNormalized
        ? start + (biggest - start) * (share / reachBiggestSizeNormalized)
        : biggest + (final - biggest) * ((share - reachBiggestSizeNormalized) / (1 - reachBiggestSizeNormalized));
}
