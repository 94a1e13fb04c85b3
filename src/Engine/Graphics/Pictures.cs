using Everglow.Engine.Scene;
using Silk.NET.OpenGL;

namespace Everglow.Engine.Graphics;

/// <summary>The framebuffers of a camera, recreated only when the size changes.</summary>
sealed class Pictures
{
    static int most;
    uint framebuffer, colour, stencil;
    (int Width, int Height, int Samples, bool Deep) made;
    Texture? plain;

    public Texture Plain => plain!;

    /// <summary>The multisampled framebuffer, or 0.</summary>
    public uint Smooth => made.Samples > 0 ? framebuffer : 0;

    public void Fit(GL gl, int width, int height, int samples, bool deep)
    {
        if (most == 0) most = gl.GetInteger((GetPName)GLEnum.MaxSamples);
        samples = Math.Min(samples, most);
        if (made == (width, height, samples, deep)) return;
        made = (width, height, samples, deep);
        plain = Fit(plain, width, height, deep);
        if (samples == 0) return;
        if (framebuffer == 0) (framebuffer, colour, stencil) = (gl.GenFramebuffer(), gl.GenRenderbuffer(), gl.GenRenderbuffer());
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, colour);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples,
            deep ? InternalFormat.Rgba16f : InternalFormat.Rgba8, (uint)width, (uint)height);
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, stencil);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, InternalFormat.Depth24Stencil8, (uint)width,
            (uint)height);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
            RenderbufferTarget.Renderbuffer, colour);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment,
            RenderbufferTarget.Renderbuffer, stencil);
    }

    /// <summary>Returns the same texture while it has the right size, else a new one.</summary>
    public static Texture Fit(Texture? known, int width, int height, bool deep)
    {
        if (known.IsAlive() && known.Width == width && known.Height == height && known.IsDeep == deep) return known;
        known?.DestroyNow();
        return new(width, height, true, false, false, deep);
    }

    /// <summary>Resolves the samples into the plain texture.</summary>
    public void Join(GL gl)
    {
        uint into = Plain.Framebuffer(gl);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, framebuffer);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, into);
        gl.Disable(EnableCap.ScissorTest);
        gl.BlitFramebuffer(0, 0, made.Width, made.Height, 0, 0, made.Width, made.Height, ClearBufferMask.ColorBufferBit,
            BlitFramebufferFilter.Nearest);
    }

    public void Free(GL gl)
    {
        plain?.DestroyNow();
        if (framebuffer == 0) return;
        gl.DeleteFramebuffer(framebuffer);
        gl.DeleteRenderbuffer(colour);
        gl.DeleteRenderbuffer(stencil);
        (framebuffer, made) = (0, default);
    }
}
