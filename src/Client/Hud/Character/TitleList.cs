using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>The titles that the player has earned, from which he chooses one.</summary>
public sealed class TitleList : Component
{
    public const string noTitleDefault = "No title";

    [Required] public RowList titles = null!;
    [Required] public Button titlesSaveButton = null!;
    [Required] public TextLabel TitleTitle = null!;
    /// <summary>What is known about the selected title.</summary>
    [Required] public SceneObject details = null!;

    /// <summary>The first one is empty, and means no title.</summary>
    List<string> offered = [];

    static string Current => Entity.mainPlayer?.Title ?? "";
    public static string Words(string? title) => string.IsNullOrEmpty(title) ? noTitleDefault : title;

    protected override void OnEnabled()
    {
        Hear(ResponseGetPlayerTitles.OnTitlesReceived, _ => RefreshTitles());
        Hear(ResponseSavePlayerTitle.Saved, RefreshTitles);
        Hear(titles.Pressed, _ => ShowSelected());
        titles.Selected = -1;
        RefreshTitles();
    }

    void RefreshTitles()
    {
        bool isReady = Game.PlayerTitles is { Count: > 0 };
        titlesSaveButton.Interactable = details.IsActive = isReady;
        if (isReady)
        {
            offered = ["", .. Game.PlayerTitles!];
            titles.Show(offered, static (row, title) => row.Get<TitleOption>()!.Show(Words(title), title == Current));
            if (titles.Selected < 0) titles.Selected = Math.Max(0, offered.IndexOf(Current));
            ShowSelected();
        }
        else
            titles.Show([Game.PlayerTitles == null ? "loading..." : "no titles available"],
                static (row, text) => row.Get<TitleOption>()!.Show(text));
    }

    void ShowSelected()
    {
        if (details.IsActive) TitleTitle.Text = Words(offered[titles.Selected]);
    }

    [Bindable] public void SaveSelectedTitle() => PendingRequests.Send(new RequestSavePlayerTitle(offered[titles.Selected]));
}
