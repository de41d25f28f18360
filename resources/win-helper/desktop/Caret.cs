// Finds the text caret of the window in front.
using System;
using System.Runtime.InteropServices;
using Accessibility;

namespace Dorvane
{
    static class Caret
    {
        const int CaretObject = -8;
        const int ObjectItself = 0;

        static GuiThreadInfo InputStateOf(Window window)
        {
            var info = new GuiThreadInfo { Size = Marshal.SizeOf(typeof(GuiThreadInfo)) };
            return Native.GetGUIThreadInfo(window.ThreadId, ref info) ? info : new GuiThreadInfo();
        }

        // The window, inside `front`, that has the keyboard.
        public static Window FocusedWindow(Window front)
        {
            IntPtr focus = InputStateOf(front).Focus;
            return focus == IntPtr.Zero ? front : new Window(focus);
        }

        // The caret that Windows draws for classic programs. Asks the program nothing, so it cannot hang.
        public static Reply OfSystem(Window front)
        {
            GuiThreadInfo info = InputStateOf(front);
            if (info.Caret == IntPtr.Zero) return null;
            NativePoint start = Dpi.ClientToPhysical(info.Caret, info.CaretRect.Left, info.CaretRect.Top);
            NativePoint end = Dpi.ClientToPhysical(info.Caret, info.CaretRect.Right, info.CaretRect.Bottom);
            // In a mirrored, right-to-left window the two ends change places.
            return Box.Of(Math.Min(start.X, end.X), start.Y, Math.Abs(end.X - start.X), end.Y - start.Y);
        }

        // Browsers draw a caret of their own, and tell only accessibility clients where it is.
        public static Reply OfAccessibility(Window front)
        {
            Guid wanted = typeof(IAccessible).GUID;
            object found;
            if (Native.AccessibleObjectFromWindow(FocusedWindow(front).Handle, CaretObject, ref wanted, out found) != 0) return null;
            try
            {
                int x, y, width, height;
                ((IAccessible)found).accLocation(out x, out y, out width, out height, ObjectItself);
                return x == 0 && y == 0 ? null : Box.Of(x, y, width, height);
            }
            finally
            {
                if (found != null) Marshal.ReleaseComObject(found);
            }
        }
    }
}
