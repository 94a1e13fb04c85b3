using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>
/// A panel of a dialog: a column of texts, pictures and answers that is as high as its
/// content, and scrolls if the screen has no room for it.
/// </summary>
public sealed class UIApopListManager : Component
{
    /// <summary>Its column among the panels; 2 and above are on the right.</summary>
    public int panelPosition = 1;
    /// <summary>The pointer line is shown only between these two.</summary>
    public SceneObject? leadRangeTop, leadRangeBottom;
    /// <summary>Holds the texts and answers, in a part of the panel that may be higher than the panel.</summary>
    public UiRect? spawnParent, viewport;
    /// <summary>The plate with the name, and its texts.</summary>
    public SceneObject? headerGM;
    public TextLabel? headerText, headerSubtitleText;
    /// <summary>Leads staff to the page where the dialog is written.</summary>
    public WebEditButton? webEdit;
    /// <summary>The space above the first entry, with a name that no speech bubble is tucked under, and without.</summary>
    public float namePlateTopPadding = 48, noNamePlateTopPadding = 14;
    /// <summary>The space below the last one, if all of it is seen; the template's own is for lists that scroll.</summary>
    public float fittedBottomPadding = 28;
    public float minApopListHeight = 350, maxApopListHeight = 1034;
    /// <summary>The space between the panel and the lower edge of the screen.</summary>
    public float bottomScreenPadding = 94;

    const int MostPressed = 8;
    static int pressing;

    readonly List<ApopButton> localButtons = [];
    readonly List<UIApopBubbleObjects> bubbles = [];
    Apop apop = null!;
    int autoButton;
    float authoredBottomPadding, authoredMaskSoftness;

    /// <summary>Its first answer.</summary>
    internal Button? FirstButton => localButtons.Find(static one => one.Object.IsActive)?.button;

    /// <summary>Shows the entries of a panel that concern the player.</summary>
    /// <returns>False if there are none; the panel then goes away.</returns>
    internal bool Fill(Apop popup, ApopPanelData data)
    {
        (apop, panelPosition) = (popup, data.panelPosition);
        autoButton = data.autoButton;
        bool isMain = panelPosition == 1, hasHeader = false;
        int count = 0;
        foreach (var element in data.elements ?? [])
        {
            switch (element)
            {
                case ApopButtonData button: SpawnButton(button); break;
                case ApopBubbleData bubble:
                    if (!SpawnSpeechBubble(bubble)) continue;
                    break;
                case ApopImageData { link: not (null or "") } image: SpawnImage(image); break;
                case ApopHeaderData header when !isMain:
                    ShowHeader(header.text, header.subtitle);
                    hasHeader = true;
                    continue;
                default: continue;
            }
            count++;
        }
        if (count == 0 && !hasHeader)
        {
            Object.DestroyNow();
            return false;
        }
        if (isMain) SpawnMainHeader();
        if (webEdit != null) webEdit.AddParam = $"?ID={apop.apopData?.ID}";
        FitHeader();
        authoredBottomPadding = spawnParent?.Object.Get<VerticalGroup>()?.Padding.W ?? 0;
        authoredMaskSoftness = viewport?.Object.Get<RectMask>()?.Softness.Y ?? 0;
        ApplyContentTopPadding();
        return true;
    }

    /// <summary>Says what is true now, after the player has done something else for a while.</summary>
    internal void Renew()
    {
        foreach (var bubble in bubbles) bubble.Renew();
        ApplyContentTopPadding();
    }

    SceneObject? Make(string template) => Templates.Make(template, spawnParent);

    void SpawnButton(ApopButtonData data)
    {
        if (Make("UI/UIApopList_Button")?.Get<ApopButton>() is not { } made) return;
        made.Show(data, this);
        localButtons.Add(made);
    }

    /// <returns>Whether it is said now.</returns>
    bool SpawnSpeechBubble(ApopBubbleData data)
    {
        if (Make("UI/UIApopList_SpeechBubble 2023")?.Get<UIApopBubbleObjects>() is not { } made) return false;
        made.Show(data, apop.apopData?.Speaker);
        bubbles.Add(made);
        return made.Object.IsActive;
    }

    void SpawnImage(ApopImageData data) =>
        Make("UI/UIApopList_Image")?.Get<UIApopImageGetter>()?.GetImage(data.link, data.scale * UIApopImageGetter.InPanel);

    /// <summary>The main panel bears the speaker's name.</summary>
    void SpawnMainHeader()
    {
        if (apop.apopData?.Speaker is { } speaker && !string.IsNullOrEmpty(speaker.name + speaker.subtitle))
            ShowHeader(speaker.name, speaker.subtitle);
    }

    void ShowHeader(string? name, string? subtitle)
    {
        if (headerGM == null) return;
        headerGM.IsActive = true;
        Write(headerText, name);
        Write(headerSubtitleText, subtitle);
    }

    static void Write(TextLabel? label, string? text)
    {
        if (label == null) return;
        label.Text = StringReplace.Replace(text);
        label.Object.IsActive = label.Text != "";
    }

    /// <summary>Presses the button that panels have which are an answer already.</summary>
    internal void AutoButton()
    {
        // Such a button may open the same panel again.
        if (pressing == MostPressed)
        {
            Log.Error($"dialog {apop.apopData?.ID} answers itself without end");
            return;
        }
        pressing++;
        try
        {
            foreach (var one in localButtons)
                if (one.apopButtonData.ID == autoButton) one.ClickAction();
        }
        finally { pressing--; }
    }

    /// <summary>A long name gets smaller letters.</summary>
    void FitHeader()
    {
        if (headerGM is not { IsActive: true, Transform: UiRect plate }) return;
        Layout.Now(plate);
        plate.Scale = new(MathF.Min(1, (Width - plate.Place.X) / plate.Size.X));
    }

    void ApplyContentTopPadding()
    {
        if (spawnParent?.Object.Get<VerticalGroup>() is not { } column) return;
        column.Padding = column.Padding with
        {
            Z = headerGM is { IsActive: true } && !bubbles.Exists(static one => one.Object.IsActive) ? namePlateTopPadding
                : noNamePlateTopPadding,
        };
        Layout.Now(spawnParent);
        ApplyAutoHeight();
    }

    protected override void OnLateUpdate() => ApplyAutoHeight();

    /// <summary>Fits its height to the content and to the screen.</summary>
    /// <remarks>The layout keeps the size of the content, so this only compares numbers.</remarks>
    void ApplyAutoHeight()
    {
        if (spawnParent == null || viewport == null || spawnParent.Object.Get<VerticalGroup>() is not { } column) return;
        var panel = (UiRect)Transform;
        // The visible part may reach beyond the panel.
        float beyond = viewport.Size.Y - panel.Size.Y, content = spawnParent.Size.Y - column.Padding.W - beyond;
        float cap = MathF.Max(minApopListHeight, MathF.Min(maxApopListHeight, RoomLimitedMaxHeight(panel)));
        bool isTooHigh = content + fittedBottomPadding > cap;
        float bottom = isTooHigh ? authoredBottomPadding : fittedBottomPadding;
        if (column.Padding.W != bottom) column.Padding = column.Padding with { W = bottom };
        if (viewport.Object.Get<RectMask>() is { } mask && mask.Softness.Y != (isTooHigh ? authoredMaskSoftness : 0))
            mask.Softness = new(mask.Softness.X, isTooHigh ? authoredMaskSoftness : 0);
        float height = isTooHigh ? cap : Math.Clamp(content + bottom, minApopListHeight, cap);
        if (MathF.Abs(panel.Size.Y - height) >= 0.5f) panel.SetSize(1, height);
    }

    /// <summary>The space from its upper edge down to the margin of the screen.</summary>
    float RoomLimitedMaxHeight(UiRect panel)
    {
        if (panel.Parent is not UiRect { Parent: UiRect screen } band) return maxApopListHeight;
        float top = screen.ToLocal(band.ToWorld(band.Area.Max)).Y, room = (top - screen.Area.Min.Y - bottomScreenPadding) / band.Scale.Y;
        return room > 0 ? room : maxApopListHeight;
    }

    /// <summary>Where not all panels have room, those of the highest rank are shown.</summary>
    internal int Rank { get; set; }

    internal float Width => ((UiRect)Transform).Size.X;

    /// <summary>Takes it out of the row while another panel needs the room.</summary>
    internal void Fold(bool on)
    {
        var (place, group) = (Object.Get<LayoutElement>() ?? Object.Add<LayoutElement>(),
            Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>());
        if (place.Ignore == on) return;
        (place.Ignore, group.Alpha, group.BlocksPointer, group.Interactable) = (on, on ? 0 : 1, !on, !on);
    }

    internal bool IsClosed { get; private set; }

    public void CloseThis()
    {
        IsClosed = true;
        Object.IsActive = false;
        Object.Destroy();
    }
}
