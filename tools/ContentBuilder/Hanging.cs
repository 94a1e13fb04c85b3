using System.Numerics;

namespace Everglow.ContentBuilder;

/// <summary>Lets hair and capes swing after the body, and never through the ground.</summary>
static class Hanging
{
    const float Gravity = 16000, Damping = 0.4f, Steps = 8;
    const float Leaning = 0.85f, Bent = 0.4f;   // how much of its parent's turn it takes over: it lies on a bowed back and hangs free behind an arched one
    const float Weight = 0.6f;          // how much a jerk of the body moves it
    const float Wind = 0.00002f;        // degrees for each pixel a second and each pixel of its length
    const float Furthest = 0.07f, Inwards = 6;  // degrees from where it would rest for each pixel of its length, and into the body
    const float Calm = 0.3f;            // the last part of a move, in which it comes to rest
    const float Shortest = 0.35f, Under = 30;

    /// <summary>Places a hanging bone in every frame of a move.</summary>
    /// <param name="index">Where each frame has it.</param>
    /// <param name="added">What the poses turn it by, on top of its own swing.</param>
    public static void Swing(Bone bone, Placed[][] frames, int index, float[] added, float seconds, bool loops, float speed)
    {
        int last = frames.Length - 1;
        float[] body = [.. frames.Select((frame, i) => frame[index].Turn - added[i])];
        var tied = frames.Select((frame, i) => frame[index].At + Turned(bone.Tied - bone.At, body[i])).ToArray();
        float wind = -speed * Wind * bone.Hangs, furthest = Furthest * bone.Hangs, turn = Rest(0), pace = 0;
        // A loop is run until it meets itself.
        for (int round = loops ? 5 : 1; round > 0; round--)
            for (int i = loops ? 1 : 0; i <= last; i++)
            {
                var pull = (Tied(i + 1) - 2 * Tied(i) + Tied(i - 1)) / (seconds * seconds);
                for (int step = 0; step < Steps && i > 0; step++)
                {
                    float share = (step + 1) / Steps, rest = float.Lerp(Rest(i - 1), Rest(i), share), angle = turn * MathF.PI / 180, rate = MathF.Sqrt(Gravity / bone.Hangs);
                    float gain = -(turn - rest) * rate * rate - 2 * Damping * rate * pace - (pull.X * MathF.Cos(angle) + pull.Y * MathF.Sin(angle)) / bone.Hangs * 180 / MathF.PI * Weight;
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
            // On somebody who lies it lies too; what else would go into the ground rests on it in folds.
            for (float most = float.Lerp(angle, body[frame] + Under, Math.Clamp((body[frame] - 30) / 40, 0, 1)); Deep(angle) > tied[frame].Y && angle < most; angle += 0.25f) ;
            float length = bone.Tied == bone.At && Deep(angle) > 1 ? Math.Clamp(tied[frame].Y / Deep(angle), Shortest, 1) : 1;
            frames[frame][index] = new(tied[frame] - Turned(bone.Tied - bone.At, angle), angle, length);
        }

        // Of its lower corner at the back.
        float Deep(float angle) => MathF.Cos(angle * MathF.PI / 180) * bone.Hangs + MathF.Abs(MathF.Sin(angle * MathF.PI / 180)) * bone.Wide;
    }

    static Vector2 Turned(Vector2 it, float degrees) => Vector2.Transform(it, Matrix3x2.CreateRotation(degrees * MathF.PI / 180));
}
