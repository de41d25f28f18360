// Keystrokes through SendInput.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Dorvane
{
    static class Keyboard
    {
        const uint KeyboardKind = 1;
        const uint ExtendedFlag = 1, UpFlag = 2, UnicodeFlag = 4;
        const uint KeyToScanCode = 0;
        // It goes down, types its character, and comes up.
        const int StepsPerKey = 3;
        // A few windows never paint, and others never stop.
        const int MostStepsToPaint = 1000, LongestPaintMs = 500;
        // A key that means nothing.
        const ushort MaskKey = 0xE8;

        static readonly ushort[] Modifiers =
        {
            KeyNames.Shift, KeyNames.RightShift, KeyNames.Ctrl, KeyNames.RightCtrl,
            KeyNames.Alt, KeyNames.RightAlt, KeyNames.Win, KeyNames.RightWin,
        };

        // The modifiers that a "mods" request is holding down.
        static readonly List<ushort> Held = new List<ushort>();

        static Input Event(ushort key, ushort scan, uint flags)
        {
            var input = new Input { Kind = KeyboardKind };
            input.Detail.Keyboard = new KeyInput { Key = key, Scan = scan, Flags = flags };
            return input;
        }

        static Input KeyEvent(ushort key, bool down)
        {
            uint flags = (down ? 0 : UpFlag) | (KeyNames.IsExtended(key) ? ExtendedFlag : 0);
            return Event(key, (ushort)Native.MapVirtualKey(key, KeyToScanCode), flags);
        }

        static void AddChord(List<Input> events, params ushort[] keys)
        {
            for (int index = 0; index < keys.Length; index++) events.Add(KeyEvent(keys[index], true));
            for (int index = keys.Length - 1; index >= 0; index--) events.Add(KeyEvent(keys[index], false));
        }

        // How many of the events Windows took.
        static int TrySend(List<Input> events)
        {
            if (events.Count == 0) return 0;
            return (int)Native.SendInput((uint)events.Count, events.ToArray(), Marshal.SizeOf(typeof(Input)));
        }

        internal static Refusal Blocked()
        {
            return new Refusal("Windows blocked the keystrokes (error " + Marshal.GetLastWin32Error() + ")");
        }

        static void Send(List<Input> events)
        {
            if (TrySend(events) < events.Count) throw Blocked();
        }

        static bool IsHeld(ushort key)
        {
            lock (Held) return Held.Contains(key);
        }

        // Windows drops the keys that are sent to a program with more rights, and reports success.
        internal static void RefuseElevated()
        {
            if (Window.Foreground().IsElevated) throw new Refusal("the program in front runs as administrator, and takes no keys from others");
        }

        // The user's fingers may still be on the shortcut that led here, and would change what our keys mean.
        static List<Input> LiftUsersModifiers()
        {
            var events = new List<Input>();
            ushort[] down = Array.FindAll(Modifiers, key => Native.GetAsyncKeyState(key) < 0 && !IsHeld(key));
            // Let go with no key in between, Alt opens a menu, Win opens Start, and Alt+Shift changes the layout.
            if (down.Length > 0) AddChord(events, MaskKey);
            foreach (ushort key in down) events.Add(KeyEvent(key, false));
            return events;
        }

        internal static void Press(int times, params ushort[] chord)
        {
            RefuseElevated();
            ushort[] keys = Array.FindAll(chord, key => !IsHeld(key));
            List<Input> events = LiftUsersModifiers();
            for (int press = 0; press < times; press++) AddChord(events, keys);
            TakenKeys.LetThrough(chord, () => Send(events));
        }

        // False when Windows did not take it all. `anySent` turns true once some of it has gone in.
        // `isNewPiece` is for every few letters, because a key that the user holds down is pressed again while it repeats.
        internal static bool TryType(string text, bool isNewPiece, ref bool anySent)
        {
            List<Input> events = isNewPiece ? LiftUsersModifiers() : new List<Input>();
            foreach (char unit in text)
            {
                if (unit == '\n') AddChord(events, KeyNames.Enter);
                else if (unit == '\t') AddChord(events, KeyNames.Tab);
                else events.AddRange(new[] { Event(0, unit, UnicodeFlag), Event(0, unit, UnicodeFlag | UpFlag) });
            }
            int sent = TrySend(events);
            anySent |= sent > 0;
            return sent == events.Count;
        }

        // Waits until the program in front has taken that many keys, which else would land in the question that it asks next.
        // Windows hands a program what is sent to it before its next key, so each answer shows that it has gone on by a step.
        // Gives the field that had them.
        internal static Window LetCatchUp(int keys, Stopwatch typing, int longestMs)
        {
            Window field = Caret.FocusedWindow(Window.Foreground());
            for (int step = 0; step < keys * StepsPerKey; step++)
            {
                if (!field.Answers(longestMs - typing.ElapsedMilliseconds)) break;
            }
            return field;
        }

        // On a busy computer, a program may answer more than once in a step, and be a few keys behind after all of them. It is
        // told to paint only once it has no key left.
        internal static void LetFinish(long longestMs)
        {
            Stopwatch waiting = Stopwatch.StartNew();
            Window field = Caret.FocusedWindow(Window.Foreground());
            field.MarkUnpainted();
            for (int step = 0; step < MostStepsToPaint && field.IsUnpainted; step++)
            {
                if (!field.Answers(Math.Min(longestMs, LongestPaintMs) - waiting.ElapsedMilliseconds)) return;
            }
        }

        internal static void Hold(ushort[] keys, bool down)
        {
            lock (Held)
            {
                Held.RemoveAll(key => Array.IndexOf(keys, key) >= 0);
                Send(new List<Input>(Array.ConvertAll(keys, key => KeyEvent(key, down))));
                if (down) Held.AddRange(keys);
            }
        }

        // A mouse event that moves nothing, and still makes this the process that sent the last input.
        internal static void SendEmptyInput()
        {
            TrySend(new List<Input> { new Input() });
        }

        // A modifier that is left down stays down for the whole desktop.
        internal static void LetGoOfEverything()
        {
            lock (Held) TrySend(Held.ConvertAll(key => KeyEvent(key, false)));
        }
    }
}
