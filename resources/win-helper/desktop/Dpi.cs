// Every position in a reply is in physical pixels. Windows scales what it tells a process that has not asked for them.
using System;

namespace Dorvane
{
    public static class Dpi
    {
        const int PerMonitorAwareness = 2;
        static readonly IntPtr PerMonitorContext = new IntPtr(-3);
        static readonly IntPtr PerMonitorV2Context = new IntPtr(-4);

        // The newest call first: an older Windows lacks it, and then throws.
        public static void UsePhysicalPixels()
        {
            if (Work.Attempt(() => Native.SetProcessDpiAwarenessContext(PerMonitorV2Context))) return;
            if (Work.Attempt(() => Native.SetProcessDpiAwareness(PerMonitorAwareness) == 0)) return;
            Work.Attempt(() => Native.SetProcessDPIAware());
        }

        // The process's setting can be made only once, and PowerShell may have made it. A thread's always holds.
        internal static void UsePhysicalPixelsOnThisThread()
        {
            Work.Attempt(() => Native.SetThreadDpiAwarenessContext(PerMonitorContext));
        }

        // A window gives its client positions in its own scale, so they are mapped as it sees the screen.
        internal static NativePoint ClientToPhysical(IntPtr window, int x, int y)
        {
            var point = new NativePoint { X = x, Y = y };
            IntPtr ours = Work.Attempt(() => Native.SetThreadDpiAwarenessContext(Native.GetWindowDpiAwarenessContext(window)));
            Native.ClientToScreen(window, ref point);
            if (ours == IntPtr.Zero) return point;
            Native.LogicalToPhysicalPointForPerMonitorDPI(window, ref point);
            Native.SetThreadDpiAwarenessContext(ours);
            return point;
        }
    }
}
