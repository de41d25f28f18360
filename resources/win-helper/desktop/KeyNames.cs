// The names of keys in a chord such as "ctrl+shift+t". They name positions, so Ctrl+V works on an Arabic layout too.
using System;
using System.Collections.Generic;
using System.Text.RegularExpressions;

namespace Dorvane
{
    static class KeyNames
    {
        public const ushort Backspace = 0x08, Tab = 0x09, Enter = 0x0D, CapsLock = 0x14;
        public const ushort Shift = 0xA0, RightShift = 0xA1, Ctrl = 0xA2, RightCtrl = 0xA3, Alt = 0xA4, RightAlt = 0xA5;
        public const ushort Win = 0x5B, RightWin = 0x5C;

        static readonly Dictionary<string, ushort> Codes = new Dictionary<string, ushort>();
        static readonly List<ushort> Extended = new List<ushort> { RightCtrl, RightAlt, RightWin };

        static KeyNames()
        {
            for (char letter = 'a'; letter <= 'z'; letter++) Add(0x41 + letter - 'a', letter.ToString());
            for (int digit = 0; digit <= 9; digit++) Add(0x30 + digit, digit.ToString());
            for (int digit = 0; digit <= 9; digit++) Add(0x60 + digit, "numpad" + digit);
            for (int number = 1; number <= 24; number++) Add(0x6F + number, "f" + number);

            Add(Ctrl, "ctrl control");
            Add(Shift, "shift");
            Add(Alt, "alt option");
            Add(Backspace, "backspace");
            Add(Tab, "tab");
            Add(Enter, "enter return");
            Add(CapsLock, "capslock");
            Add(0x13, "pause");
            Add(0x1B, "escape esc");
            Add(0x20, "space spacebar");
            Add(0x91, "scrolllock");
            Add(0xBA, "semicolon ;");
            Add(0xBB, "plus equal equals =");
            Add(0xBC, "comma ,");
            Add(0xBD, "minus -");
            Add(0xBE, "period dot .");
            Add(0xBF, "slash /");
            Add(0xC0, "grave backquote backtick `");
            Add(0xDB, "bracketleft leftbracket [");
            Add(0xDC, "backslash \\");
            Add(0xDD, "bracketright rightbracket ]");
            Add(0xDE, "quote apostrophe '");

            AddExtended(Win, "win windows meta cmd super");
            AddExtended(0x21, "pageup pgup");
            AddExtended(0x22, "pagedown pgdn");
            AddExtended(0x23, "end");
            AddExtended(0x24, "home");
            AddExtended(0x25, "left arrowleft");
            AddExtended(0x26, "up arrowup");
            AddExtended(0x27, "right arrowright");
            AddExtended(0x28, "down arrowdown");
            AddExtended(0x2C, "printscreen prtsc");
            AddExtended(0x2D, "insert ins");
            AddExtended(0x2E, "delete del");
            AddExtended(0x5D, "menu apps contextmenu");
            AddExtended(0x90, "numlock");
            AddExtended(0xA6, "browserback");
            AddExtended(0xA7, "browserforward");
            AddExtended(0xA8, "browserrefresh");
            AddExtended(0xAD, "volumemute");
            AddExtended(0xAE, "volumedown");
            AddExtended(0xAF, "volumeup");
            AddExtended(0xB0, "medianext");
            AddExtended(0xB1, "mediaprev mediaprevious");
            AddExtended(0xB2, "mediastop");
            AddExtended(0xB3, "mediaplaypause");
        }

        static void Add(int code, string names)
        {
            foreach (string name in names.Split(' ')) Codes.Add(name, (ushort)code);
        }

        // Without the "extended" flag these would be taken for their twins on the number pad.
        static void AddExtended(int code, string names)
        {
            Add(code, names);
            Extended.Add((ushort)code);
        }

        public static bool IsExtended(ushort key)
        {
            return Extended.Contains(key);
        }

        public static ushort[] Parse(string chord)
        {
            if (chord.Trim() == "") throw new Refusal("no key was named");
            // In "ctrl++" the last one is the key.
            string[] names = Regex.Replace(chord, @"(^|\+)\s*\+\s*$", "$1plus").Split('+');
            return Array.ConvertAll(names, name =>
            {
                ushort key;
                if (Codes.TryGetValue(name.Trim().ToLowerInvariant(), out key)) return key;
                throw new Refusal("unknown key \"" + name + "\"");
            });
        }
    }
}
