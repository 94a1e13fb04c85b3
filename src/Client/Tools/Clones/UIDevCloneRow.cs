using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.World;

namespace Everglow.Tools;

/// <summary>One clone in the list.</summary>
public sealed class UIDevCloneRow : Component
{
    [Required] public Toggle selectToggle = null!;
    [Required] public Image background = null!;
    [Required] public TextLabel nameText = null!, classText = null!, hpText = null!, statusText = null!;
    public Color rowColor, focusColor, textColor = Color.White, deadColor = new(0.5f, 0.5f, 0.5f);

    int number;

    UIDevClonePanel Panel => Object.GetAbove<UIDevClonePanel>()!;

    public void Fill(DevCloneInfo clone, bool selected, bool focused)
    {
        number = clone.n;
        selectToggle.SetSilently(selected);
        background.Color = focused ? focusColor : rowColor;
        nameText.Text = clone.name ?? "";
        classText.Text = $"{clone.className} R{clone.rank}";
        hpText.Text = $"{clone.hp}/{clone.hpMax}";
        statusText.Text = clone.dead ? "Dead" : StatusOf(clone);
        foreach (var text in (ReadOnlySpan<TextLabel>)[nameText, classText, hpText, statusText])
            text.Color = clone.dead ? deadColor : textColor;
    }

    static string StatusOf(DevCloneInfo clone)
    {
        string slots = string.Join(',', clone.slots ?? []);
        string combat = clone.combat switch
        {
            "skills" => "All skills",
            "slot" => "Slot " + slots,
            "once" => "Once " + slots,
            var other => Util.UppercaseFirst(other),
        };
        string target = clone.target switch
        {
            "mine" => "My target",
            "nearest" => "Nearest enemy",
            "self" => "Itself",
            "clone" => $"Clone {clone.targetN}",
            var other => Util.UppercaseFirst(other),
        };
        return $"{Util.UppercaseFirst(clone.move)} · {combat} · {target}" + (clone.party ? " · Party" : "");
    }

    [Bindable] public void SelectChanged(bool on) => Panel.SetSelected(number, on);
    [Bindable] public void FocusClicked() => Panel.FocusClone(number);
    [Bindable] public void RemoveClicked() => Panel.RemoveClone(number);
}
