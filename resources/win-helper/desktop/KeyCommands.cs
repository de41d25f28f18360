// The commands that type, press keys and paste.
using System;
using System.Diagnostics;
using System.Threading;

namespace Dorvane
{
    static class KeyCommands
    {
        const int MostRepeats = 200;
        const int MostBackspaces = 5000;
        // A program that is handed a whole paragraph at once may drop letters.
        const int UnitsPerBatch = 16;
        const int BatchGapMs = 4;
        // A slow program is waited for only so long that the reply still comes in time.
        const int CatchUpMs = 5000, CatchUpMsPerUnit = 2, LastPaintMs = 500;
        // A window that has just come to the front needs a moment to put the caret back in its field.
        const int FocusSettleMs = 120;

        // With a window's handle as its second field, or "front" for the one in front now, it stops once another comes there.
        public static Reply TypeText(Argument argument)
        {
            string text = argument.Text(0).Replace("\r\n", "\n").Replace('\r', '\n');
            Window target = argument.Word(1) == "front" ? Window.Foreground() : new Window(argument.Handle(1));
            // The first letter that Start gets brings Search to the front, which takes all the others.
            bool isSearch = target.IsStartOrSearch;
            Keyboard.RefuseElevated();
            bool anySent = false;
            Stopwatch typing = Stopwatch.StartNew();
            int longestMs = CatchUpMs + text.Length * CatchUpMsPerUnit;
            int landed = 0;
            for (int start = 0, letter; start < text.Length; start += letter)
            {
                if (!MayTypeInto(target, isSearch)) return Interrupted("the window is no longer in front", anySent, landed);
                // One after the other, so that it is known which of them another window got.
                letter = char.IsHighSurrogate(text[start]) && start + 1 < text.Length ? 2 : 1;
                bool isNewPiece = start / UnitsPerBatch != (start + letter) / UnitsPerBatch;
                if (isNewPiece) Thread.Sleep(BatchGapMs);
                if (!Keyboard.TryType(text.Substring(start, letter), start == 0 || isNewPiece, ref anySent))
                {
                    return Interrupted(Keyboard.Blocked().Message, anySent, landed);
                }
                Window field = Keyboard.LetCatchUp(letter, typing, longestMs);
                if (isSearch || target.Handle == IntPtr.Zero || field.Root.Handle == target.Handle) landed = start + letter;
                // Any letter may bring up a question, which the next one would answer.
                Keyboard.LetFinish(longestMs - typing.ElapsedMilliseconds);
            }
            Keyboard.LetFinish(LastPaintMs);
            return Reply.Done();
        }

        static bool MayTypeInto(Window target, bool isSearch)
        {
            return target.Handle == IntPtr.Zero || target.IsInFront || (isSearch && Window.Foreground().IsStartOrSearch);
        }

        // "landed" is how much of the text the window has got.
        static Reply Interrupted(string why, bool anySent, int landed)
        {
            return Reply.Failed(why).With("partial", anySent).With("landed", landed);
        }

        public static Reply Backspace(Argument argument)
        {
            Keyboard.Press(Math.Min(argument.Number(0), MostBackspaces), KeyNames.Backspace);
            return Reply.Done();
        }

        public static Reply Chord(Argument argument)
        {
            int times = Math.Max(1, Math.Min(argument.Number(0), MostRepeats));
            Keyboard.Press(times, KeyNames.Parse(argument.Word(1)));
            return Reply.Done();
        }

        public static Reply Modifiers(Argument argument)
        {
            string edge = argument.Word(0);
            if (edge != "down" && edge != "up") throw new Refusal("modifiers go \"down\" or \"up\"");
            Keyboard.Hold(KeyNames.Parse(argument.Word(1)), edge == "down");
            return Reply.Done();
        }

        public static Reply Copy(Argument argument)
        {
            Keyboard.Press(1, KeyNames.Parse("ctrl+c"));
            return Reply.Done();
        }

        public static Reply Paste(Argument argument)
        {
            Keyboard.Press(1, KeyNames.Parse("ctrl+v"));
            return Reply.Done();
        }

        public static Reply PasteInto(Argument argument)
        {
            IntPtr target = argument.Handle(0);
            // An elevated program would take no Ctrl+V, so it is as good as another window.
            bool focusChanged = Window.Foreground().IsElevated || (target != IntPtr.Zero && !new Window(target).IsInFront);
            return (focusChanged ? new Reply { { "ok", false } } : Paste(argument)).With("focusChanged", focusChanged);
        }

        public static Reply ActivateAndPaste(Argument argument)
        {
            var target = new Window(argument.Handle(0));
            if (target.Activate()) Thread.Sleep(FocusSettleMs);
            if (!target.IsInFront) return Reply.Failed("the window would not come to the front").With("activated", false);
            return Paste(argument).With("activated", true);
        }

        // Runs on a new thread each time, which starts from the desktop's state. An old one may remember a stale one.
        public static Reply CapsState(Argument argument)
        {
            return new Reply { { "on", (Native.GetKeyState(KeyNames.CapsLock) & 1) != 0 } };
        }
    }
}
