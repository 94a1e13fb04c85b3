namespace Everglow.Options;

/// <summary>A control that a controller steps through with left and right.</summary>
public interface IOptionAdjustable
{
    /// <param name="sign">-1 for the previous choice, 1 for the next.</param>
    void Adjust(int sign);
}
