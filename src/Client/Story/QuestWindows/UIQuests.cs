using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>A list of quests: the player's own, or those that an NPC offers.</summary>
[Window("UI/Quests")]
public sealed class UIQuests : UIWindow
{
    [Required] public Transform contentPanel = null!;
    [Required] public TextLabel windowHeaderText = null!;
    /// <summary>Shown while the list is empty.</summary>
    [Required] public SceneObject nothing = null!;
    [Required] public Template row = null!;

    readonly List<QuestListItem> rows = [];
    IReadOnlyList<int> questIDs = [];
    QuestMode mode;
    Monster? npc;
    bool includeStory = true, includeAdventures = true, hasStarted;

    /// <summary>The open list, also while the page of one of its quests covers it.</summary>
    public static UIQuests? Instance => GameWindows.Find<UIQuests>();

    /// <summary>Shows the quests that an NPC offers, as soon as they are loaded.</summary>
    public static void ShowQuestUI(IReadOnlyList<int> questIDs, Monster? npc) => ShowQuestUI(questIDs, QuestMode.Quest, npc);

    /// <summary>Shows a list of quests as soon as they are loaded; a single quest opens its page at once.</summary>
    public static void ShowQuestUI(IReadOnlyList<int> questIDs, QuestMode mode, Monster? npc = null)
    {
        var talk = Apop.Current;
        Quests.With(questIDs, () =>
        {
            // The player may talk to somebody else before the answer comes, or watch a film.
            if (Apop.Current != talk || Cutscenes.IsPlaying) return;
            if (Visible(questIDs, mode).Take(2).ToArray() is [var only]) UIQuestDetail.Open(only, mode, npc);
            else GameWindows.Open<UIQuests>(talk == null)?.Load(questIDs, mode, npc);
        });
    }

    void Load(IReadOnlyList<int> ids, QuestMode shown, Monster? giver)
    {
        (questIDs, mode, npc) = (ids, shown, giver);
        windowHeaderText.Text = npc == null ? "Quests" : npc.Name + "'s Quests";
        refreshQuestList();
    }

    static IEnumerable<Quest> Visible(IReadOnlyList<int> ids, QuestMode mode) => mode == QuestMode.Log ? PlayerQuestData.Mine.Accepted
        : ids.Distinct().Select(Quests.Get).OfType<Quest>().Where(IsQuestVisible);

    static bool IsQuestVisible(Quest quest) => quest.isQuestAvailable() || quest.ShowsWhileLocked();

    protected override void OnCreated() => Object.Name = "Quests";
    protected override void init() => hasStarted = true;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(Game.Instance!.RefreshQuests, refreshQuestList);
        Hear(Quests.OnQuestUpdated, refreshQuestList);
        if (!hasStarted) return;
        // It comes back from under the page of a quest, and takes its place again.
        refreshQuestList();
        WinAdded.Raise(this);
    }

    void refreshQuestList()
    {
        int used = 0;
        foreach (var quest in Visible(questIDs, mode))
            if (quest.IsMainStoryline ? includeStory : includeAdventures) RowAt(used++)?.setQuestData(quest);
        for (int i = 0; i < rows.Count; i++) rows[i].Object.IsActive = i < used;
        nothing.IsActive = used == 0;
    }

    QuestListItem? RowAt(int index)
    {
        if (index < rows.Count) return rows[index];
        if (row.Instantiate(contentPanel).Get<QuestListItem>() is not { } made) return null;
        made.Pressed.Add(questClicked);
        rows.Add(made);
        return made;
    }

    void questClicked(Quest quest) => UIQuestDetail.Open(quest, mode, npc);

    [Bindable] public void Button_All() => Filter(true, true);
    [Bindable] public void Button_Story() => Filter(true, false);
    [Bindable] public void Button_Adventures() => Filter(false, true);

    void Filter(bool story, bool adventures)
    {
        (includeStory, includeAdventures) = (story, adventures);
        refreshQuestList();
    }
}
