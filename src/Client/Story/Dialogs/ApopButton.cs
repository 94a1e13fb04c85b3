using Everglow.Audio;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>An answer in a panel of a dialog.</summary>
public sealed class ApopButton : Component, IDevHoverInfo
{
    static readonly Color GrayTint = Color.Parse("#828282");

    /// <summary>Shows the player's houses and furniture.</summary>
    public static Action OpenHouseInventory { get; set; } = static () => { };

    [Required] public Button button = null!;
    [Required] public TextLabel label = null!;
    [Required] public ApopButtonIcon icon = null!;
    /// <summary>Its pictures, which turn gray when it is locked that way.</summary>
    public Image[] images = [];

    UIApopListManager? myManager;

    [CodeOnly] public ApopButtonData apopButtonData { get; private set; } = new();

    static Monster? Npc => Apop.Current?.CurrentNPC;
    public bool MeetsRequirements => apopButtonData.IsAvailable(Npc?.ID ?? 0);

    string IDevHoverInfo.DevHoverInfo() => $"Apop ID: {Apop.Current?.apopData?.ID}\nButton ID: {apopButtonData.ID}";

    protected override void OnEnabled()
    {
        Hear(button.Clicked, ClickAction);
        Hear(Entity.myPlayerData.playerInventory.RefreshEquips, ResetLockType);
        if (Game.Instance is { } game) Hear(game.RefreshQuests, ResetLockType);
        if (myManager != null) ResetLockType();
    }

    internal void Show(ApopButtonData data, UIApopListManager panel)
    {
        (apopButtonData, myManager) = (data, panel);
        ResetLockType();
    }

    /// <summary>Shows whether it can be used now. One that hides itself stays away until its panel opens again.</summary>
    public void ResetLockType()
    {
        bool isOpen = MeetsRequirements, isGray = !isOpen && apopButtonData.lockedMode == RequirementLockType.Gray;
        if (apopButtonData.staffed && Entity.mainPlayer?.hasAccess(Access.Insider) != true
            || !isOpen && apopButtonData.lockedMode == RequirementLockType.Hide
            || WindowOf(apopButtonData.action) is { } window && !GameWindows.Works(window))
        {
            Object.IsActive = false;
            return;
        }
        label.Text = (isOpen || string.IsNullOrEmpty(apopButtonData.lockedLabel) ? apopButtonData.label : apopButtonData.lockedLabel) ?? "";
        icon.Show(apopButtonData, !isOpen);
        foreach (var image in images) image.Color = isGray ? GrayTint : Color.White;
    }

    static string? WindowOf(ApopButtonActions action) => action switch
    {
        ApopButtonActions.HairShop => "UI/CharacterCustomizationCanvas",
        ApopButtonActions.OpenHouseInventory => "UI/HouseInventory",
        _ => null,
    };

    public void ClickAction()
    {
        var data = apopButtonData;
        if (!MeetsRequirements)
        {
            UIMessageBox.Show("Whoops!", string.IsNullOrEmpty(data.lockedMsg) ? "Requriements not met." : data.lockedMsg, "SFX_Error");
            return;
        }
        if (!string.IsNullOrEmpty(data.sfxString)) AudioManager.Play(data.sfxString);
        if (data.musicID != -1) Music.Play(data.musicID, delay: 0);
        Act(data);
    }

    void Act(ApopButtonData data)
    {
        switch (data.action)
        {
            // Only dialogs made of pages have a next and a previous one, and only a world map has screens.
            case ApopButtonActions.Next or ApopButtonActions.Prev or ApopButtonActions.Goto or ApopButtonActions.MapScreen
                or ApopButtonActions.OpenApop:
                break;
            // The last panel ends the talk.
            case ApopButtonActions.CloseApop or ApopButtonActions.ClosePanel when Apop.Current is { } talk && myManager != null
                && talk.Panels().Count > 1:
                talk.Close(myManager); break;
            case ApopButtonActions.CloseApop or ApopButtonActions.ClosePanel: Apop.Close(); break;
            case ApopButtonActions.ApopList:
                foreach (int panel in data.targets ?? []) Apop.Current?.SpawnPanel(panel);
                break;
            case ApopButtonActions.Reset: Apop.Current?.Reset(); break;
            case ApopButtonActions.LoadApop: Apop.LoadApopFromApop(data.intMin); break;
            default: Do(data); break;
        }
    }

    /// <summary>Does what needs no panel, also for places of the world map.</summary>
    internal static void Do(ApopButtonData data)
    {
        switch (data.action)
        {
            case ApopButtonActions.HairShop:
                Apop.Close();
                data.Execute(Npc);
                break;
            case ApopButtonActions.Join: Travel(data); break;
            case ApopButtonActions.MoveCell: Walk(data); break;
            case ApopButtonActions.Link: WebPages.Offer(data.link ?? ""); break;
            case ApopButtonActions.MapPanel:
                Apop.Close();
                GameWindows.Open<UIMapManager>();
                break;
            case ApopButtonActions.OpenHouseInventory:
                Apop.Close();
                OpenHouseInventory();
                break;
            case ApopButtonActions.OpenCutscene: Cutscenes.Play(data.intMin, true); break;
            case ApopButtonActions.OpenCinematic: Cutscenes.PlayCinematic(data.intMin); break;
            case ApopButtonActions.StatueGenerate: StatueGenerator.Generate(); break;
            case ApopButtonActions.OpenBank: UIBank.OpenBank(); break;
            default: data.Execute(Npc); break;
        }
    }

    static void Travel(ApopButtonData data)
    {
        Apop.Close();
        if (data.strData?.Split(',') is [var map, var cell, var pad, ..]) Area.moveToArea(map.Trim(), cell.Trim(), pad.Trim());
        else if (!string.IsNullOrEmpty(data.link)) Area.moveToArea(data.link);
    }

    static void Walk(ApopButtonData data)
    {
        Apop.Close();
        string[] place = (data.strData ?? "").Split(',');
        Area.currentArea?.GoToCell(place[0].Trim(), place.Length > 1 ? place[1].Trim() : RespawnBind.DefaultPad);
    }
}
