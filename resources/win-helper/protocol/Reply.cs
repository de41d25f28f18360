// What a request is answered with.
using System;
using System.Collections.Generic;
using System.Reflection;

namespace Dorvane
{
    // A request that cannot be carried out, with the reason as its reply will give it.
    sealed class Refusal : Exception
    {
        public Refusal(string reason) : base(reason) { }
    }

    // One JSON object. A field whose value is null is written as null.
    sealed class Reply : Dictionary<string, object>
    {
        public static Reply Done()
        {
            return new Reply { { "ok", true } };
        }

        public static Reply Failed(string reason)
        {
            return new Reply { { "ok", false }, { "error", reason } };
        }

        public static Reply Failed(Exception error)
        {
            return Failed(Describe(error));
        }

        public static string Describe(Exception error)
        {
            while ((error is TargetInvocationException || error is AggregateException) && error.InnerException != null)
            {
                error = error.InnerException;
            }
            return string.IsNullOrEmpty(error.Message) ? error.GetType().Name : error.Message;
        }

        public Reply With(string field, object value)
        {
            this[field] = value;
            return this;
        }
    }
}
