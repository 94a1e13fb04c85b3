using System.Numerics;

namespace Everglow.ContentBuilder;

/// <summary>Simulates how hair and capes swing with the body, without going through the ground.</summary>
static class Hanging
{
    const float Gravity = 16000, Damping = 0.4f, Steps = 8;
    // How far it follows the rotation of its parent: it lies on a back that leans forwards, and hangs free from one that leans backwards.
    const float Leaning = 0.85f, Bent = 0.4f;
    const float Weight = 0.6f;          // how strongly sudden movements of the body affect it
    const float Wind = 0.00002f;        // degrees per pixel of its length, for each pixel per second of speed
    // Limits in degrees: from its rest position, for each pixel of its length; and into the body.
    const float Furthest = 0.07f, Inwards = 6;
    const float Calm = 0.3f;            // the last share of a move, in which it returns to its rest position
    const float Shortest = 0.35f, Under = 30;

    /// <summary>Positions a hanging bone in every frame of a move.</summary>
    /// <param name="index">The bone's index in each frame.</param>
    /// <param name="added">Rotation that the poses add to the simulated one, for each frame.</param>
    public static void Swing(Bone bone, Placed[][] frames, int index, float[] added, float seconds, bool loops, float speed)
    {
        int last = frames.Length - 1;
        float[] body = [.. frames.Select((frame, i) => frame[index].Turn - added[i])];
        var tied = frames.Select((frame, i) => frame[index].At + Turned(bone.Tied - bone.At, body[i])).ToArray();
        float wind = -speed * Wind * bone.Hangs, furthest = Furthest * bone.Hangs, turn = Rest(0), pace = 0;
        // A loop is simulated several times, until its end matches its start.
        for (int round = loops ? 5 : 1; round > 0; round--)
            for (int i = loops ? 1 : 0; i <= last; i++)
            {
                var pull = (Tied(i + 1) - 2 * Tied(i) + Tied(i - 1)) / (seconds * seconds);
                for (int step = 0; step < Steps && i > 0; step++)
                {
                    float share = (step + 1) / Steps, rest = float.Lerp(Rest(i - 1), Rest(i), share), angle = turn * MathF.PI / 180,
                        rate = MathF.Sqrt(Gravity / bone.Hangs);
                    float gain = -(turn - rest) * rate * rate - 2 * Damping * rate * pace
                        - (pull.X * MathF.Cos(angle) + pull.Y * MathF.Sin(angle)) / bone.Hangs * 180 / MathF.PI * Weight;
                    pace += gain * seconds / Steps;
                    turn += pace * seconds / Steps;
                    float within = Math.Clamp(turn, rest - furthest, MathF.Min(rest + furthest, MathF.Max(body[i] + Inwards, rest)));
                    if (within != turn) (turn, pace) = (within, 0);
                }
                if (round == 1) Put(i, loops ? turn : float.Lerp(turn, Rest(i), Math.Clamp(1 - (1 - (float)i / last) / Calm, 0, 1)));
            }
        if (loops) frames[0][index] = frames[last][index];

        float Rest(int frame) => body[frame] * (body[frame] < 0 ? Leaning : Bent) + wind;
        Vector2 Tied(int frame) => loops ? tied[(frame + last) % last] : tied[Math.Clamp(frame, 0, last)];

        void Put(int frame, float angle)
        {
            angle += added[frame];
            // On a lying figure it lies flat too; what would still go through the ground is shortened, like folded cloth.
            for (float most = float.Lerp(angle, body[frame] + Under, Math.Clamp((body[frame] - 30) / 40, 0, 1)); Deep(angle) > tied[frame].Y
                && angle < most; angle += 0.25f) ;
            float length = bone.Tied == bone.At && Deep(angle) > 1 ? Math.Clamp(tied[frame].Y / Deep(angle), Shortest, 1) : 1;
            frames[frame][index] = new(tied[frame] - Turned(bone.Tied - bone.At, angle), angle, length);
        }

        // How far its lower back corner is below the place where it is tied.
        float Deep(float angle) =>
            MathF.Cos(angle * MathF.PI / 180) * bone.Hangs + MathF.Abs(MathF.Sin(angle * MathF.PI / 180)) * bone.Wide;
    }

    static Vector2 Turned(Vector2 it, float degrees) => Vector2.Transform(it, Matrix3x2.CreateRotation(degrees * MathF.PI / 180));
}
