/*
 * Opens the default playback device through SDL and keeps it supplied with stereo float samples
 * from Mixer. Open makes up to two attempts through TryOpen, which hands SDL the Feed callback
 * together with the stream. From then on SDL drives the work: it calls Feed when it wants data,
 * and Feed mixes into the shared static Buffer and queues the result. Dispose ends this by
 * destroying the stream before it gives up the subsystem.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using SDL;
using static SDL.SDL3;

namespace Everglow.Engine.Audio;

/// <summary>The system's sound device, fed by the mixer.</summary>
sealed unsafe class Speakers : IDisposable
{
    /// <summary>
    /// Two floats for each frame; pinned, so that its address holds while native code reads it.
    /// </summary>
    static readonly float[] Buffer = GC.AllocateArray<float>(2 * Mixer.Longest, pinned: true);
    readonly SDL_AudioStream* stream;

    Speakers(SDL_AudioStream* stream) => this.stream = stream;

    /// <summary>Opens the device; without one, SDL's dummy driver keeps the same pace.</summary>
    public static Speakers? Open()
    {
        MuteConsoleOutput();
        if (TryOpen() is { } device) return device;
        Log.Warning($"no sound: {SDL_GetError()}");
        // Must be set before the second attempt, because SDL picks its driver while the audio
        // subsystem starts.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        return TryOpen();
    }

    static Speakers? TryOpen()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return null;
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.Rate };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, &Feed, 0);
        // SDL opens such a stream paused, so Feed gets no regular calls until it is resumed.
        if (stream != null && SDL_ResumeAudioStreamDevice(stream)) return new(stream);
        if (stream != null) SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return null;
    }

    // The system's sound library writes every failed attempt to the console; our own line in the log is enough.
    static void MuteConsoleOutput()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out nint library)) return;
        if (NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, int, nint, int, nint, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(nint file, int line, nint function, int code, nint format) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint user, SDL_AudioStream* stream, int wanted, int total)
    {
        for (int bytes = wanted; bytes > 0;)
        {
            // A frame is 8 bytes, and a partial one is rounded up: 1001 wanted bytes give 126
            // frames, or 1008 bytes. That leaves -7, which ends the loop. Larger requests take
            // several passes through Buffer.
            int frames = Math.Min((bytes + 7) / 8, Buffer.Length / 2);
            Mixer.Mix(Buffer.AsSpan(0, frames * 2));
            fixed (float* samples = Buffer) SDL_PutAudioStreamData(stream, (nint)samples, frames * 8);
            bytes -= frames * 8;
        }
    }

    public void Dispose()
    {
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
