/*
 * Runs one burst of coins on a sheet of its own and destroys that sheet when the last coin is in.
 * Play sets up the sheet and Begin makes the coins with their directions and leaving times. In
 * each frame a coin is either in Rise, where it shoots out and slows down, or in Fly, where it
 * curves to the purse. All coins share the burst's clock until they leave, then each counts its
 * own flight.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Throws coins into the air, from where they fly to a purse.</summary>
public sealed class UICoinBurst : Component
{
    public Vector2 burstSpeed = new(250, 1800);
    public float drag = 7, settleTime = 0.45f, stagger = 0.04f, flyTime = 0.45f, arc = 0.15f, frameRate = 14, arriveScale = 0.6f;

    sealed class Coin(Image image)
    {
        public readonly Image Image = image;
        public Vector2 At, Speed, FlyFrom;
        /// <summary>
        /// A negative FlyClock means that the coin has not left for the purse yet.
        /// </summary>
        public float LeaveAt, FlyClock = -1, FrameOffset, Side;
        public bool IsDone;
    }

    readonly List<Coin> coins = [];
    Sprite[] frames = [];
    UiRect? target;
    Action? onCoinArrived, onFinished;
    float clock;

    /// <param name="layer">What the coins fly over.</param>
    /// <param name="fromWorld">Where they come from.</param>
    /// <param name="target">Where they fly to.</param>
    /// <param name="count">How many there are.</param>
    /// <param name="frames">A turning coin.</param>
    /// <param name="size">The size of a coin.</param>
    /// <param name="onCoinArrived">Called for each coin.</param>
    /// <param name="onFinished">Called once, also when the burst is destroyed before its end.</param>
    public static void Play(UiRect layer, Vector2 fromWorld, UiRect? target, int count, Sprite[] frames, float size,
        Action onCoinArrived, Action onFinished)
    {
        var burst = Overlay.Sheet("Coin Burst", layer).Object.Add<UICoinBurst>();
        (burst.target, burst.frames, burst.onCoinArrived, burst.onFinished) = (target, frames, onCoinArrived, onFinished);
        // At least one coin flies, so a burst that runs to its end reports an arrival even for a
        // count of 0.
        burst.Begin(burst.Transform.ToLocal(fromWorld), Math.Max(count, 1), size);
    }

    void Begin(Vector2 from, int count, float size)
    {
        float first = Random.Shared.NextSingle() * MathF.Tau;
        for (int i = 0; i < count; i++)
        {
            // Directions are spread evenly around the circle, then shifted by up to 0.25 radians:
            // 8 coins lie about 0.79 apart before the shift.
            var (sin, cos) = MathF.SinCos(first + i * MathF.Tau / count + Random.Shared.NextSingle() * 0.5f - 0.25f);
            var image = Overlay.Picture("Coin", Transform, frames.FirstOrDefault(), size);
            image.Rect.Scale = Vector3.Zero;
            coins.Add(new(image)
            {
                At = from, Speed = new Vector2(cos, sin) * Overlay.Between(burstSpeed), LeaveAt = settleTime + stagger * i,
                FrameOffset = Random.Shared.NextSingle() * 10, Side = i % 2 == 0 ? 1 : -1,
            });
        }
    }

    protected override void OnUpdate()
    {
        clock += Clock.UnscaledDelta;
        // Read anew in each frame, so coins follow a purse that moves. If it is gone they fly to
        // the local origin.
        var purse = target.IsAlive() ? Transform.ToLocal(target.ToWorld(target.Area.Center)) : default;
        bool isOver = true;
        foreach (var coin in coins)
        {
            if (coin.IsDone) continue;
            if (frames.Length > 0) coin.Image.Sprite = frames[(int)((clock + coin.FrameOffset) * frameRate) % frames.Length];
            float scale = coin.FlyClock < 0 ? Rise(coin) : Fly(coin, purse);
            coin.Image.Rect.Position = new(coin.At, 0);
            coin.Image.Rect.Scale = new(scale, scale, 1);
            isOver &= coin.IsDone;
        }
        if (isOver) Object.Destroy();
    }

    float Rise(Coin coin)
    {
        // The exponential slows a coin by the same factor per second at any frame rate.
        coin.Speed *= MathF.Exp(-drag * Clock.UnscaledDelta);
        coin.At += coin.Speed * Clock.UnscaledDelta;
        if (clock >= coin.LeaveAt) (coin.FlyClock, coin.FlyFrom) = (0, coin.At);
        float share = Num.Clamp01(clock / 0.18f);
        // Pops up to 1.2 times its size after 0.126 seconds and is back at 1 after 0.18.
        return share < 0.7f ? 1.2f * share / 0.7f : 1.2f - 0.2f * (share - 0.7f) / 0.3f;
    }

    float Fly(Coin coin, Vector2 purse)
    {
        coin.FlyClock += Clock.UnscaledDelta;
        float share = Num.Clamp01(coin.FlyClock / MathF.Max(flyTime, 0.01f)), way = share * share;
        var whole = purse - coin.FlyFrom;
        // The sideways part is zero at both ends, so the arc does not miss the purse. A way of 400
        // with an arc of 0.15 bulges by 60, to alternating sides.
        coin.At = coin.FlyFrom + whole * way + new Vector2(-whole.Y, whole.X) * (arc * coin.Side * MathF.Sin(MathF.PI * share));
        if (share >= 1)
        {
            coin.IsDone = true;
            coin.Image.Color = Color.Clear;
            onCoinArrived?.Invoke();
        }
        return 1 + (arriveScale - 1) * way;
    }

    /// <summary>
    /// Both a finished burst and one cut short end here; coins still under way then do not report
    /// an arrival.
    /// </summary>
    protected override void OnDestroyed() => onFinished?.Invoke();
}
