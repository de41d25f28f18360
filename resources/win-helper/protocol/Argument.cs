// A request's argument: fields joined by "|". A field that is missing reads as empty.
using System;
using System.Globalization;
using System.Text;

namespace Dorvane
{
    sealed class Argument
    {
        public readonly string[] Fields;

        public Argument(string text)
        {
            Fields = text.Split('|');
        }

        public string Word(int index)
        {
            return index < Fields.Length ? Fields[index] : "";
        }

        // Free text arrives as Base64 of UTF-16LE.
        public string Text(int index)
        {
            return Encoding.Unicode.GetString(Convert.FromBase64String(Word(index)));
        }

        public int Number(int index)
        {
            return checked((int)Whole(Word(index)));
        }

        public IntPtr Handle(int index)
        {
            return new IntPtr(Whole(Word(index)));
        }

        public static long Whole(string digits)
        {
            if (digits == "") return 0;
            long number;
            if (long.TryParse(digits, NumberStyles.Integer, CultureInfo.InvariantCulture, out number)) return number;
            throw new Refusal("\"" + digits + "\" is not a whole number");
        }
    }
}
