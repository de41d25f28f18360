// Fills in and confirms the Open or Save dialog in front. Its parts are found by their numbers, which are the same
// in every language, and are sent messages, so that no keystroke can go astray into another window.
using System;
using System.Collections.Generic;
using System.IO;
using System.Text;
using System.Threading;

namespace Dorvane
{
    sealed class FileDialog
    {
        const string DialogClass = "#32770";
        const int SaveNameBox = 1001, OpenNameBox = 1148, ClassicNameBox = 1152;
        const int OkButton = 1, YesButton = 6, NoButton = 7;
        const uint SetText = 0x000C, GetText = 0x000D, Character = 0x0102, Command = 0x0111, ClickTaskButton = 0x0466;
        const uint AbortIfHung = 2, MessageWaitMs = 1000;
        const int LongestName = 32768;
        const int AppearWaitMs = 3000, FolderWaitMs = 2500, CloseWaitMs = 3000, ReadWaitMs = 1500, SettleMs = 250;

        // Only an old-style dialog has to be told by its button: "Save", in English and in Arabic.
        static readonly string[] SaveWords = { "save", "\u062D\u0641\u0638" };

        readonly Window dialog;
        readonly Window nameBox;
        readonly string mode;

        FileDialog(Window dialog, Window nameBox)
        {
            this.dialog = dialog;
            this.nameBox = nameBox;
            mode = ReadMode();
        }

        public static Reply Drive(Argument argument)
        {
            FileDialog found = null;
            if (!Work.Until(AppearWaitMs, () => (found = InFront()) != null)) throw new Refusal("no Open or Save dialog is in front");
            string title = found.dialog.Title;
            string mode = found.mode;
            string wanted = argument.Word(0);
            Reply reply = wanted != "" && wanted != mode
                ? Reply.Failed("the dialog in front is for \"" + mode + "\", not for \"" + wanted + "\"")
                : found.Choose(argument.Text(1), argument.Text(2), mode == "save" && argument.Word(3) == "1");
            return reply.With("title", title).With("mode", mode);
        }

        // The window in front, or a dialog that belongs to it.
        static FileDialog InFront()
        {
            IntPtr front = Native.GetForegroundWindow();
            if (front == IntPtr.Zero) return null;
            foreach (Window dialog in Dialogs(window => window.Handle == front || window.Owner == front))
            {
                List<Window> parts = dialog.Descendants();
                Window nameBox = parts.Find(IsNameBox);
                if (nameBox != null && parts.Exists(IsShellView)) return new FileDialog(dialog, nameBox);
            }
            return null;
        }

        static List<Window> Dialogs(Predicate<Window> wanted)
        {
            return Window.TopLevel().FindAll(window => wanted(window) && window.IsVisible && window.ClassName == DialogClass);
        }

        static bool IsShellView(Window part)
        {
            return part.ClassName == "SHELLDLL_DefView" || part.ClassName == "DUIViewWndClassName";
        }

        static bool IsNameBox(Window part)
        {
            int id = Native.GetDlgCtrlID(part.Handle);
            return (id == SaveNameBox || id == OpenNameBox || id == ClassicNameBox) && part.ClassName == "Edit" && part.IsVisible;
        }

        string ReadMode()
        {
            if (Native.GetDlgCtrlID(nameBox.Handle) == SaveNameBox) return "save";
            string label = TextOf(Native.GetDlgItem(dialog.Handle, OkButton)).Replace("&", "");
            return Array.Exists(SaveWords, word => Names.Holds(label, word)) ? "save" : "open";
        }

        bool IsClosed { get { return !dialog.IsVisible; } }

        // A message box that the dialog has put up, or null.
        Window Question()
        {
            return Dialogs(window => window.Owner == dialog.Handle).Find(window => true);
        }

        Reply Choose(string names, string folder, bool mayReplace)
        {
            if (names.Trim() == "") return Reply.Failed("no file name was given");
            if (folder != "")
            {
                // A Save dialog would take a folder that does not exist for the name of the file.
                if (!Directory.Exists(folder)) return Reply.Failed("the folder \"" + folder + "\" does not exist");
                if (!names.Contains("\"")) names = Path.Combine(folder, names);
                else if (!GoTo(folder)) return Reply.Failed("the dialog would not show \"" + folder + "\"");
            }
            Submit(names);
            return AwaitOutcome(mayReplace);
        }

        bool GoTo(string folder)
        {
            Submit(folder);
            bool moved = Work.Until(FolderWaitMs, () => TextOf(nameBox.Handle) != folder);
            Thread.Sleep(SettleMs);
            return moved && !IsClosed;
        }

        // Letter by letter, because a Save dialog ignores a name that was set but never typed.
        void Submit(string text)
        {
            Send(nameBox.Handle, SetText, 0, new StringBuilder());
            foreach (char unit in text)
            {
                IntPtr unused;
                Native.SendMessageTimeout(nameBox.Handle, Character, new IntPtr(unit), IntPtr.Zero, AbortIfHung, MessageWaitMs, out unused);
            }
            // Auto-completion may have added to it.
            if (TextOf(nameBox.Handle) != text) Send(nameBox.Handle, SetText, 0, new StringBuilder(text));
            if (TextOf(nameBox.Handle) != text) throw new Refusal("the dialog would not take the file name");
            Click(dialog, OkButton);
        }

        Reply AwaitOutcome(bool mayReplace)
        {
            Work.Until(CloseWaitMs, () => IsClosed || Question() != null);
            Window question = Question();
            if (question == null) return IsClosed ? Reply.Done() : Reply.Failed("the dialog stayed open");

            Thread.Sleep(SettleMs);
            List<Control> parts = Work.Within(ReadWaitMs * 2, () => ControlTree.Read(question, ReadWaitMs).Controls) ?? new List<Control>();
            string message = string.Join(" ", parts.FindAll(part => part.Role == "Text").ConvertAll(part => part.Name));
            bool asksYesOrNo = Native.GetDlgItem(question.Handle, YesButton) != IntPtr.Zero
                || parts.Exists(part => part.Id == "CommandButton_" + YesButton);

            Reply reply;
            if (asksYesOrNo && mayReplace)
            {
                Click(question, YesButton);
                reply = Work.Until(CloseWaitMs, () => IsClosed) ? Reply.Done().With("replaced", true) : Reply.Failed("the dialog stayed open");
            }
            else
            {
                // The message box goes, so that the dialog can be filled in again.
                if (asksYesOrNo) Click(question, NoButton);
                else question.Post(Window.CloseMessage);
                reply = Reply.Failed(asksYesOrNo && mode == "save" ? "the file already exists, and was not replaced" : "Windows refused that name");
            }
            return reply.With("message", message);
        }

        // Posted, not sent: the click may put up a message box, and would not return until that closes.
        static void Click(Window window, int buttonId)
        {
            IntPtr button = Native.GetDlgItem(window.Handle, buttonId);
            if (button == IntPtr.Zero) window.Post(ClickTaskButton, buttonId);
            else window.Post(Command, buttonId, button);
        }

        static string TextOf(IntPtr control)
        {
            var text = new StringBuilder(LongestName);
            return Send(control, GetText, LongestName, text) ? text.ToString() : "";
        }

        static bool Send(IntPtr control, uint message, int room, StringBuilder text)
        {
            IntPtr unused;
            return Native.SendMessageTimeout(control, message, new IntPtr(room), text, AbortIfHung, MessageWaitMs, out unused) != IntPtr.Zero;
        }
    }
}
