// The Win32 calls that the helper makes, and their structures.
using System;
using System.Runtime.InteropServices;
using System.Text;

namespace Dorvane
{
    [StructLayout(LayoutKind.Sequential)]
    struct NativePoint
    {
        public int X, Y;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct NativeRect
    {
        public int Left, Top, Right, Bottom;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct GuiThreadInfo
    {
        public int Size, Flags;
        public IntPtr Active, Focus, Capture, MenuOwner, MoveSize, Caret;
        public NativeRect CaretRect;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct MouseInput
    {
        public int X, Y;
        public uint Data, Flags, Time;
        public IntPtr ExtraInfo;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct KeyInput
    {
        public ushort Key, Scan;
        public uint Flags, Time;
        public IntPtr ExtraInfo;
    }

    // The mouse member is the larger one. Without it SendInput refuses the structure for its size.
    [StructLayout(LayoutKind.Explicit)]
    struct InputDetail
    {
        [FieldOffset(0)] public MouseInput Mouse;
        [FieldOffset(0)] public KeyInput Keyboard;
    }

    // Sequential, so that the detail lies at offset 4 in a 32-bit process and at 8 in a 64-bit one.
    [StructLayout(LayoutKind.Sequential)]
    struct Input
    {
        public uint Kind;
        public InputDetail Detail;
    }

    [StructLayout(LayoutKind.Sequential)]
    struct ThreadMessage
    {
        public IntPtr Window;
        public uint Kind;
        public IntPtr First, Second;
        public uint Time;
        public NativePoint Point;
    }

    static class Native
    {
        const string User = "user32.dll";
        const string Kernel = "kernel32.dll";
        const string Security = "advapi32.dll";

        public delegate bool WindowVisitor(IntPtr window, IntPtr unused);

        [DllImport(User)] public static extern IntPtr GetForegroundWindow();
        [DllImport(User)] public static extern bool SetForegroundWindow(IntPtr window);
        [DllImport(User)] public static extern bool AllowSetForegroundWindow(uint processId);
        [DllImport(User)] public static extern bool BringWindowToTop(IntPtr window);
        [DllImport(User)] public static extern bool ShowWindowAsync(IntPtr window, int command);
        [DllImport(User)] public static extern bool AttachThreadInput(uint thread, uint toThread, bool attach);
        [DllImport(User)] public static extern IntPtr GetShellWindow();
        [DllImport(User)] public static extern IntPtr GetAncestor(IntPtr window, uint relation);
        [DllImport(User)] public static extern IntPtr GetWindow(IntPtr window, uint relation);
        [DllImport(User)] public static extern IntPtr GetLastActivePopup(IntPtr window);
        [DllImport(User)] public static extern IntPtr WindowFromPoint(NativePoint point);
        [DllImport(User)] public static extern bool EnumWindows(WindowVisitor visit, IntPtr unused);
        [DllImport(User)] public static extern bool EnumChildWindows(IntPtr parent, WindowVisitor visit, IntPtr unused);
        [DllImport(User)] public static extern bool DestroyWindow(IntPtr window);
        [DllImport(User)] public static extern bool IsWindow(IntPtr window);
        [DllImport(User)] public static extern bool IsWindowVisible(IntPtr window);
        [DllImport(User)] public static extern bool IsWindowEnabled(IntPtr window);
        [DllImport(User)] public static extern bool IsHungAppWindow(IntPtr window);
        [DllImport(User)] public static extern bool IsIconic(IntPtr window);
        [DllImport(User)] public static extern bool IsZoomed(IntPtr window);
        [DllImport(User)] public static extern bool GetWindowRect(IntPtr window, out NativeRect rect);
        [DllImport(User)] public static extern bool InvalidateRect(IntPtr window, ref NativeRect part, bool erase);
        [DllImport(User)] public static extern bool GetUpdateRect(IntPtr window, IntPtr unused, bool erase);
        [DllImport(User)] public static extern bool ClientToScreen(IntPtr window, ref NativePoint point);
        [DllImport(User)] public static extern uint GetWindowThreadProcessId(IntPtr window, out int processId);
        [DllImport(User)] public static extern bool GetGUIThreadInfo(uint thread, ref GuiThreadInfo info);
        [DllImport(User)] public static extern IntPtr GetDlgItem(IntPtr dialog, int id);
        [DllImport(User)] public static extern int GetDlgCtrlID(IntPtr control);
        [DllImport(User)] public static extern bool GetCursorPos(out NativePoint point);
        [DllImport(User)] public static extern short GetKeyState(int key);
        [DllImport(User)] public static extern short GetAsyncKeyState(int key);
        [DllImport(User, SetLastError = true)] public static extern uint SendInput(uint count, Input[] inputs, int size);
        [DllImport(User)] public static extern bool RegisterHotKey(IntPtr window, int id, uint modifiers, uint key);
        [DllImport(User)] public static extern bool UnregisterHotKey(IntPtr window, int id);
        [DllImport(User)] public static extern int GetKeyboardLayoutList(int room, IntPtr[] layouts);

        [DllImport(User, CharSet = CharSet.Unicode)] public static extern uint MapVirtualKey(uint code, uint mapping);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern int GetMessage(out ThreadMessage message, IntPtr window, uint first, uint last);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern bool PeekMessage(out ThreadMessage message, IntPtr window, uint first, uint last, uint remove);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern bool PostThreadMessage(uint thread, uint message, IntPtr first, IntPtr second);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern int GetWindowLong(IntPtr window, int index);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern int GetWindowText(IntPtr window, StringBuilder text, int room);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern int GetClassName(IntPtr window, StringBuilder name, int room);
        [DllImport(User, CharSet = CharSet.Unicode)] public static extern bool PostMessage(IntPtr window, uint message, IntPtr first, IntPtr second);

        [DllImport(User, CharSet = CharSet.Unicode)]
        public static extern IntPtr SendMessageTimeout(
            IntPtr window, uint message, IntPtr first, IntPtr second, uint flags, uint ms, out IntPtr result);

        [DllImport(User, CharSet = CharSet.Unicode)]
        public static extern IntPtr SendMessageTimeout(
            IntPtr window, uint message, IntPtr first, StringBuilder text, uint flags, uint ms, out IntPtr result);

        [DllImport(User, CharSet = CharSet.Unicode)]
        public static extern int ToUnicodeEx(uint key, uint scan, byte[] state, StringBuilder text, int room, uint flags, IntPtr layout);

        [DllImport(User, CharSet = CharSet.Unicode)]
        public static extern IntPtr CreateWindowEx(
            uint extendedStyle, string className, string title, uint style, int x, int y, int width, int height,
            IntPtr parent, IntPtr menu, IntPtr module, IntPtr unused);

        [DllImport(User)] public static extern bool SetProcessDPIAware();
        [DllImport(User)] public static extern bool SetProcessDpiAwarenessContext(IntPtr context);
        [DllImport(User)] public static extern IntPtr SetThreadDpiAwarenessContext(IntPtr context);
        [DllImport(User)] public static extern IntPtr GetWindowDpiAwarenessContext(IntPtr window);
        [DllImport(User)] public static extern bool LogicalToPhysicalPointForPerMonitorDPI(IntPtr window, ref NativePoint point);
        [DllImport("shcore.dll")] public static extern int SetProcessDpiAwareness(int awareness);
        [DllImport("dwmapi.dll")] public static extern int DwmGetWindowAttribute(IntPtr window, int attribute, out int value, int size);

        [DllImport(Kernel)] public static extern uint GetCurrentThreadId();
        [DllImport(Kernel)] public static extern IntPtr OpenProcess(uint access, bool inherit, int processId);
        [DllImport(Kernel)] public static extern bool CloseHandle(IntPtr handle);
        [DllImport(Security)] public static extern bool OpenProcessToken(IntPtr process, uint access, out IntPtr token);
        [DllImport(Security)] public static extern bool GetTokenInformation(IntPtr token, int kind, out int value, int size, out int needed);

        [DllImport(Kernel, CharSet = CharSet.Unicode)]
        public static extern bool QueryFullProcessImageName(IntPtr process, uint flags, StringBuilder path, ref int room);

        [DllImport("oleacc.dll")]
        public static extern int AccessibleObjectFromWindow(
            IntPtr window, int objectId, ref Guid wanted, [MarshalAs(UnmanagedType.IUnknown)] out object accessible);
    }
}
