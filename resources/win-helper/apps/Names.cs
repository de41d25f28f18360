// Comparing the name that a user says with the names that programs go by.
using System.Text.RegularExpressions;

namespace Dorvane
{
    static class Names
    {
        // Lower case, without ".exe", and with one space between words. "+" and "#" count, for "Notepad++".
        public static string Fold(string name)
        {
            string lower = Regex.Replace((name ?? "").Trim().ToLowerInvariant(), @"\.exe$", "");
            return Regex.Replace(lower, @"[^\p{L}\p{N}+#]+", " ").Trim();
        }

        public static bool Same(string first, string second)
        {
            string folded = Fold(first).Replace(" ", "");
            return folded != "" && folded == Fold(second).Replace(" ", "");
        }

        // "Google Chrome" holds "chrome", and "WordPad" does not hold "word".
        public static bool Holds(string text, string words)
        {
            string folded = Fold(words);
            return folded != "" && (" " + Fold(text) + " ").Contains(" " + folded + " ");
        }

        // Windows are titled "document - Program". The document's part says nothing about the program.
        public static string ProgramInTitle(string title)
        {
            string[] parts = Regex.Split(title, @" [-\u2013\u2014|] ");
            return parts[parts.Length - 1];
        }
    }
}
