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

        // "Calculator" for "Microsoft.WindowsCalculator_8wekyb3d8bbwe!App", and null for what is no Store app's.
        public static string OfPackage(string id)
        {
            Match name = Regex.Match(id, @"(?:^|\.)(?:Windows|Microsoft)?([A-Za-z0-9-]+)_\w+!");
            return name.Success ? Regex.Replace(name.Groups[1].Value, "(?<=[a-z])(?=[A-Z])", " ") : null;
        }

        // Windows are titled "document - Program". The document's part says nothing about the program.
        public static string ProgramInTitle(string title)
        {
            string[] parts = Regex.Split(title, @" [-\u2013\u2014|] ");
            return parts[parts.Length - 1];
        }

        // With or without the ending of its file, or as the whole title.
        public static bool IsDocumentInTitle(string title, string name)
        {
            string program = ProgramInTitle(title);
            string document = title.Substring(0, title.Length - program.Length);
            return Same(title, name) || Same(document, name) || Same(Regex.Replace(document, @"\.\w{1,5}\W*$", ""), name);
        }
    }
}
