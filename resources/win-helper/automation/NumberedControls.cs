// The controls that readings have listed, by the number that each was given. No number is given twice, so that one from an
// earlier reading never means another control, in another window say.
using System;
using System.Collections.Generic;

namespace Dorvane
{
    static class NumberedControls
    {
        // A window is also read to judge each press, and to see whether that changed it. This must not outdate what was listed
        // before.
        const int ReadingsOfEachWindow = 24;

        sealed class Reading
        {
            public Window Window;
            public int First;
            public List<Control> Controls;
        }

        static readonly List<Reading> Readings = new List<Reading>();
        static int next = 1;

        // The number of the first one. The others follow.
        public static int Add(Window window, List<Control> controls)
        {
            lock (Readings)
            {
                var reading = new Reading { Window = window, First = next, Controls = controls };
                next += controls.Count;
                Readings.RemoveAll(each => !each.Window.Exists);
                List<Reading> ofWindow = Readings.FindAll(each => each.Window.Handle == window.Handle);
                if (ofWindow.Count >= ReadingsOfEachWindow) Readings.Remove(ofWindow[0]);
                Readings.Add(reading);
                return reading.First;
            }
        }

        static Reading ReadingOf(int number)
        {
            Reading reading;
            lock (Readings) reading = Readings.Find(each => number >= each.First && number < each.First + each.Controls.Count);
            if (reading != null) return reading;
            throw new Refusal("there is no control " + number + " in the latest readings; read the window again");
        }

        // As it is now.
        public static Control Find(int number)
        {
            Reading reading = ReadingOf(number);
            return reading.Controls[number - reading.First].Refreshed();
        }

        public static Window WindowOf(int number)
        {
            return ReadingOf(number).Window;
        }
    }
}
