// Reads PowerShell as PowerShell does, and runs none of it. A tree names its parts as PowerShell's own documentation does.
using System;
using System.Collections;
using System.Collections.Generic;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text;

namespace Dorvane
{
    static class Scripts
    {
        const string Language = "System.Management.Automation.Language.";

        public static Reply Parse(Argument argument)
        {
            Assembly automation = Array.Find(
                AppDomain.CurrentDomain.GetAssemblies(), each => each.GetName().Name == "System.Management.Automation");
            Type parser = automation.GetType(Language + "Parser", true);
            MethodInfo parse = Array.Find(
                parser.GetMethods(), each => each.Name == "ParseInput" && each.GetParameters().Length == 3);
            var results = new object[] { argument.Text(0), null, null };
            object tree = parse.Invoke(null, results);
            bool isWhole = ((Array)results[2]).Length == 0;
            return new Reply
            {
                { "ok", isWhole },
                { "tree", isWhole ? Node(tree) : null },
                { "bare", WithoutComments((string)results[0], (IEnumerable)results[1]) },
            };
        }

        static string WithoutComments(string script, IEnumerable tokens)
        {
            var bare = new StringBuilder();
            int end = 0;
            foreach (object token in tokens)
            {
                if (Get(token, "Kind").ToString() != "Comment") continue;
                int[] place = Place(token);
                bare.Append(script, end, place[0] - end).Append('\n');
                end = place[1];
            }
            return bare.Append(script, end, script.Length - end).ToString();
        }

        static object Get(object owner, string property)
        {
            return owner.GetType().GetProperty(property).GetValue(owner, null);
        }

        static int[] Place(object part)
        {
            object extent = Get(part, "Extent");
            return new[] { (int)Get(extent, "StartOffset"), (int)Get(extent, "EndOffset") };
        }

        static object Node(object part)
        {
            // What is nested too deep shall fail, and not end the helper.
            RuntimeHelpers.EnsureSufficientExecutionStack();
            string name = part.GetType().Name;
            var node = new Reply { { "is", name.Substring(0, name.Length - "Ast".Length) } };
            foreach (PropertyInfo property in part.GetType().GetProperties())
            {
                // To find out what a type is, it could be loaded.
                if (property.Name == "Parent" || property.Name == "StaticType") continue;
                object value = Plain(property.GetValue(part, null));
                if (value != null) node[property.Name] = value;
            }
            // As it is written in the text that it is put into.
            object parent = Get(part, "Parent");
            bool isPutIn = parent != null && parent.GetType().Name.StartsWith("Expandable");
            return isPutIn ? node.With("Text", Get(Get(part, "Extent"), "Text")) : node;
        }

        // Null for what says nothing of the script.
        static object Plain(object value)
        {
            if (value == null || value.Equals(false)) return null;
            Type type = value.GetType();
            if (type.Name.EndsWith("Ast")) return Node(value);
            if (type.Name.StartsWith("Tuple")) return new[] { Plain(Get(value, "Item1")), Plain(Get(value, "Item2")) };
            if (value is bool || value is string) return value;
            bool isName = type.GetInterface(Language + "ITypeName") != null || type.Name == "VariablePath";
            if (isName || type.IsEnum || type.IsValueType) return value.ToString();
            if (!(value is IEnumerable)) return null;
            var list = new List<object>();
            foreach (object each in (IEnumerable)value) list.Add(Plain(each));
            return list.Count > 0 ? list : null;
        }
    }
}
