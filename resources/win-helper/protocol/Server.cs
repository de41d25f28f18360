// The line protocol: reads requests, runs each in its lane, and writes the replies as they come.
using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.IO;
using System.Reflection;
using System.Text;
using System.Threading;

namespace Dorvane
{
    public sealed class Server
    {
        // A program that hangs keeps the thread of every request that asks it something.
        const int MostRequestsAtOnce = 64;

        enum Lane { Free, Shell, Keys, Media }

        sealed class Route
        {
            public Lane Lane;
            public Func<Argument, Reply> Answer;
        }

        readonly Dictionary<string, Route> routes = new Dictionary<string, Route>();
        readonly Dictionary<Lane, BlockingCollection<Action>> queues = new Dictionary<Lane, BlockingCollection<Action>>();
        // The raw streams, so that neither the console's code page nor PowerShell's formatting has a say.
        readonly TextReader input = new StreamReader(Console.OpenStandardInput(), new UTF8Encoding(false));
        readonly TextWriter output = new StreamWriter(Console.OpenStandardOutput(), new UTF8Encoding(false));
        int running;

        // `method` is "Class.Method" of a static method that takes an Argument and returns a Reply.
        public void Add(string command, string lane, string method)
        {
            string[] names = method.Split('.');
            Type owner = typeof(Server).Assembly.GetType("Dorvane." + names[0], true);
            routes.Add(command, new Route
            {
                Lane = (Lane)Enum.Parse(typeof(Lane), lane),
                Answer = (Func<Argument, Reply>)Delegate.CreateDelegate(typeof(Func<Argument, Reply>), owner, names[1]),
            });
        }

        // Returns when the input closes.
        public void Run()
        {
            StartQueue(Lane.Keys);
            StartQueue(Lane.Media);
            WriteLine("ready");
            try
            {
                AnswerRequests();
            }
            finally
            {
                Keyboard.LetGoOfEverything();
            }
        }

        void AnswerRequests()
        {
            string line;
            while ((line = input.ReadLine()) != null)
            {
                string[] parts = line.Split(new[] { '\t' }, 3);
                if (parts.Length < 2) continue;
                try
                {
                    Dispatch(parts[0], parts[1], new Argument(parts.Length > 2 ? parts[2] : ""));
                }
                catch (Exception error)
                {
                    Send(parts[0], Reply.Failed(error));
                }
            }
        }

        void StartQueue(Lane lane)
        {
            var queue = new BlockingCollection<Action>();
            queues.Add(lane, queue);
            Work.Start(() =>
            {
                foreach (Action job in queue.GetConsumingEnumerable()) job();
            });
        }

        void Dispatch(string id, string command, Argument argument)
        {
            Route route;
            if (!routes.TryGetValue(command, out route)) throw new Refusal("unknown command \"" + command + "\"");
            if (queues.ContainsKey(route.Lane))
            {
                queues[route.Lane].Add(() => Send(id, Answer(route, argument)));
                return;
            }
            if (Volatile.Read(ref running) >= MostRequestsAtOnce) throw new Refusal("too many requests are still running");
            Interlocked.Increment(ref running);
            Work.Start(() =>
            {
                Reply reply = Answer(route, argument);
                Interlocked.Decrement(ref running);
                Send(id, reply);
            }, route.Lane == Lane.Shell ? ApartmentState.STA : ApartmentState.MTA);
        }

        static Reply Answer(Route route, Argument argument)
        {
            try
            {
                return route.Answer(argument);
            }
            catch (Exception error)
            {
                return Reply.Failed(error);
            }
        }

        void Send(string id, Reply reply)
        {
            WriteLine(id + "\t" + Json.Write(reply));
        }

        void WriteLine(string line)
        {
            lock (output)
            {
                try
                {
                    output.Write(line + "\n");
                    output.Flush();
                }
                catch (IOException)
                {
                    // Nobody is listening any more, and the input is about to close too.
                }
            }
        }
    }
}
