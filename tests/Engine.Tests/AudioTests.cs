using System.Buffers.Binary;
using System.Numerics;
using Everglow.Engine.Audio;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using NVorbis;

namespace Everglow.Engine.Tests;

public sealed class AudioTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<float> left = [], right = [];

    public AudioTests() => Mixer.Tape = block =>
    {
        for (int i = 0; i < block.Length; i += 2)
        {
            left.Add(block[i]);
            right.Add(block[i + 1]);
        }
    };

    static Sound Ramp(int samples, float from = 0, int rate = Mixer.Rate) =>
        new("ramp", rate, [.. Enumerable.Range(0, samples).Select(i => from + (i + 1) / 10000f)]);

    static Sound Flat(int samples, float value = 0.5f) => new("flat", Mixer.Rate, [.. Enumerable.Repeat(value, samples)]);

    static AudioSource Source(Sound sound) 
    {
        var source = new SceneObject("source").Add<AudioSource>();
        source.Sound = sound;
        return source;
    }

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    [Fact]
    public void Two_sounds_in_a_row_join_without_a_gap()
    {
        var (first, second) = (Source(Ramp(1500)), Source(Ramp(1200, 0.15f)));
        first.PlayAt(500.0 / Mixer.Rate);
        second.PlayAt(2000.0 / Mixer.Rate);
        Frames(5);
        for (int i = 0; i < left.Count; i++)
        {
            float wanted = i is >= 500 and < 3200 ? (i - 499) / 10000f : 0;
            Assert.True(MathF.Abs(wanted - left[i]) < 1e-6f, $"sample {i} is {left[i]} in place of {wanted}");
        }
        Assert.False(second.IsPlaying);
        Assert.Equal(5 * 960, left.Count);
        Assert.Equal(0.1, Mixer.Now, 6);
    }

    static float[] Decode(string path)
    {
        using var reader = new VorbisReader(Library.Open(path + ".ogg")!);
        float[] samples = new float[reader.TotalSamples * reader.Channels];
        for (int at = 0, read; at < samples.Length && (read = reader.ReadSamples(samples, at, samples.Length - at)) > 0; at += read) { }
        return [.. samples.Where((_, i) => i % reader.Channels == 0)];
    }

    [Fact]
    public void Streamed_music_loops_and_continues_with_the_next_clip_without_a_gap()
    {
        const int tail = 9600;
        Library.MountGame();
        var (town, victory) = (Library.Load<Sound>("Sounds/Ambience/town")!, Library.Load<Sound>("Sounds/Music/victory")!);
        float[] first = Decode("Sounds/Ambience/town"), second = Decode("Sounds/Music/victory");
        void Check(string what, float[] wanted)
        {
            left.Clear();
            Frames(20);
            for (int i = 0; i < left.Count; i++)
                Assert.True(MathF.Abs(Math.Clamp(wanted[i], -1, 1) - left[i]) < 1e-6f,
                    $"{what}: sample {i} is {left[i]} in place of {wanted[i]}");
        }
        var (music, next) = (Source(town), Source(victory));
        music.Sample = town.Samples - tail;
        music.Loop = true;
        music.Play();
        Check("loop", [.. first[^tail..], .. first[..20000]]);

        music.Stop();
        Frames(2);
        music.Loop = false;
        music.Sample = town.Samples - tail;
        double now = Mixer.Now;
        music.PlayAt(now);
        next.PlayAt(now + tail / (double)Mixer.Rate);
        Check("queue", [.. first[^tail..], .. second[..20000]]);
    }

    [Fact]
    public void After_the_end_of_the_game_nothing_is_mixed_any_more()
    {
        Source(Flat(9600)).Play();
        Frames(1);
        host.Quit();
        Frames(1);                                      // the frame in which the game ends goes on
        Assert.Equal(960, left.Count);
    }

    [Fact]
    public void A_damaged_sound_is_refused_or_ends_early()
    {
        Library.MountGame();
        byte[] Changed(Action<byte[]> change)
        {
            using var file = Library.Open("Sounds/SFX_Coins.ogg")!;
            byte[] content = new byte[file.Length];
            file.ReadExactly(content);
            change(content);
            return content;
        }
        static Sound Read(byte[] file) => Sound.Read(() => new MemoryStream(file), "coins");
        static int LastPage(byte[] file) => file.AsSpan().LastIndexOf("OggS"u8);

        Assert.Throws<InvalidDataException>(() => Read("<html>"u8.ToArray()));
        // Two billion samples per second.
        Assert.Throws<InvalidDataException>(() => Read(Changed(file => file[43] = 0x7f)));
        Assert.Throws<InvalidDataException>(() => Read(Changed(file => file[39] = 0)));                     // no channels
        Assert.Throws<InvalidDataException>(() => Read(Changed(file => file[LastPage(file) + 12] = 1)));    // an impossible length

        byte[] whole = Changed(_ => { });
        foreach (byte[] file in (byte[][])[whole[..^2000], whole[..100], Changed(file => file.AsSpan(file.Length / 2, 500).Fill(7)),
            Changed(file => file[LastPage(file) + 9] = 2)])
        {
            var source = Source(Read(file));
            source.Play();
            Frames(100);
            Assert.False(source.IsPlaying);
        }
    }

    /// <summary>Gives the pages of an OGG file their checksums anew, or the decoder would leave out what was changed.</summary>
    static byte[] Seal(byte[] file)
    {
        for (int at = 0, length; at < file.Length; at += length)
        {
            var page = file.AsSpan(at);
            length = 27 + page[26];
            foreach (byte part in page[27..length]) length += part;
            page[22..26].Clear();
            uint sum = 0;
            foreach (byte next in page[..length])
            {
                sum ^= (uint)next << 24;
                for (int bit = 0; bit < 8; bit++) sum = sum << 1 ^ (sum >> 31) * 0x04c11db7;
            }
            BinaryPrimitives.WriteUInt32LittleEndian(page[22..], sum);
        }
        return file;
    }

    [Fact]
    public void A_sound_that_lies_about_itself_takes_neither_memory_nor_time()
    {
        Library.MountGame();
        var errors = new List<string>();
        Action<LogLine> hear = line => errors.Add(line.Text);
        Log.Written.Add(hear);
        void Try(string what, string? error, Action<byte[]> change)
        {
            using var stream = Library.Open("Sounds/SFX_Coins.ogg")!;
            byte[] file = new byte[stream.Length];
            stream.ReadExactly(file);
            change(file);
            Seal(file);
            errors.Clear();
            long before = GC.GetTotalAllocatedBytes();
            var source = Source(Sound.Read(() => new MemoryStream(file), what));
            source.Loop = true;
            source.Play();
            Frames(10);
            source.Stop();
            Assert.True(error == null ? errors.Count == 0 : errors is [var only] && only.Contains(error),
                $"{what}: {string.Join("; ", errors)}");
            Assert.InRange(GC.GetTotalAllocatedBytes() - before, 0, 50_000_000);
        }
        try
        {
            static int LastPage(byte[] file) => file.AsSpan().LastIndexOf("OggS"u8);
            static Span<byte> Book(byte[] file) => file.AsSpan(file.AsSpan().IndexOf("BCV"u8));
            Try("no samples", null, file => file.AsSpan(LastPage(file) + 6, 8).Clear());
            Try("fewer samples than it has", null, file => BinaryPrimitives.WriteInt64LittleEndian(file.AsSpan(LastPage(file) + 6), 9));
            Try("four billion comments", null, file =>
            {
                var comments = file.AsSpan(file.AsSpan().IndexOf("\x03vorbis"u8) + 7);
                comments[(4 + BinaryPrimitives.ReadInt32LittleEndian(comments))..][..4].Fill(255);
            });
            Try("a book of gigabytes", "books", file => Book(file)[3..8].Fill(127));
            Try("a book without end", "not whole", file =>
            {
                var lengths = Book(file)[8..];
                lengths[..lengths.IndexOf("OggS"u8)].Clear();
                lengths[0] = 1;
            });
        }
        finally { Log.Written.Remove(hear); }
    }

    [Fact]
    public void An_error_while_mixing_ends_one_sound_and_is_logged_once()
    {
        var errors = new List<string>();
        Action<LogLine> hear = line => errors.Add(line.Text);
        Log.Written.Add(hear);
        try
        {
            var (whole, broken) = (Source(Flat(9600)), Source(new("broken", Mixer.Rate, new float[9600], new float[100])));
            broken.Play();
            whole.Play();
            Frames(3);
            Assert.Equal((0.5f, true, false), (left[^1], whole.IsPlaying, broken.IsPlaying));
            Assert.Contains("'broken'", Assert.Single(errors));
        }
        finally { Log.Written.Remove(hear); }
    }

    [Fact]
    public void No_number_in_a_map_gets_past_the_volume_of_the_player()
    {
        Mixer.Use(new() { Groups = [new() { Name = "All" }, new() { Name = "Effects", Parent = "All" }] });
        Mixer.Usual = Mixer.Group("Effects");
        float[] numbers = [5000, -5000, 1e30f, 0, 1, float.NaN, float.PositiveInfinity, float.NegativeInfinity];
        var errors = new List<string>();
        Action<LogLine> hear = line => errors.Add(line.Text);
        Log.Written.Add(hear);
        new SceneObject("ears").Add<AudioListener>();
        try
        {
            foreach (int samples in (int[])[0, 1, 2, 9600])
                for (int i = 0; i < 8 * 8; i++)
                {
                    var source = Source(Flat(samples, 1));
                    (source.Loop, source.Pitch, source.MaxDistance) = (i % 3 > 0, numbers[i / 8], numbers[i / 8]);
                    (source.Volume, source.Pan) = (numbers[i % 8], numbers[(i + 1) % 8]);
                    (source.SpatialBlend, source.MinDistance) = (numbers[(i + 2) % 8], numbers[(i + 3) % 8]);
                    source.Play();
                }
            Frames(2);
            Assert.Equal(1, left.Max(), 5);
            Mixer.Group("All").Volume = 0.25f;
            Frames(2);
            left.Clear();
            Frames(2);
            Assert.Equal(0.5f, left.Max(), 5);
            Mixer.Group("Effects").Volume = 0;
            Frames(2);
            left.Clear();
            right.Clear();
            Frames(2);
            Assert.All(left.Concat(right), static sample => Assert.Equal(0, sample));
            Assert.Empty(errors);
        }
        finally { Log.Written.Remove(hear); }
    }

    [Fact]
    public void All_sounds_of_a_kind_stay_below_its_own_slider_and_leave_the_others_as_they_are()
    {
        Mixer.Use(new()
        {
            Groups = [new() { Name = "All" }, new() { Name = "Effects", Parent = "All" }, new() { Name = "Blows", Parent = "Effects" },
                new() { Name = "Music", Parent = "All" }],
        });
        void Play(string group, int times, float value)
        {
            for (int i = 0; i < times; i++)
            {
                var source = Source(Flat(100_000, value));
                (source.Group, source.Loop) = (Mixer.Group(group), true);
                source.Play();
            }
        }
        Play("Music", 1, -0.5f);
        Play("Blows", 1, 0.5f);
        Frames(2);
        Assert.All(left, static sample => Assert.Equal(0, sample));

        Mixer.Group("Effects").Volume = 0.05f;
        Frames(2);
        left.Clear();
        Play("Blows", 30, 1);
        Play("Effects", 30, -1);
        Play("Blows", 2, -1);
        Frames(3);
        Assert.InRange(left.Min(), -0.6001f, -0.5f);
        Assert.InRange(left.Max(), -0.6001f, -0.4f);
    }

    [Fact]
    public void The_volume_depends_on_pan_groups_and_distance_and_changes_smoothly()
    {
        Mixer.Use(new()
        {
            Groups = [new() { Name = "Master" }, new() { Name = "Music", Parent = "Master", Decibels = -6.0206f }],
            Snapshots = [new() { Name = "Quiet", Settings = [new() { Group = "Master", Decibels = -20 }] }],
        });
        var source = Source(Flat(100000));
        source.Group = Mixer.Group("music");
        source.Pan = 1;
        source.Play();
        Frames(2);
        Assert.Equal((0f, 0.25f), (left[^1], MathF.Round(right[^1], 4)));
        source.Pan = 0;
        Frames(1);
        for (int i = 1; i < left.Count; i++) Assert.True(MathF.Abs(left[i] - left[i - 1]) < 0.002f);
        Assert.Equal(0.25f, left[^1], 4);
        Mixer.Snapshot("Quiet", 0.1f);
        Frames(8);
        Assert.Equal(0.025f, left[^1], 4);

        new SceneObject("ears").Add<AudioListener>();
        source.Group = null;
        source.SpatialBlend = 1;
        source.MinDistance = 2;
        source.Transform.Position = new Vector3(8, 0, 0);
        Frames(2);
        Assert.Equal(0.125f, left[^1], 4);
    }

    [Fact]
    public void A_source_pauses_stops_loops_and_tells_where_it_is()
    {
        var source = Source(Flat(1000));
        source.Loop = true;
        source.Play();
        Frames(3);
        Assert.Equal(2880 % 1000, source.Sample);
        source.Pause();
        Frames(2);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, left[^1]);
        source.Resume();
        Frames(2);
        Assert.Equal(0.5f, left[^1]);
        source.Loop = false;
        Frames(2);
        Assert.False(source.IsPlaying);
        source.Play();
        Frames(1);
        source.Object.IsActive = false;
        Frames(2);
        Assert.Equal(0, left[^1]);
    }

    [Fact]
    public void Pitch_and_sample_rate_change_the_length_of_a_sound()
    {
        var source = Source(Ramp(480, rate: 24000));
        source.Play();
        Frames(2);
        Assert.Equal(0.0002f, left[2], 6);
        Assert.Equal(0.00015f, left[1], 6);
        Assert.NotEqual(0, left[950]);
        Assert.Equal(0, left[970]);
    }

    [Fact]
    public void With_too_many_sounds_the_least_important_are_muted_and_keep_running()
    {
        var sources = Enumerable.Range(0, 70).Select(i => Source(Flat(9600, 0.01f))).ToList();
        for (int i = 0; i < sources.Count; i++)
        {
            sources[i].Priority = i;
            sources[i].Play();
        }
        Frames(3);
        Assert.Equal(0.64f, left[^1], 3);
        Assert.True(sources[^1].IsPlaying);
        for (int i = 0; i < 10; i++) sources[i].Stop();
        Frames(2);
        Assert.Equal(0.6f, left[^1], 3);
        Frames(10);
        Assert.DoesNotContain(sources, source => source.IsPlaying);
    }

    [Fact]
    public void Sounds_of_equal_priority_do_not_take_turns_and_paused_ones_do_not_count()
    {
        var sources = Enumerable.Range(0, 90).Select(i => Source(Flat(96000, i * 0.0002f))).ToList();
        foreach (var source in sources) source.Play();
        Frames(3);
        float first = left[^1];
        Assert.Equal(Enumerable.Range(0, 64).Sum(i => i * 0.0002f), first, 4);
        for (int i = 0; i < 10; i++)
        {
            Frames(1);
            Assert.Equal(first, left[^1], 5);
        }
        for (int i = 0; i < 26; i++) sources[i].Pause();
        Frames(2);
        Assert.Equal(Enumerable.Range(26, 64).Sum(i => i * 0.0002f), left[^1], 4);
    }
}
