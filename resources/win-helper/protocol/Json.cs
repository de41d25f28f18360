// Writes JSON on one line and in plain ASCII, whatever the user's language and number format.
using System;
using System.Collections;
using System.Globalization;
using System.Text;

namespace Dorvane
{
    static class Json
    {
        public static string Write(object value)
        {
            var json = new StringBuilder();
            Append(json, value);
            return json.ToString();
        }

        static void Append(StringBuilder json, object value)
        {
            if (value == null) json.Append("null");
            else if (value is bool) json.Append((bool)value ? "true" : "false");
            else if (value is int || value is long) json.Append(Convert.ToString(value, CultureInfo.InvariantCulture));
            else if (value is double) AppendNumber(json, (double)value);
            else if (value is string) AppendText(json, (string)value);
            else if (value is IDictionary) AppendObject(json, (IDictionary)value);
            else if (value is IEnumerable) AppendList(json, (IEnumerable)value);
            else AppendText(json, value.ToString());
        }

        static void AppendNumber(StringBuilder json, double number)
        {
            bool isFinite = !double.IsNaN(number) && !double.IsInfinity(number);
            json.Append(isFinite ? number.ToString("R", CultureInfo.InvariantCulture) : "null");
        }

        static void AppendText(StringBuilder json, string text)
        {
            json.Append('"');
            foreach (char unit in text)
            {
                if (unit == '"' || unit == '\\') json.Append('\\').Append(unit);
                else if (unit < ' ' || unit > '~') json.Append("\\u").Append(((int)unit).ToString("x4"));
                else json.Append(unit);
            }
            json.Append('"');
        }

        static void AppendObject(StringBuilder json, IDictionary fields)
        {
            string separator = "";
            json.Append('{');
            foreach (DictionaryEntry field in fields)
            {
                AppendText(json.Append(separator), (string)field.Key);
                Append(json.Append(':'), field.Value);
                separator = ",";
            }
            json.Append('}');
        }

        static void AppendList(StringBuilder json, IEnumerable items)
        {
            string separator = "";
            json.Append('[');
            foreach (object item in items)
            {
                Append(json.Append(separator), item);
                separator = ",";
            }
            json.Append(']');
        }
    }
}
