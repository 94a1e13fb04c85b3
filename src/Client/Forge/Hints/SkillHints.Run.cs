/*
 * Finds hints in two passes over one graph. Find first lets Note gather facts about the whole
 * skill, such as which animations it plays, and then Visit goes depth first from each header and
 * runs the checks on each node it meets. What holds on the way down is passed as a Way or kept in
 * counters that are raised before the nodes below and lowered after them. The checks read both
 * kinds of facts, so Note must be done with all items before the first Visit. Seen, Hints and the
 * facts are not reset, so a Run serves for one Find.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

public static partial class SkillHints
{
    /// <summary>Walks through a graph from each header, as the skill will run, and collects hints.</summary>
    sealed class Run
    {
        static readonly HashSet<string> Damage = ["Damage", "DamageRace", "DamageConditional", "DamageConditionalRace"];
        static readonly HashSet<string> Targeting = ["Range", "RangeMulti", "Hitbox", "AnimationHitbox", "ConditionalRange"];
        /// <summary>Nodes that wait for an answer of the player's game.</summary>
        static readonly HashSet<string> RoundTrip = [.. Targeting, "Dash", "DashToTarget", "Cast"];
        /// <summary>Nodes that play an animation of the player.</summary>
        static readonly HashSet<string> Plays = ["PlayerAnimation", "AnimationHitbox"];
        /// <summary>Nodes that can wait for the start of an animation, or for a moment of it.</summary>
        static readonly HashSet<string> StartAnim = ["Restrict", "Cooldown", "Aura"];
        static readonly HashSet<string> TimedAnim = ["Particle", "SoundFX", "Hit", "Interruptable"];
        /// <summary>
        /// Static fields are set from top to bottom, so this must stay below the sets it spreads.
        /// The three names added here can get P1 or K1, but neither K2 nor K2b, as they are in
        /// neither of those sets.
        /// </summary>
        static readonly HashSet<string> KeyAnim = [.. StartAnim, .. TimedAnim, "Dash", "DashToTarget", "RestrictRelease"];

        /// <summary>Fields that name an effect.</summary>
        static readonly string[] Effects =
            ["Particle", "VFX", "DetransformVFX", "SpellGraphic", "SpellImpact", "Prefab", "CollectPrefab"];

        readonly List<Node> Items;
        /// <summary>The effects that are seen with each class that has the skill, if the server tells them.</summary>
        readonly List<(string Class, HashSet<string> Effects)> Seeing;
        readonly List<Hint> Hints = [];

        // What the skill has anywhere.
        readonly HashSet<string> AnimNames = [];
        readonly HashSet<int> StepsSet = [];
        /// <summary>Nodes to which both branches of a condition lead.</summary>
        readonly HashSet<Node> Converged = [];
        bool HasPlayer, HasSpell, HasRelease, HasDispense;
        Node? Charges, Cooldown;

        /// <summary>
        /// Holds for the whole skill, whichever header leads to the animation.
        /// </summary>
        bool NoAnim => !HasPlayer && !HasSpell;

        // The way to the node that is looked at.
        readonly HashSet<Node> Seen = [];
        /// <summary>
        /// The first way found to each node, as text. It becomes the Key of a hint, under which a
        /// dismissal is stored, so another format would bring dismissed hints back.
        /// </summary>
        readonly Dictionary<Node, string> Path = [];
        /// <summary>How many nodes above it play an animation, by its name.</summary>
        readonly Dictionary<string, int> AncPlayer = [];
        /// <summary>
        /// The first counts only PlayerAnimation nodes above; the second also counts
        /// AnimationHitbox nodes and spell animations that have ended. Visit tells D2 from D1 by
        /// the two.
        /// </summary>
        int AncPlayerCount, AncAnyAnim;
        bool PlayerRoot, NoAnimReported;

        public Run(NodeGraph graph, IEnumerable<JProperty> classes)
        {
            Items = [.. graph.Nodes.Where(static node => node.Type is NodeType.Node or NodeType.Header)];
            // A class without a list of effects is left out, so it causes no V1, while one with an
            // empty list lacks every effect.
            Seeing = [.. from job in classes
                         where job.Value["Effects"] is JArray
                         select (job.Name, job.Value["Effects"]!.Select(static it => $"{it}").ToHashSet(StringComparer.OrdinalIgnoreCase))];
        }

        public List<Hint> Find()
        {
            foreach (var item in Items) Note(item);
            var roots = new Dictionary<string, int>();
            foreach (var header in Items.Where(static item => item.isHeader))
            {
                PlayerRoot = header.EntryName == "Index";
                // Headers with the same entry and value are told apart by a number: two Index
                // headers with Value 2 become "Index:2#0" and "Index:2#1". The path must be set
                // before Visit, which builds the paths below from it.
                string root = $"{header.EntryName}:{Text(header, "Value")}";
                int before = roots.GetValueOrDefault(root);
                roots[root] = before + 1;
                Path[header] = $"{root}#{before}";
                Visit(header, default);
                // A value that is unset, no whole number or below 2 gives no hint.
                if (PlayerRoot && Number(header, "Value") is >= 2 and { } step && !StepsSet.Contains(step))
                    Add(header, "C1", "Nothing leads to this step",
                        $"Probably unreachable: nothing in this skill moves to step {step}. Fine if another skill does; otherwise add a " +
                        $"Set Skill Index that sets Index {step}.");
            }
            if (Charges != null && Cooldown != null)
                Add(Charges, "C2", "Charges replace Cooldown",
                    "Charges replace Cooldown on this skill, so the Cooldown node probably does nothing.");
            return Hints;
        }

        /// <summary>
        /// Null if there is no such field, it holds no value or it is unset. An empty text that was
        /// set stays "", which matters where callers compare with null.
        /// </summary>
        static string? Text(Node node, string field) => node.GetField(field) is ValueComponent { IsNull: false } value ? value.Value : null;
        static int? Number(Node node, string field) => int.TryParse(Text(node, field), out int number) ? number : null;
        static bool IsOn(Node node, string field) => "true".Equals(Text(node, field), StringComparison.OrdinalIgnoreCase);
        static string[] Animations(Node node) => InputField.Split(Text(node, "Animation") ?? "");

        /// <summary>Whether some targets may take one branch and others the other.</summary>
        static bool IsSplitting(Node node) => node.EntryName == "Conditional" && Text(node, "Target") != "Self";

        /// <summary>
        /// Follows links only to nodes of type Node, paired with the name of the output they leave
        /// from.
        /// </summary>
        static IEnumerable<(string Slot, Node To)> Out(Node node) =>
            from output in node.Outputs
            from link in output.connections
            where link.input.Owner.Type == NodeType.Node
            select (output.Name, link.input.Owner);

        /// <summary>
        /// A node that no header leads to has no path, so its key falls back to entry and id. C2
        /// can need this, since Note sees such nodes too.
        /// </summary>
        void Add(Node node, string rule, string title, string why) =>
            Hints.Add(new(node.ID, Path.GetValueOrDefault(node) ?? $"{node.EntryName}@{node.ID}", node.EntryName, rule, title, why));

        void Note(Node item)
        {
            switch (item.EntryName)
            {
                // Must stand before the next case, which would otherwise count the step as one of
                // this skill.
                case "SetSkillIndex" when Text(item, "Slot") != null: break;     // of another skill
                case "SetSkillIndex" or "IndexReset":
                    if (Number(item, "Index") is { } step) StepsSet.Add(step);
                    break;
                case "Conditional" when IsSplitting(item):
                    // If True leads to A and then C, and False to B and then C, the sets are {A,
                    // C} and {B, C}, so C is converged, as is all that follows it.
                    Converged.UnionWith(Reachable(item, "True").Intersect(Reachable(item, "False")));
                    break;
                case "PlayerAnimation" or "AnimationHitbox":
                    HasPlayer = true;
                    AnimNames.UnionWith(Animations(item));
                    break;
                case "SpellAnimation":
                    HasSpell = true;
                    AnimNames.UnionWith(Animations(item));
                    break;
                case "DispenseDamage": HasDispense = true; break;
                case "RestrictRelease": HasRelease = true; break;
                // The first Cooldown is kept but the last Charges, and C2 is shown on that
                // Charges.
                case "Cooldown": Cooldown ??= item; break;
                case "Charges": Charges = item; break;
            }
        }

        static HashSet<Node> Reachable(Node from, string slot)
        {
            var found = new HashSet<Node>();
            var due = new Stack<Node>(Out(from).Where(edge => edge.Slot == slot).Select(static edge => edge.To));
            // Nodes are followed only when they are new to the set, which ends loops. The start
            // itself is in the result only if a loop leads back to it.
            while (due.TryPop(out var node))
                if (found.Add(node))
                    foreach (var (_, next) in Out(node)) due.Push(next);
            return found;
        }

        /// <summary>What is true on the way to a node.</summary>
        readonly record struct Way(bool IsTargeted, bool IsInBranch, bool IsInSpell);

        /// <returns>Whether an animation plays or damage shows there, or after it.</returns>
        bool Visit(Node item, Way way)
        {
            // A node is judged by the first way that reaches it. Later ones get false without
            // another look, which also keeps loops from recursing forever.
            if (!Seen.Add(item)) return false;
            string entry = item.EntryName;
            CheckTargets(item, way);
            CheckAnimation(item);
            if (entry == "Restrict") CheckRelease(item);
            CheckEffects(item);

            string[] played = Plays.Contains(entry) ? Animations(item) : [];
            // Comes after the checks, so that a node's own animation does not count as one above
            // it. The call with -1 below takes it back before a sibling is visited.
            Play(item, played, 1);
            bool isShown = false;
            var slots = new Dictionary<string, int>();
            foreach (var (slot, next) in Out(item))
            {
                int before = slots.GetValueOrDefault(slot);
                slots[slot] = before + 1;
                // Counts links per slot: the second link from slot True to a Hit adds "/True1:Hit"
                // to the path of this node. TryAdd keeps the path of the first way.
                Path.TryAdd(next, $"{Path[item]}/{slot}{before}:{next.EntryName}");
                bool isSpellsEnd = entry == "SpellAnimation" && slot == "@output";
                if (isSpellsEnd) AncAnyAnim++;
                // The |= calls Visit even if isShown is already true. With || the branches after
                // the first hit would never be checked.
                isShown |= Visit(next, new(
                    way.IsTargeted || Targeting.Contains(entry),
                    (way.IsInBranch || IsSplitting(item) && slot is "True" or "False") && !Converged.Contains(next),
                    way.IsInSpell || entry == "SpellAnimation" && !isSpellsEnd));
                if (isSpellsEnd) AncAnyAnim--;
            }
            // Must follow the loop, as an animation or DispenseDamage further down settles the
            // matter. With no animation in the whole skill, P1 speaks instead.
            if (Damage.Contains(entry) && !way.IsInSpell && !isShown && !NoAnim && !IsOn(item, "Immediate"))
            {
                // If there is no PlayerAnimation above but an AnimationHitbox or an ended spell
                // animation, neither hint is given.
                if (AncPlayerCount > 0)
                    Add(item, "D2", "Number won't sync to the hit",
                        "Probably won't sync: a Player Animation already started before this Damage, so put the Damage before it.");
                else if (AncAnyAnim == 0)
                    Add(item, "D1", "Number won't land on a hit",
                        "Probably shows its number when the animation ends rather than on a hit, so put a Player Animation after it or " +
                        "turn on Immediate.");
            }
            Play(item, played, -1);
            return isShown || Plays.Contains(entry) || entry is "SpellAnimation" or "DispenseDamage";
        }

        /// <summary>Counts an animation while what follows it is looked at.</summary>
        void Play(Node item, string[] names, int by)
        {
            // Visit must pass the same names with 1 and then -1, so that each count returns to
            // what it was before the node.
            if (item.EntryName == "PlayerAnimation") AncPlayerCount += by;
            if (Plays.Contains(item.EntryName)) AncAnyAnim += by;
            foreach (string name in names) AncPlayer[name] = AncPlayer.GetValueOrDefault(name) + by;
        }

        void CheckTargets(Node item, Way way)
        {
            string entry = item.EntryName;
            bool hasTarget = Damage.Contains(entry) || entry is "Aura" or "Particle";
            // Only under an Index header, and only until a targeting node stands above.
            if (PlayerRoot && !way.IsTargeted && hasTarget && Text(item, "Target") is "Hostile" or "Friendly")
                Add(item, "T1", "Uses your selected target",
                    "Probably uses whatever the player has selected, and if nothing fits the skill stops here.");
            // IsTargeted speaks of the nodes above, not of this one, so the first targeting node
            // on a way is the one that gets T2.
            if (!way.IsTargeted && Targeting.Contains(entry) && Text(item, "Mode") is "Add" or "Subtract")
            {
                string mode = Text(item, "Mode")!;
                Add(item, "T2", mode == "Add" ? "Nothing to add to" : "Nothing to remove from",
                    $"Probably has no target list yet, so Mode {mode} has nothing to work on; use Clear or put a targeting node " +
                    "before it.");
            }
            if (way.IsInBranch && RoundTrip.Contains(entry))
                Add(item, "I1", "May not wait in a split branch",
                    "Probably fails when the Condition's targets split (some pass, some fail): both branches then run at once and can't " +
                    "wait for the player's game. Fine if the Condition targets Self.");
        }

        void CheckAnimation(Node item)
        {
            string entry = item.EntryName;
            string[] names = KeyAnim.Contains(entry) ? Animations(item) : [];
            if (NoAnim)
            {
                // P1 is given once per run, to the first node that names an animation, or to the
                // first damage that is not Immediate in a skill without DispenseDamage. The return
                // below also spares such skills K1 on every node.
                if (NoAnimReported || names.Length == 0 && (!Damage.Contains(entry) || IsOn(item, "Immediate") || HasDispense)) return;
                NoAnimReported = true;
                Add(item, "P1", "No animation to sync with",
                    "Probably nothing to sync to: this skill has Damage or Key Animation nodes but no Player Animation, so numbers won't " +
                    "land on a hit and Key Animation nodes never fire.");
                return;
            }
            if (names.Length == 0) return;
            // One name that is played anywhere in the skill is enough to avoid K1.
            if (!names.Any(AnimNames.Contains))
                Add(item, "K1", "Never fires", $"Never fires: no Player Animation in this skill is named \"{names[0]}\".");
            else if (!names.Any(name => AncPlayer.GetValueOrDefault(name) > 0)) return;
            else if (StartAnim.Contains(entry))
                Add(item, "K2", "Misses the start of the animation",
                    $"Probably misses the start of \"{names[0]}\" because it comes after the Player Animation that plays it, so move it " +
                    "before.");
            else if (TimedAnim.Contains(entry))
                Add(item, "K2b", "May miss the animation",
                    $"May miss it if its time has passed, because it comes after the Player Animation that plays \"{names[0]}\".");
        }

        void CheckEffects(Node item)
        {
            bool isAura = item.EntryName == "AuraVFX";
            string[] named = [.. Effects.Select(field => Text(item, field)).OfType<string>().Where(static name => name != "").Distinct()];
            // An aura's effect is looked up with a suffix: "Glow" needs "Glow_Appear" in the
            // class's set. Sets ignore case. Each class that lacks something gives one clause, and
            // all clauses go into a single hint.
            var unseen = from it in Seeing
                         let lacks = named.Where(name => !it.Effects.Contains(isAura ? name + "_Appear" : name)).ToList()
                         where lacks.Count > 0
                         select $"{it.Class} has no effect \"{string.Join("\" or \"", lacks)}\"{(isAura ? " for auras" : "")}";
            if (string.Join(", and ", unseen) is { Length: > 0 } why) Add(item, "V1", "Nothing is seen", $"{why}.");
        }

        void CheckRelease(Node item)
        {
            string? mode = Text(item, "ReleaseMode");
            if (mode == "Manual" && !HasRelease)
                Add(item, "R1", "Player stays locked",
                    "Probably leaves the player locked: Manual release needs a Restrict Release node in this skill.");
            else if (mode is null or "AtTime" && Text(item, "Time") == null)
                Add(item, "R2", "Needs a release time",
                    "Will error on the player's game: Release Mode At Time needs a Normalized Time, so set one or pick another Release " +
                    "Mode.");
        }
    }
}
