// Keeps keys from the program in front. Windows gives a registered chord to nobody but the window that registered it, and
// a keyboard hook, such as the one that Dorvane's shortcuts come from, hears it all the same.
using System;
using System.Collections.Generic;
using System.Text;
using System.Threading;

namespace Dorvane
{
    static class TakenKeys
    {
        const uint QuitMessage = 0x0012, HotkeyMessage = 0x0312;
        const uint AltFlag = 1, CtrlFlag = 2, ShiftFlag = 4, WinFlag = 8, AllFlags = 15;
        const uint Remove = 1, KeepKeyboardState = 4;
        // Apart from the numbers of the chords, which count from 1.
        const int HeldKeyNumber = 1000;
        const int StartWaitMs = 2000;
        const int LongestHoldMs = 125000;
        const int MostLayouts = 64;
        static readonly IntPtr MessagesOnly = new IntPtr(-3);

        sealed class Chord
        {
            public readonly string Name;
            public readonly ushort Key;
            public readonly uint Flags;

            public Chord(string name, ushort[] keys)
            {
                Name = name;
                Key = keys[keys.Length - 1];
                foreach (ushort modifier in keys) Flags |= FlagOf(modifier);
            }
        }

        static readonly object Changing = new object();
        static List<Chord> taken = new List<Chord>();
        static Thread keeper;
        static uint keeperId;

        static uint FlagOf(ushort key)
        {
            switch (key)
            {
                case KeyNames.Alt: return AltFlag;
                case KeyNames.Ctrl: return CtrlFlag;
                case KeyNames.Shift: return ShiftFlag;
                case KeyNames.Win: return WinFlag;
                default: return 0;
            }
        }

        // Takes these chords and no others. One that another program has taken before, or that types a character, is left.
        public static Reply Take(Argument argument)
        {
            var wanted = new List<Chord>();
            foreach (string name in argument.Fields)
            {
                Chord chord = Work.Attempt(() => new Chord(name, KeyNames.Parse(name)));
                if (chord != null && !TypesCharacter(chord)) wanted.Add(chord);
            }
            lock (Changing)
            {
                GiveBack();
                Keep(wanted);
                return Reply.Done().With("taken", taken.ConvertAll(chord => chord.Name));
            }
        }

        // For a chord that is meant for the program in front, though the user would reach us with it.
        public static void LetThrough(ushort[] keys, Action press)
        {
            lock (Changing)
            {
                List<Chord> all = taken;
                var pressed = new Chord("", keys);
                bool isTaken = all.Exists(chord => chord.Key == pressed.Key && chord.Flags == pressed.Flags);
                if (isTaken) GiveBack();
                try
                {
                    press();
                }
                finally
                {
                    if (isTaken) Keep(all);
                }
            }
        }

        // Keeps a key that is held down from repeating into the program in front. Answers once it has come up, with the number
        // of key presses that the program did not get.
        public static Reply HoldBack(Argument argument)
        {
            ushort[] keys = KeyNames.Parse(argument.Word(0));
            IntPtr window = NewMessageWindow();
            int kept = TakeWhileHeld(window, keys[keys.Length - 1]);
            Native.DestroyWindow(window);
            return Reply.Done().With("kept", kept);
        }

        // With any modifiers: a shortcut's key goes on repeating when Ctrl comes up first, and would then type.
        static int TakeWhileHeld(IntPtr window, ushort key)
        {
            for (int flags = 0; flags <= AllFlags; flags++) Native.RegisterHotKey(window, HeldKeyNumber + flags, (uint)flags, key);
            Work.Until(LongestHoldMs, () => Native.GetAsyncKeyState(key) >= 0);
            for (int flags = 0; flags <= AllFlags; flags++) Native.UnregisterHotKey(window, HeldKeyNumber + flags);
            int kept = 0;
            ThreadMessage press;
            while (Native.PeekMessage(out press, IntPtr.Zero, HotkeyMessage, HotkeyMessage, Remove)) kept++;
            return kept;
        }

        // AltGr is Ctrl+Alt to Windows. What it types on one of the user's keyboards has to stay theirs.
        static bool TypesCharacter(Chord chord)
        {
            if ((chord.Flags & (CtrlFlag | AltFlag)) != (CtrlFlag | AltFlag)) return false;
            var state = new byte[256];
            state[0x11] = state[0x12] = 0x80;
            if ((chord.Flags & ShiftFlag) != 0) state[0x10] = 0x80;
            var layouts = new IntPtr[MostLayouts];
            int count = Native.GetKeyboardLayoutList(MostLayouts, layouts);
            for (int index = 0; index < count; index++)
            {
                var text = new StringBuilder(8);
                if (Native.ToUnicodeEx(chord.Key, Native.MapVirtualKey(chord.Key, 0), state, text, 8, KeepKeyboardState, layouts[index]) != 0) return true;
            }
            return false;
        }

        static void Keep(List<Chord> wanted)
        {
            taken = new List<Chord>();
            if (wanted.Count == 0) return;
            var ready = new ManualResetEvent(false);
            var got = new List<Chord>();
            keeper = Work.Start(() => Serve(wanted, got, ready));
            if (ready.WaitOne(StartWaitMs)) taken = got;
        }

        // A chord can be registered and given back only from one thread, so each set has its own.
        static void Serve(List<Chord> wanted, List<Chord> got, ManualResetEvent ready)
        {
            keeperId = Native.GetCurrentThreadId();
            IntPtr window = NewMessageWindow();
            foreach (Chord chord in wanted)
            {
                if (Native.RegisterHotKey(window, got.Count + 1, chord.Flags, chord.Key)) got.Add(chord);
            }
            ready.Set();
            ThreadMessage message;
            while (Native.GetMessage(out message, IntPtr.Zero, 0, 0) > 0)
            {
                if (message.Kind == HotkeyMessage) TakeWhileHeld(window, got[message.First.ToInt32() - 1].Key);
            }
            for (int number = 1; number <= got.Count; number++) Native.UnregisterHotKey(window, number);
            Native.DestroyWindow(window);
        }

        // It never shows, and only receives what Windows says of the chords. (Wine needs one.)
        static IntPtr NewMessageWindow()
        {
            return Native.CreateWindowEx(0, "Static", "", 0, 0, 0, 0, 0, MessagesOnly, IntPtr.Zero, IntPtr.Zero, IntPtr.Zero);
        }

        static void GiveBack()
        {
            if (keeper == null) return;
            Native.PostThreadMessage(keeperId, QuitMessage, IntPtr.Zero, IntPtr.Zero);
            keeper.Join(StartWaitMs);
            keeper = null;
            taken = new List<Chord>();
        }
    }
}
