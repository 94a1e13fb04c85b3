using Everglow.Engine.Text;

namespace Everglow.Story;

/// <summary>A reward in numbers.</summary>
public sealed class RewardTextTMP : Component
{
    public enum textRewardType { gold, exp, rep }

    [Required] public TextLabel rewardValue = null!, rewardType = null!;

    public void setData(int amount, textRewardType type, string? faction = "")
    {
        rewardValue.Text = UIQuestDetail.InWords(amount);
        (rewardType.Text, rewardType.Color) = type switch
        {
            textRewardType.gold => ("Gold", new Color(1, 0.8f, 0)),
            textRewardType.exp => ("XP", new Color(0.693327f, 0, 1)),
            _ => ("Rep : " + faction, new Color(0, 1, 0.024f)),
        };
    }
}
