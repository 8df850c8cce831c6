using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Rows from the bottom; valid during the call only.</summary>
public delegate void PixelsArrived(ReadOnlySpan<byte> pixels);

/// <summary>
/// Pixels on their way from the GPU. They are asked for, drawing goes on, and some frames later they have arrived: nobody
/// waits for them.
/// </summary>
public static unsafe class ReadBack
{
    readonly record struct Order(uint Buffer, nint Signal, int Bytes, PixelsArrived Arrived);

    static readonly Queue<Order> underWay = [];
    static readonly Stack<uint> buffers = [];

    /// <summary>As many as a recording has under way. The driver keeps room in each of them for what came last.</summary>
    const int MostBuffers = 3;

    /// <summary>As they are now. Three bytes a pixel without alpha, four with it.</summary>
    public static void Ask(Picture picture, PixelsArrived arrived, bool alpha = true)
    {
        if (Engine.Headless || !picture) return;
        Ask(picture.Frame, picture.Width, picture.Height, alpha ? 4 : 3, arrived);
    }

    /// <summary>From a framebuffer; 0 is the window.</summary>
    internal static void Ask(uint frame, int width, int height, int channels, PixelsArrived arrived)
    {
        var gl = Window.GL;
        var bytes = width * height * channels;
        if (!buffers.TryPop(out var buffer)) buffer = gl.GenBuffer();
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, frame);
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffer);
        gl.BufferData(BufferTargetARB.PixelPackBuffer, (nuint)bytes, null, BufferUsageARB.StreamRead);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.ReadPixels(0, 0, (uint)width, (uint)height, channels == 3 ? PixelFormat.Rgb : PixelFormat.Rgba,
            PixelType.UnsignedByte, null);
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, 0);
        underWay.Enqueue(new Order(buffer, gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), bytes, arrived));
    }

    /// <summary>Hands out what has arrived, in the order in which it was asked for.</summary>
    internal static void Deliver()
    {
        while (underWay.TryPeek(out var order) && Arrived(order, patience: 0)) HandOut(underWay.Dequeue());
    }

    /// <summary>Waits for all of it: a recording ends, or the program does.</summary>
    public static void Await()
    {
        while (underWay.TryPeek(out var order))
            if (Arrived(order, patience: 1_000_000_000))
                HandOut(underWay.Dequeue());
    }

    static bool Arrived(in Order order, ulong patience) =>
        Window.GL.ClientWaitSync(order.Signal, SyncObjectMask.Bit, patience) != GLEnum.TimeoutExpired;

    static void HandOut(in Order order)
    {
        var gl = Window.GL;
        gl.DeleteSync(order.Signal);
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, order.Buffer);
        var pixels = gl.MapBufferRange(BufferTargetARB.PixelPackBuffer, 0, (nuint)order.Bytes, MapBufferAccessMask.ReadBit);
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        try
        {
            if (pixels != null) order.Arrived(new ReadOnlySpan<byte>(pixels, order.Bytes));
        }
        catch (Exception error)
        {
            Log.Exception(error, "pixels");
        }
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, order.Buffer);
        gl.UnmapBuffer(BufferTargetARB.PixelPackBuffer);
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        if (buffers.Count < MostBuffers) buffers.Push(order.Buffer);
        else gl.DeleteBuffer(order.Buffer);
    }
}
