using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Skills;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>Keys, questions and answers in any order, some twice and some never: in the end the player can walk and fight.</summary>
public sealed class SkillStormTests : IDisposable
{
    const int Slots = 6;

    static readonly string[] states = ["Attack1", "Attack2", "thrash", "Castcharge", "Cast1", "Unknown"];
    readonly Arena arena = new();
    readonly List<string> told = [];
    Random random = new();
    bool isStunned, isDead;

    public void Dispose() => arena.Dispose();

    static Player Player => Arena.Player;
    static SkillSlotButton Button(int slot) => UISkillSlots.Instance!.GetSlot(slot)!;
    T Any<T>(params T[] all) => all[random.Next(all.Length)];
    int Asked => arena.Sent.Count(static line => line.Contains("\"gar\""));

    void Say(string what, Action message)
    {
        told.Add(what);
        arena.Run.Do(message);
    }

    void Expect(bool condition, string what) => Assert.True(condition, $"{what}\n{string.Join('\n', told)}");

    [Theory, InlineData(2000), InlineData(2065), InlineData(2116)]
    public void Nothing_holds_the_player_for_ever(int seed)
    {
        random = new(seed);
        arena.Run.Expect("failed for");
        arena.Run.Trouble("silent=1");
        Skill.ActionType[] kinds =
        [
            Skill.ActionType.Auto, Skill.ActionType.Regular, Skill.ActionType.Hold, Skill.ActionType.Repeat, Skill.ActionType.Parallel,
            Skill.ActionType.Channel
        ];
        arena.Run.Do(() =>
            new ResponseEquipActions { skillList = kinds.Index().ToDictionary(static kind => kind.Index,
                static kind => new ResponseActions.SkillData { id = kind.Index + 1, act = kind.Item, autoHRange = 3, autoVRange = 2 }) }
                .Execute());
        for (int step = 0; step < 150; step++)
        {
            Act(random.Next(16), random.Next(Slots));
            arena.Run.Frames(random.Next(random.Next(4) == 0 ? 60 : 6));
        }

        Say("all keys are up", () =>
        {
            for (int slot = 0; slot < Slots; slot++) InputManager.SetKeyDownMap(slot, false);
            if (isStunned) new StatusEffect { targetString = Player.TargetString }.Execute();
            if (isDead) new ResponseResPlayer { unm = Player.Name, HP = 100, MaxHP = 100 }.Execute();
            Player.target = null;
            Arena.Say("[{'Name':'RestrictRelease'},{'Name':'SwapSkill','Slot':1,'Skill':{'id':2}}]", -1, NodeStatusCode.Branch);
        });
        arena.Run.Frames(1100);
        Expect(Player is { isMovementBlocked: false, isSkillBlocked: false, isDirectionBlocked: false, isDashing: false, isCharging: false,
            channel: null }, "the player is held");
        Expect(!CombatPlayer.Instance!.TriggeredSkills.Contains(true) && !MaximumSkillHoldBar.Get()!.IsShowing
            && !Arena.Driver.HasMoveBreakCast, "a skill goes on");
        Expect(Enumerable.Range(0, Slots).All(static slot => !Button(slot).pendingCooldown), "a button waits");
        Expect(Player.animation is { queuedAnimations.Count: 0 } figure && figure.canInterruptAnimation() && arena.Foe.damageTickets == 0,
            "an animation goes on");
        int asked = Asked;
        Say("a skill", () =>
        {
            Player.setTarget(arena.Foe);
            Button(1).PressSkill();
        });
        Expect(Asked == asked + 1, "skills do not work");
        arena.Attack("[]");
        float x = Player.getPosition().X;
        Say("a walk", () => Player.WalkVector(x - 6, -11));
        arena.Run.Frames(40);
        Expect(Player.getPosition().X < x - 2, "the player cannot walk");
    }

    void Act(int what, int slot)
    {
        switch (what)
        {
            case < 4:
                Say($"press {slot}", () =>
                {
                    InputManager.SetKeyDownMap(slot, true);
                    Button(slot).PressSkill();
                });
                break;
            case < 7: Say($"release {slot}", () => InputManager.SetKeyDownMap(slot, false)); break;
            case < 10: Answer(slot); break;
            case < 12: Ask(slot); break;
            case 12:
                isStunned = !isStunned;
                Say($"stunned: {isStunned}",
                    () => new StatusEffect { targetString = Player.TargetString,
                        status = isStunned ? StatusEffects.Stun : StatusEffects.Normal }.Execute());
                break;
            case 13:
                Say("fights",
                    () => new ResponseChangeState { unm = Player.Name, State = Any(Entity.State.Alive, Entity.State.Combat) }.Execute());
                break;
            case 14 when slot == 0:
                isDead = !isDead;
                Say($"dead: {isDead}", () =>
                {
                    if (isDead) new ResponsePlayerDeath { userID = Player.ID }.Execute();
                    else new ResponseResPlayer { unm = Player.Name, HP = 100, MaxHP = 100 }.Execute();
                });
                break;
            case 14: Say("walks", () => Player.WalkVector(Player.getPosition().X + random.Next(-5, 5), -11)); break;
            case 15 when slot == 0:
                Say("changes the cell", () => new ResponseCellJoin { Frame = "Enter", Pad = "Spawn", entities = [] }.Execute()); break;
            case 15 when slot == 1:
                Say("is hit",
                    () => Arena.Say($"[{Arena.DamageNode(Player.TargetString, 5, 90)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]",
                        -1, NodeStatusCode.Success, "m:900"));
                break;
            case 15 when slot == 2:
                foreach (var status in new[] { StatusEffects.Root, StatusEffects.Unroot })
                    Say($"{status}", () => new StatusEffect { targetString = Player.TargetString, status = status }.Execute());
                break;
            case 15: Say("turns to a target, or away", () => Player.target = Any(null, arena.Foe)); break;
        }
    }

    void Answer(int slot)
    {
        if (random.Next(4) > 0 && arena.Sent.FindLast(static line => line.Contains("\"gar\"")) is { } last)
            slot = last[last.IndexOf('[') + 2] - '0';
        string nodes = $"[{string.Join(',', Enumerable.Range(0, random.Next(5)).Select(_ => Node(slot)))}]";
        var status = Any(NodeStatusCode.Success, NodeStatusCode.Success, NodeStatusCode.Success, NodeStatusCode.Fail,
            NodeStatusCode.Pending, NodeStatusCode.Header, NodeStatusCode.Branch);
        var (ends, seq, after) = (Any(true, false), Any(0, told.Count), Any(0, 0, told.Count - 1));
        for (int times = Any(1, 1, 1, 2); times > 0; times--)
            Say($"{status} of {slot}, ends: {ends}, {nodes}", () => Arena.Say(nodes, slot, status, null, ends, seq, after));
    }

    string Node(int slot) => Any(
        $"{{'Name':'Restrict','Direction':true,'Movement':true,'Skills':{Any("true", "false")},'Animation':'{Any(states)}',{Any("'Time':0.6", "'Time':1", "'ReleaseMode':'OnExit'")}}}",
        $"{{'Name':'PlayerAnimation','Animation':'{Any(states)}','Priority':'{Any("Low", "Medium", "Attack")}'}}",
        $"{{'Name':'PlayerAnimation','Animation':'{Any(states)}','Priority':'{Any("High", "Interrupt All", "Looping")}'}}",
        $"{{'Name':'SpellAnimation','FX':'{Any("Projectile", "Homing", "Meteor", "Wrapper")}','SpellGraphic':'{Any("Spark", "Unknown")}','Animation':'{Any(states)}','targets':['m:900']}}",
        Arena.DamageNode("m:900", 1, 90), Arena.DamageNode("m:900", 1, 89),
        $"{{'Name':'Cooldown','Slot':{slot},'CD':900,'Animation':'{Any(states)}'}}",
        $"{{'Name':'MaxSkillHold','Slot':{slot},'Time':900}}", "{'Name':'Channel'}", "{'Name':'StopChannel'}", "{'Name':'AnimationCancel'}",
        $"{{'Name':'Restrict','Movement':true,'Skills':true,'Animation':'{Any(states)}','ReleaseMode':'Manual'}}",
        "{'Name':'RestrictRelease'}",
        $"{{'Name':'IndexReset','Slot':{slot},'Time':900,'CD':500,'Icon':'x','Shared':true}}",
        $"{{'Name':'Charges','Slot':{slot},'Charges':{random.Next(3)},'Max':2,'NextIn':700,'Recharge':900}}",
        $"{{'Name':'Interruptable','Animation':'{Any(states)}','Time':0.3}}", $"{{'Name':'Hit','Animation':'{Any(states)}','Time':0.9}}",
        $"{{'Name':'UpdateAnimation','Tag':'{Any("combatIdle", "idleAnimation", "walkAnimation")}','Value':'{Any("Idle", "Run", "Castcharge", "2H_Fight", "Unknown")}'}}",
        $"{{'Name':'SwapSkill','Slot':{slot},'Skill':{{'id':{random.Next(99)},'act':{random.Next(7)}}}}}",
        "{'Name':'MonTransform','Bundle':{'ID':10,'Filename':'monsters/mirelets.ostrel3d','VersionContent':1},'Linkage':'Mirelet'}",
        "{'Name':'MonTransform','detransform':true}",
        "{'Name':'Dash','OffsetX':3}", "{'Name':'Aura','AuraName':'Warm','Hide':false,'Targets':['m:900'],'Animation':'x'}",
        "{'Name':'DispenseDamage'}", "{'Name':'Resource','Amount':50}",
        "{'Name':'DashToTarget','Async':true,'Target':'m:900','Duration':200,'OffsetX':2}", "{'Name':'GlobalCooldown','CD':[-1,300,300]}");

    void Ask(int slot)
    {
        string name = Any("Cast", "Range", "Hitbox", "Dash", "DashToTarget", "AnimationHitbox", "Unknown");
        string request =
            $"{{'Name':'{name}','slot':{slot},'mode':'{Any("find", "validate")}','charge':{Any("true", "false")},'type':'Hostile','target':'m:900','hrange':{Any(1, 9)},'vrange':{Any(1, 9)},'X':3,'Y':1,'Width':9,'Height':4,"
            + $"'Time':{(name == "Cast" ? "700" : "0.2")},'MoveBreak':{Any("true", "false")},'Animation':'{Any(states)}','OffsetX':{Any(3, -9)},'Duration':200,'Target':'m:900'}}";
        var (kind, holds) = (Any(ReturnTypes.auto, ReturnTypes.manual, ReturnTypes.always), Any(true, false));
        Say($"{kind}, stands still: {holds}, {request}",
            () => new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c", ReturnType = kind, HoldMove = holds,
                Response = JObject.Parse(request) }.Execute());
    }
}
