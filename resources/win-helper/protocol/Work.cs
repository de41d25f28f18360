// Threads and waiting. Any call into another program can hang or throw, and neither may end the helper.
using System;
using System.Diagnostics;
using System.Threading;

namespace Dorvane
{
    static class Work
    {
        const int PollMs = 20;

        public static Thread Start(Action work, ApartmentState apartment = ApartmentState.MTA)
        {
            var thread = new Thread(() =>
            {
                try
                {
                    Dpi.UsePhysicalPixelsOnThisThread();
                    work();
                }
                catch (Exception error)
                {
                    Console.Error.WriteLine(Reply.Describe(error));
                }
            });
            thread.IsBackground = true;
            thread.SetApartmentState(apartment);
            thread.Start();
            return thread;
        }

        // False when the work is still going on after `ms`; it is left to itself then. A failure is thrown here.
        public static bool Finishes(int ms, Action work)
        {
            Exception failure = null;
            Thread thread = Start(() =>
            {
                try
                {
                    work();
                }
                catch (Exception error)
                {
                    failure = error;
                }
            });
            if (!thread.Join(ms)) return false;
            if (failure != null) throw new Refusal(Reply.Describe(failure));
            return true;
        }

        // Null when the reading fails, or takes longer than `ms`.
        public static T Within<T>(int ms, Func<T> read) where T : class
        {
            T result = null;
            return Finishes(ms, () => { result = Attempt(read); }) ? result : null;
        }

        // For a detail that a reply can do without: null, false or zero when reading it fails.
        public static T Attempt<T>(Func<T> read)
        {
            try
            {
                return read();
            }
            catch (Exception)
            {
                return default(T);
            }
        }

        public static bool Until(int ms, Func<bool> condition)
        {
            Stopwatch clock = Stopwatch.StartNew();
            while (!condition())
            {
                if (clock.ElapsedMilliseconds >= ms) return false;
                Thread.Sleep(PollMs);
            }
            return true;
        }
    }
}
