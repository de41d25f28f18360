// A window of any program. One that has closed, or a zero handle, reads as empty.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Text;

namespace Dorvane
{
    sealed class Window
    {
        public const uint CloseMessage = 0x0010;

        // An app from the Store keeps one inside a frame. Start and Search are one each, without a frame.
        const string CoreWindowClass = "Windows.UI.Core.CoreWindow";
        const uint RootAncestor = 2;
        const uint OwnerRelation = 4;
        const int RestoreCommand = 9;
        const int ExtendedStyle = -20;
        const int ToolWindowStyle = 0x80;
        const int AppWindowStyle = 0x40000;
        const int CloakedAttribute = 14;
        const uint QueryInformation = 0x400;
        const uint QueryLimitedInformation = 0x1000;
        const uint QueryToken = 8;
        const int TokenElevation = 20;
        const uint AnyProcess = 0xFFFFFFFF;
        const int TextRoom = 1024;
        const int ActivationWaitMs = 500;

        public readonly IntPtr Handle;

        public Window(IntPtr handle)
        {
            Handle = handle;
        }

        public static Window Foreground()
        {
            return new Window(Native.GetForegroundWindow());
        }

        public static Window OrForeground(IntPtr handle)
        {
            return handle == IntPtr.Zero ? Foreground() : new Window(handle);
        }

        // Front to back.
        public static List<Window> TopLevel()
        {
            var windows = new List<Window>();
            Native.EnumWindows(Collector(windows), IntPtr.Zero);
            return windows;
        }

        public List<Window> Descendants()
        {
            var windows = new List<Window>();
            // With no parent, the call would list every top-level window.
            if (Handle != IntPtr.Zero) Native.EnumChildWindows(Handle, Collector(windows), IntPtr.Zero);
            return windows;
        }

        static Native.WindowVisitor Collector(List<Window> windows)
        {
            return (handle, unused) =>
            {
                windows.Add(new Window(handle));
                return true;
            };
        }

        public bool Exists { get { return Native.IsWindow(Handle); } }
        public bool IsVisible { get { return Native.IsWindowVisible(Handle); } }
        public Window Root { get { return new Window(Native.GetAncestor(Handle, RootAncestor)); } }
        public IntPtr Owner { get { return Native.GetWindow(Handle, OwnerRelation); } }
        public bool IsInFront { get { return Native.GetForegroundWindow() == Root.Handle && Exists; } }

        // Itself, or the dialog that it has open and that has to be answered first.
        public Window InUse
        {
            get
            {
                Window root = Root;
                Window dialog = new Window(Native.GetLastActivePopup(root.Handle));
                return dialog.IsVisible && root.Exists && !Native.IsWindowEnabled(root.Handle) ? dialog : root;
            }
        }

        public bool IsStartOrSearch { get { return ClassName == CoreWindowClass; } }

        public string Title
        {
            get
            {
                var text = new StringBuilder(TextRoom);
                return Native.GetWindowText(Handle, text, TextRoom) > 0 ? text.ToString() : "";
            }
        }

        public string ClassName
        {
            get
            {
                var name = new StringBuilder(TextRoom);
                return Native.GetClassName(Handle, name, TextRoom) > 0 ? name.ToString() : "";
            }
        }

        public NativeRect Bounds
        {
            get
            {
                NativeRect rect;
                return Native.GetWindowRect(Handle, out rect) ? rect : new NativeRect();
            }
        }

        public uint ThreadId
        {
            get
            {
                int unused;
                return Native.GetWindowThreadProcessId(Handle, out unused);
            }
        }

        // The frame of a Store app belongs to a host process. The app itself owns a window inside it.
        public int ProcessId
        {
            get
            {
                Window content = ClassName == "ApplicationFrameWindow"
                    ? Descendants().Find(child => child.ClassName == CoreWindowClass)
                    : null;
                int processId;
                Native.GetWindowThreadProcessId((content ?? this).Handle, out processId);
                return processId;
            }
        }

        // Asks for so little access that it works for elevated programs too.
        public string ExePath
        {
            get
            {
                IntPtr process = Native.OpenProcess(QueryLimitedInformation, false, ProcessId);
                if (process == IntPtr.Zero) return "";
                int room = TextRoom;
                var path = new StringBuilder(room);
                bool known = Native.QueryFullProcessImageName(process, 0, path, ref room);
                Native.CloseHandle(process);
                return known ? path.ToString() : "";
            }
        }

        // Its process has more rights than this one.
        public bool IsElevated
        {
            get
            {
                int processId = ProcessId;
                IntPtr process = Native.OpenProcess(QueryInformation, false, processId);
                bool isOpen = process != IntPtr.Zero;
                if (!isOpen) process = Native.OpenProcess(QueryLimitedInformation, false, processId);
                if (process == IntPtr.Zero) return false;
                // Programs that guard themselves, such as games, let little be asked too.
                bool isElevated = !isOpen && HasElevatedToken(process);
                Native.CloseHandle(process);
                return isElevated;
            }
        }

        static bool HasElevatedToken(IntPtr process)
        {
            IntPtr token;
            if (!Native.OpenProcessToken(process, QueryToken, out token)) return true;
            int elevated, size;
            bool known = Native.GetTokenInformation(token, TokenElevation, out elevated, sizeof(int), out size);
            Native.CloseHandle(token);
            return !known || elevated != 0;
        }

        public string ProcessName
        {
            get
            {
                string path = ExePath;
                if (path != "") return Path.GetFileNameWithoutExtension(path);
                int processId = ProcessId;
                return processId == 0 ? "" : Work.Attempt(() => Process.GetProcessById(processId).ProcessName) ?? "";
            }
        }

        // One that Alt+Tab would offer.
        public bool IsAppWindow
        {
            get
            {
                if (!IsVisible || Handle == Native.GetShellWindow() || Title == "") return false;
                int cloaked;
                if (Native.DwmGetWindowAttribute(Handle, CloakedAttribute, out cloaked, sizeof(int)) == 0 && cloaked != 0) return false;
                int style = Native.GetWindowLong(Handle, ExtendedStyle);
                return (style & AppWindowStyle) != 0 || ((style & ToolWindowStyle) == 0 && Owner == IntPtr.Zero);
            }
        }

        public Reply Describe()
        {
            return new Reply { { "hwnd", Handle.ToInt64() }, { "pid", ProcessId }, { "process", ProcessName }, { "title", Title } };
        }

        public bool Post(uint message, int first = 0, IntPtr second = default(IntPtr))
        {
            return Native.PostMessage(Handle, message, new IntPtr(first), second);
        }

        // False when it hangs, or takes longer than that.
        public bool Answers(long longestMs)
        {
            if (longestMs <= 0) return false;
            const uint Nothing = 0, AbortIfHung = 2;
            IntPtr unused;
            return Native.SendMessageTimeout(Handle, Nothing, IntPtr.Zero, IntPtr.Zero, AbortIfHung, (uint)longestMs, out unused) != IntPtr.Zero;
        }

        // Has its program paint one pixel again.
        public void MarkUnpainted()
        {
            var pixel = new NativeRect { Right = 1, Bottom = 1 };
            // With no window, the call would have everything on the screen painted.
            if (Exists) Native.InvalidateRect(Handle, ref pixel, false);
        }

        public bool IsUnpainted { get { return Native.GetUpdateRect(Handle, IntPtr.Zero, false); } }

        // Windows lets a process change the foreground only when it sent the last input, or shares an input queue
        // with the window in front. The first is tried, then the second.
        public bool Activate()
        {
            if (!Exists) return false;
            IntPtr root = Root.Handle;
            Window wanted = InUse;
            if (Native.IsIconic(root)) Native.ShowWindowAsync(root, RestoreCommand);
            else if (wanted.IsInFront) return true;

            Keyboard.SendEmptyInput();
            Native.SetForegroundWindow(wanted.Handle);
            if (Work.Until(ActivationWaitMs, () => wanted.IsInFront)) return true;

            Window front = Foreground();
            if (Native.IsHungAppWindow(front.Handle) || Native.IsHungAppWindow(root)) return false;
            // A thread that shares the input queue of a program hangs with it, so it must not be this one.
            Work.Finishes(ActivationWaitMs, () => RaiseFromBeside(front, wanted.Handle));
            return Work.Until(ActivationWaitMs, () => wanted.IsInFront);
        }

        static void RaiseFromBeside(Window front, IntPtr window)
        {
            uint ours = Native.GetCurrentThreadId();
            uint theirs = front.ThreadId;
            bool attached = Native.AttachThreadInput(ours, theirs, true);
            Native.BringWindowToTop(window);
            Native.SetForegroundWindow(window);
            if (attached) Native.AttachThreadInput(ours, theirs, false);
        }

        // Without this, a program that is started from the background opens behind the window in front.
        public static void LetNextOneComeForward()
        {
            Keyboard.SendEmptyInput();
            Native.AllowSetForegroundWindow(AnyProcess);
        }
    }
}
