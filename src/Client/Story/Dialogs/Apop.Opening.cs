using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

// Opens and closes dialogs.
public sealed partial class Apop
{
    const float apopCooldown = 0.4f;

    [PerVisit] static float closedAt = float.NegativeInfinity;

    /// <summary>The open one, or null.</summary>
    public static Apop? Current => Game.currentApop.OrNull() as Apop;
    /// <summary>Whether a popup is open, hidden or not.</summary>
    public static bool IsActive => Current != null;
    /// <summary>Whether an answer has just closed a dialog. Its press must not open the next one.</summary>
    public static bool IsCoolingDown => Host.Current.Clock.Now - closedAt is >= 0 and < apopCooldown;

    /// <summary>Lets the next dialog open at once, because no press of the player opens it.</summary>
    public static void ResetCooldown() => closedAt = float.NegativeInfinity;

    /// <summary>Opens a dialog in place of another one, or does what it says if it has a single action.</summary>
    public static void LoadApop(ApopData apopdata, Monster? npc)
    {
        if (Entity.mainPlayer is { currentState: Entity.State.Dead }) return;          // his death would have ended it
        if (apopdata.IsSingleAction) DoSingleAction(apopdata, npc);
        else if (Landmarks.WindowArea is { } area)
        {
            Curtain.Draw(blends: true);
            GameWindows.CloseAll(true);
            Current?.Object.DestroyNow();
            var made = Templates.Make("UI/ApopScreen", area.Transform)?.Get<Apop>();
            Show(made, apopdata, npc);
            if (made.IsAlive()) CutsceneScreen.PutBehind(made);
        }
    }

    /// <summary>Opens a dialog that belongs to a place instead of a person, as soon as it is known.</summary>
    public static void Open(int apopID)
    {
        if (ApopData.GetApopData(apopID) is { } known) LoadApop(known, null);
        else OpenNewest(apopID);
    }

    /// <summary>Opens it as the server knows it now. Somebody who talks by then is not interrupted.</summary>
    public static void OpenNewest(int apopID) => Ask(apopID, static () => !IsActive, static dialog => LoadApop(dialog, null));

    static void Ask(int apopID, Func<bool> isWanted, Action<ApopData> open) => PendingRequests.Send(new RequestGetApop(apopID), answer =>
    {
        if (!isWanted()) return;
        if (ApopData.GetApopData(apopID) is { } dialog) open(dialog);
        else if (answer == null) PendingRequests.Unanswered.Raise(PendingRequests.TryAgain);
    });

    /// <summary>Opens another dialog in place of the present one, as soon as it is known.</summary>
    public static void LoadApopFromApop(int apopID)
    {
        if (Current is not { } open) return;
        if (ApopData.GetApopData(apopID) is { } known) Change(known);
        else Ask(apopID, () => open.IsAlive(), Change);           // the player may have left the talk by then

        void Change(ApopData dialog)
        {
            if (dialog.IsSingleAction) DoSingleAction(dialog, null);
            else Show(open, dialog, null);
        }
    }

    static void DoSingleAction(ApopData dialog, Monster? npc)
    {
        if (dialog.FirstButton is { } button && button.IsAvailable(npc?.ID ?? 0)) button.Execute(npc);
    }

    static void Show(Apop? popup, ApopData dialog, Monster? npc)
    {
        if (popup == null) return;
        try
        {
            popup.InitData(dialog, npc);
            // Nobody could answer, or leave.
            if (popup.IsAlive() && popup.Panels().Count == 0) throw new InvalidDataException($"dialog {dialog.ID} shows nothing");
        }
        catch (Exception error)
        {
            Log.Error($"a dialog does not open: {error}");
            popup.Object.DestroyNow();
            Game.ShowError(error);
        }
    }

    /// <summary>Closes all panels of the open dialog.</summary>
    public static void CloseAllApopPanels()
    {
        foreach (var panel in Current?.Panels() ?? []) panel.CloseThis();
    }

    /// <summary>Ends the talk after an answer.</summary>
    public static void Close()
    {
        closedAt = Host.Current.Clock.Now;
        GameWindows.CloseAll();
    }
}
