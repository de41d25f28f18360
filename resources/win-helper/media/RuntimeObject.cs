// An object of the Windows Runtime, used by reflection: compiling against it would need the Windows SDK.
using System;
using System.Collections.Generic;
using System.Reflection;
using System.Threading.Tasks;

namespace Dorvane
{
    sealed class RuntimeObject
    {
        const int AnswerWaitMs = 1200;
        const string Extensions =
            "System.WindowsRuntimeSystemExtensions, System.Runtime.WindowsRuntime, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";

        public readonly object Value;
        // The declared type. The value's own is often just "a COM object", which has no members to find.
        readonly Type type;

        RuntimeObject(object value, Type type)
        {
            Value = value;
            this.type = type;
        }

        // For calling the static methods of a class. Throws on a Windows that lacks it.
        public static RuntimeObject Class(string space, string name)
        {
            return new RuntimeObject(null, Type.GetType(space + "." + name + ", " + space + ", ContentType=WindowsRuntime", true));
        }

        public RuntimeObject Call(string method)
        {
            MethodInfo found = type.GetMethod(method, Type.EmptyTypes);
            return new RuntimeObject(found.Invoke(Value, null), found.ReturnType);
        }

        public string Text(string property)
        {
            return Convert.ToString(type.GetProperty(property).GetValue(Value, null));
        }

        // The result of an IAsyncOperation<T>.
        public RuntimeObject Await()
        {
            Type resultType = type.GetGenericArguments()[0];
            MethodInfo asTask = Array.Find(Type.GetType(Extensions, true).GetMethods(), method =>
                method.Name == "AsTask" &&
                method.GetParameters().Length == 1 &&
                method.GetParameters()[0].ParameterType.Name == "IAsyncOperation`1");
            var task = (Task)asTask.MakeGenericMethod(resultType).Invoke(null, new[] { Value });
            if (!task.Wait(AnswerWaitMs)) throw new Refusal("the media session did not answer in time");
            object result = typeof(Task<>).MakeGenericType(resultType).GetProperty("Result").GetValue(task, null);
            return new RuntimeObject(result, resultType);
        }

        // The items of an IReadOnlyList<T>.
        public List<RuntimeObject> Items()
        {
            MethodInfo wrap = typeof(RuntimeObject).GetMethod("WrapEach", BindingFlags.NonPublic | BindingFlags.Static);
            return (List<RuntimeObject>)wrap.MakeGenericMethod(type.GetGenericArguments()).Invoke(null, new[] { Value });
        }

        static List<RuntimeObject> WrapEach<T>(IReadOnlyList<T> list)
        {
            var items = new List<RuntimeObject>();
            for (int index = 0; index < list.Count; index++) items.Add(new RuntimeObject(list[index], typeof(T)));
            return items;
        }
    }
}
