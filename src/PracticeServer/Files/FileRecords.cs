/*
 * Describes the JSON of the practice world as immutable records: a root record for each file, and
 * nested ones for what the file holds. The constructor of WorldData reads the roots through a
 * FileReader, throws if the reader has noted faults, and then builds dictionaries from their
 * arrays, so a number or name that occurs twice as a key ends the load with an exception. Records
 * point at one another by number or name, as a spawn does at its map, and the types do not check
 * that the target exists.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Files;

// What stands without a question mark must be there. Steps of attacks and questions are the client's business and stay as they are.

/// <summary>All of "achievements.json".</summary>
sealed record AchievementsFile(string about, Achievement[] achievements);
sealed record Achievement(string id, string name, string description, int type, int mode, string icon, bool steam, bool googlePlay, bool appleStore,
    string steamAchievementId, string googlePlayAchievementId, string appleStoreAchievementId, string mask, int index, Feat when, int target);
/// <summary>
/// Each condition may be absent, so the type also accepts a feat without any. The monster stays raw
/// JSON; whoever reads it has to look at the type of the token first.
/// </summary>
sealed record Feat(int? quest, JToken? monster, int? placed, string? trial, int? seconds, int? party, int[]? spots);

/// <summary>All of "chat.json".</summary>
sealed record ChatFile(string about, string motd, Companion[] companions, Dictionary<string, Act[]> acts, Moment[] moments, Emote[] emotes, Command[] commands);
/// <summary>
/// The members for hair and colours have the same names as in Being, but here they are required,
/// while a being may lack them.
/// </summary>
sealed record Companion(int uid, string Name, string strGender, int intLevel, int classItem, int HairID, int SkinColor, int HairColor, int EyeColor, int BaseColor,
    int TrimColor, int AccessoryColor, Dictionary<string, int> equips, string title, Stand stand, string voice, string[] greet, string[] idle, Answer[] answers,
    string[] fight, string[] fallback, string[] greetForest);
sealed record Stand(string map, string Frame, float x, float y);
/// <summary>
/// The @ only lets a C# keyword serve as a name; the member itself is called "do".
/// </summary>
sealed record Answer(string[] words, string[] say, string? @do);
/// <summary>
/// No member is required, so an act sets just what it needs. Null means that nothing was given,
/// which is not the same as 0 or false: a pvpTeam of 0 is still a given team.
/// </summary>
sealed record Act(string? emotea, int? waitMs, JToken? walk, string? pa, string? pi, string? when, string? say, string[]? area, string[]? cell, int? afterMs,
    JToken? fight, int? forMs, int? pvpTeam, float? power, float? stopAtHealth, bool? withParty, string? addFriend);
sealed record Moment(string when, string who, int? afterMs, Act[] @do);
sealed record Emote(string slashCommand, string animationState, bool loopForever, int loops);
sealed record Command(string name, string desc, int access, string cat, string[] aliases, bool submit, CommandWord[] prms, bool tgt);
sealed record CommandWord(string name, string desc, bool req, bool var, string src, string type, bool quote);

/// <summary>All of "classes.json".</summary>
sealed record ClassesFile(string about, Dictionary<string, string> defaultclasses, Beginning start, HeroLevel[] levels, HeroClass[] classes);
/// <summary>
/// WorldData keeps this as Start. It is not only read for new heroes: the bank compares BankSlots
/// with what a hero has stored at every attempt to store more.
/// </summary>
sealed record Beginning(string map, string Frame, string Pad, int Level, int Gold, int Coins, int Dust, int UpgradeDays, int BagSlots, int BankSlots, int HouseSlots,
    int[] classItems, Dictionary<string, int> items, int[] equipped, int quickslot);
/// <summary>
/// WorldData.Level takes the first entry with the wanted number and throws if there is none, so the
/// levels need no order but must have no gaps. Of two entries with the same Level, the later one is
/// ignored there.
/// </summary>
sealed record HeroLevel(int Level, int HP, int blow, int ExpToLevel);
/// <summary>
/// WorldData indexes classes by item, not by classID, so two classes cannot share an item.
/// </summary>
sealed record HeroClass(int classID, int item, string Name, string main, string overview, Resource resource, Dictionary<string, SkillRules> skills, Passive[] passives,
    string[] particleList, Skill[]? spare);
sealed record Resource(int MaxRP, int RP, float perSecond, int ResourceColor, int Threshold, int ThresholdColor);
/// <summary>
/// Only the steps for press are required. The other phases are null when absent, not empty, so
/// check them before a loop.
/// </summary>
sealed record SkillRules(Skill skill, SkillStep[] press, SkillStep[]? release, SkillStep[]? tick, SkillStep[]? again, SkillStep[]? end);
sealed record Skill(int id, int act, string nam, string icon, string desc, float autoHRange, float autoVRange, bool autoHoldAtRange, int regMana, int charges, int cd,
    bool cdFlat);
/// <summary>
/// Nothing here forces a step to have exactly one of the three members; it can hold several, or
/// none.
/// </summary>
sealed record SkillStep(Question? igai, Attack? Attack, Hit? hit);
sealed record Question(JObject Response, int ReturnType, bool HoldMove);
/// <summary>
/// Nodes stay raw, so a misspelt key in one of them still fits this record. Known.Steps lists the
/// keys that each kind of step needs.
/// </summary>
sealed record Attack(int StatusCode, bool Wait, JObject[] Nodes);
/// <summary>
/// Only who is required. A hit may bring nothing but an aura, so a missing power must not be read
/// as a given number.
/// </summary>
sealed record Hit(float? power, string who, Aura? aura, float? powerFar, float? heal, Pickup? pickup, bool? forget, float? powerHeld, int? everyMs, int? times);
sealed record Aura(string nam, int? status, int totalMs, string icon, float? healPerSecond, float? speed);
sealed record Pickup(float heal, string[] Auras);
sealed record Passive(int id, string nam, string desc, string icon, int rank);

/// <summary>All of "cutscenes.json".</summary>
sealed record CutscenesFile(string about, Dictionary<string, Cutscene> cutscenes, Dictionary<string, string> pictures, Dictionary<string, string> soundtracks);
/// <summary>
/// The counts are stored beside the frames and not derived from them, so a change of the frames
/// leaves them as they were. The rows of frames may differ in length.
/// </summary>
sealed record Cutscene(string ID, string cutsceneName, string cutsceneDescription, int idCount, int boxCount, int trackCount, int sfxCount, JToken[] completeActions,
    string[][] frames);

/// <summary>All of "dialogs.json".</summary>
sealed record DialogsFile(string about, Dictionary<string, Dialog> dialogs, WorldMap world);
sealed record Dialog(int ID, string name, int[] startingPanels, Speaker[] actors, Panel[] panels, int nextElementId, bool? IsSingleAction, int? freezeClient,
    string? bgImage, float? bgImageScale);
sealed record Speaker(int npcid, string name, string subtitle, float scale);
sealed record Panel(int PID, int panelPosition, DialogElement[] elements, int? autoButton);
/// <summary>
/// One record serves all types of elements, which is why only ID and type are required.
/// Known.Lengths limits several of the texts: 150 characters for text, 38 for label and 90 for
/// lockedMsg.
/// </summary>
sealed record DialogElement(int ID, string type, string? text, Requirement[]? requirements, string? color, int? action, string? label, int[]? targets, int? intMin,
    string? lockedLabel, int? lockedMode, string? lockedMsg, bool? staffed, string? sfxString, string? subtitle, bool? hideLead, string? changeNameplate,
    bool? addNameplate, string? link, float? scale, int? intMax, string? strData, string? changeBoxColor, string? nameplateBoxColor, string? nameplateTextColor,
    string? changeSubtitle);
/// <summary>
/// Type decides which member holds the reference. By Known.Requirements, HasItem reads ItemID, QOC
/// reads QOID and ClRank reads ID. Dialog elements, spawns and the unlocks of shops share this
/// record, so a change here touches three files.
/// </summary>
sealed record Requirement(string Type, int? ID, int? ItemID, int? Qty, JToken? Operator, int? QOID, string? Val, bool? Flag, int? Index, int? Rank, int? Level,
    string? FailMessage, int? QuestID);
sealed record WorldMap(int MapDataID, MapScreen[] MapScreens, MapPanel[] MapPanels, StoryGuide[] StoryGuides);
sealed record MapScreen(int MapDescription, string backgroundImage, float backgroundScale, MapButton[] mapButtons);
sealed record MapButton(int ID, int xpos, int ypos, string activeName, string lockedName, string completeName, int Action, int MapPanelIndex, string? commandString);
sealed record MapPanel(string activeName, string lockedName, string completeName, string activeDescription, string lockedDescription, string completeDescription,
    bool progressBar, bool reqTargetIsNode, int reqTarget, JToken[] mapListButtons);
sealed record StoryGuide(int GuideDescription, MapCard[] mapCards);
sealed record MapCard(int ID, string activeName, string lockedName, string completeName, string levelDetails, string storyImage, float storyImageScale, int Action,
    int MapPanelIndex);

/// <summary>All of "forge.json".</summary>
sealed record ForgeFile(string about, Dictionary<string, string> families, Dictionary<string, string[]> steps, Dictionary<string, ForgeNode[]> headers,
    Dictionary<string, ForgeNode[]> helpers, Dictionary<string, ForgeNode[]> conditionals, Dictionary<string, ForgeNode[]> activators, JObject guides);
/// <summary>
/// Headers, helpers, conditionals and activators all use this record, so what only some of them
/// have must stay optional.
/// </summary>
sealed record ForgeNode(string Name, int ComponentType, string? Family, string Description, string? Color, int? ReturnType, string[]? Options);

/// <summary>All of "gems.json".</summary>
sealed record GemsFile(string about, Gem[] gems);
/// <summary>
/// Not the Gem of Everglow.PracticeServer, which is one that a player owns. PatternID stands
/// outside the pattern, so a GemPattern alone does not tell its number; WorldData.Gems uses it as
/// the key.
/// </summary>
sealed record Gem(int PatternID, GemPattern pattern);
/// <summary>
/// Gems.Make hands out the loaded pattern itself, so all gems made from it share one object. Change
/// a gem by giving it a copy made using "with" and a new array of Traits; writing into the old
/// array would change the other gems too.
/// </summary>
sealed record GemPattern(string Name, int Level, int Quality, int EquipSpot, int STR, int END, int DEX, int INT, int WIS, int LUK, float? Wild, int? Base, int Power,
    int Dust, bool IsDefault, int Upgrade, int MaxUpgrade, int UpgradeDust, int UpgradeGold, int RerollDust, int MaxSlots, int SlotsUsed, Trait[] Traits,
    GemStats? NextStats, GemStats? MaxStats);
/// <summary>
/// ID and Cost are copied from the item that the trait was bought as. A gem with MaxSlots 5 and
/// SlotsUsed 3 takes a trait of cost 2 but not one of cost 3, and removing the trait frees the Cost
/// stored here.
/// </summary>
sealed record Trait(int ID, string Name, int Cost, string Desc, int Lvl);
sealed record GemStats(int STR, int END, int DEX, int INT, int WIS, int LUK);

/// <summary>All of "items.json".</summary>
sealed record ItemsFile(string about, Archive[] archives, Item[] items);
/// <summary>
/// Other records carry only the ID. WorldData.WithArchives replaces it by the whole record, but
/// only under the keys that it lists, and an unknown ID becomes null there.
/// </summary>
sealed record Archive(int ID, string Name, string Filename, int VersionContent, int VersionStage, int VersionLive);
/// <summary>
/// WorldData.ItemRecord removes use and gives before the client sees the item. PatternID must exist
/// among the gems; a wrong one is not found at load but throws when the item's record is first
/// built.
/// </summary>
sealed record Item(int ID, string Name, string Description, int ItemType, int EquipSpot, string Icon, int Level, int StackSize, int Cost, int Rarity, int Element,
    int? Bundle, string? PrefabName, int? MobileCompatibility, int? DPS, float? DamageRange, int? PatternID, int[]? ReqQuests, string? strReqQuests, bool? Coins,
    bool? UpgradeOnly, int? ClassParticleBundle, string? Meta, ItemUse? use, Boosts? boostValues, bool? HouseInventory, bool? House, int[]? gives, int? TokID,
    int? TokQty);
sealed record ItemUse(int? heal, int cd, JObject[] Nodes);
sealed record Boosts(float? exp, float? gold);

/// <summary>All of "monsters.json".</summary>
sealed record MonstersFile(string about, Monster[] monsters, Being[] people, Being[] things, Spawn[] spawns);
/// <summary>
/// Wraps a Being with what only monsters need, while people and things are plain beings. WorldData
/// puts all three into one dictionary, so their numbers must differ across the three lists.
/// </summary>
sealed record Monster(Being record, Painting art, Wander wander, int exp, int[] gold, int classPoints, int respawnMs, MonsterAttack[] attacks, Drop[] drops, bool? boss);
sealed record Being(int MonID, string strMonName, string strSubtitle, string strLinkage, int? Bundle, int Level, int intHPMax, int wDPS, int? intRPMax, int? intRP,
    int? intRPColor, int intState, int bRed, string sRace, string strElement, string strBehave, float Scale, int reactionType, int apopID, int SpawnCount, bool? NoTurn,
    bool? NoMove, bool? DisableHitFlash, string? Gender, int? HairID, string? HairName, int? HairBundle, int? SkinColor, int? HairColor, int? EyeColor, int? BaseColor,
    int? TrimColor, int? AccessoryColor, Dictionary<string, int>? equippedItems, Drop[]? drops, HealNear? healNear);
sealed record Painting(string rig, Dictionary<string, string>? colours);
sealed record Wander(float radius, int[] pauseMs, float speed);
sealed record MonsterAttack(string nam, int everyMs, float hrange, float vrange, MonsterStep[] steps);
sealed record MonsterStep(Attack? Attack, Hit? hit, Projectiles? projectiles, string? when, JObject? MonReq, int? afterMs, int? spots);
sealed record Projectiles(int count, int spread);
/// <summary>
/// ID and PatternID are both optional, so code that hands out a drop must look at which one is set.
/// </summary>
sealed record Drop(int? ID, float rate, int? qty, int? PatternID);
sealed record HealNear(float radius, float perSecond);
/// <summary>
/// The order in the file matters: WorldData.Home sends players to the first spawn with the wanted
/// MonID, and throws if that person has none.
/// </summary>
sealed record Spawn(string map, string strFrame, int MonMapID, int MonID, float x, float y, int direction, Requirement[]? NPCRequirementData, int? Level,
    int? reactionType, string? note, int? intHPMax);

/// <summary>All of "places.json".</summary>
sealed record PlacesFile(string about, Map[] maps, Dictionary<string, string> aliases, Soundtrack[] soundtracks);
/// <summary>
/// Names are compared without regard to case, so "Town" and "town" count as duplicates and stop the
/// load. An alias of the form "town/Inn@Left" is split into map "town", cell "Inn" and pad "Left".
/// </summary>
sealed record Map(string name, string DisplayName, int areaId, int intType, int Bundle, string PrefabName, int SoundtrackID, Dictionary<string, Cell> cells);
/// <summary>
/// WorldData.Find falls back to the cell "Enter" when it does not know the requested one, and to
/// the pad "Spawn" when none is named. A pad that is named but unknown is passed on as it is.
/// </summary>
sealed record Cell(Dictionary<string, float[]> pads, string[] exits);
sealed record Soundtrack(int SoundtrackID, string Name, string PrefabName, bool SafeToStream, string Artist, string SongName, string Album, string Tag, int Bundle);

/// <summary>All of "quests.json".</summary>
sealed record QuestsFile(string about, Quest[] quests, Dictionary<string, Machine> machines);
sealed record Quest(int QuestID, string Name, string Desc, string EndText, int Level, int Gold, int Exp, int Rep, int Class, string FactionName, int RequiredCP,
    string ClassName, bool Once, int ResetType, int RequiredRep, int FactionID, int UpgradeOnly, int prevQuest, Objective[] turnin, Dictionary<string, Reward[]> Rewards,
    int RewardCount, int MapID, int NPCID, string MapName, string Frame, string Pad, int StorylineID, bool AutoTurnIn, int DialogID, int SagaStartDialogID,
    StorylineData? storylineData, string NPCName, string NPCSubtitle, string TeleportToPad, int TurnInMapID, string TurnInMapName, int TurnInNPCID, string TurnInNPCName,
    string TurnInNPCSubtitle, string TurnInFrame, string TurnInPad, int ApopID, int TurnInType, int QuestType, bool AutoRepeat, bool HideSpeechArrow, int IndexType,
    int NotificationType);
/// <summary>
/// QOID is the number that the requirements QOC and QNO refer to.
/// </summary>
sealed record Objective(int ItemID, int Quantity, string Name, int QOID, int QOType, string RefIDs);
sealed record Reward(int ID, int Quantity, float Rate, bool Hidden);
/// <summary>
/// FirstQuestID is stored on its own, so keep it in step when QuestIDs changes.
/// </summary>
sealed record StorylineData(int ID, string Name, bool MainStoryline, int[] QuestIDs, int FirstQuestID);
sealed record Machine(string map, string Frame, int[]? gives, int? onQuest, int? againMs);

/// <summary>All of "shops.json".</summary>
sealed record ShopsFile(string about, Shop[] shops, HairShop[] hairShops);
sealed record Shop(int shopID, string Name, bool staffOnly, bool upgradeOnly, bool houseShop, bool mergeShop, string Location, Offer[] items, int[] lockedItems,
    Dictionary<string, Requirement> unlocks, Dictionary<string, int> gemPreviews);
/// <summary>
/// ID is the number of the item for sale, by which Gems finds the gem or trait; ShopItemID is a
/// separate number.
/// </summary>
sealed record Offer(int ShopItemID, int ID, int Cost, int QuantityRemain, string? RequireText, int? TokID, int? TokQty, string? TokName, Price[]? turnins);
sealed record Price(int ItemID, int quantity, string Name);
/// <summary>
/// The shop with number 1 must exist, because WorldData.Hair takes the styles for new heroes from
/// it. Its absence shows only when they are first asked for.
/// </summary>
sealed record HairShop(int HairShopID, Hair[] hair);
sealed record Hair(int HairID, string sFile, string sName, string sGen, int bundle);

/// <summary>All of "tasks.json".</summary>
sealed record TasksFile(int RewardItemID, DailyTask[] tasks);
/// <summary>
/// CurrentQty and Completed cannot be set after the record is made, so progress needs a copy or a
/// place of its own.
/// </summary>
sealed record DailyTask(int TaskID, string Name, string Description, int TaskType, int TimeType, string TargetIDs, string[] TargetNames, int TargetQty, int CurrentQty,
    bool Completed, int RewardAmount, int RewardGold, int RewardExp, bool Seasonal);
