// The commands that pause, resume and steer what is playing, and set the volume.
using System;
using System.Collections.Generic;

namespace Dorvane
{
    static class MediaCommands
    {
        const int ChangeWaitMs = 1500;
        // A player reports "paused" a moment after it has agreed to pause.
        const int PauseWaitMs = 400;

        static readonly Dictionary<string, string> SessionActions = new Dictionary<string, string>
        {
            { "play", "Play" }, { "pause", "Pause" }, { "toggle", "TogglePlayPause" },
            { "next", "SkipNext" }, { "previous", "SkipPrevious" }, { "stop", "Stop" },
        };

        // Headphones may be plugged in meanwhile, and the device to unmute is the one that was muted.
        static Speakers mutedByUs;

        public static Reply Pause(Argument argument)
        {
            var paused = new List<string>();
            var reply = new Reply { { "paused", paused }, { "wasMuted", false } };
            if (argument.Word(0) == "mute") Mute(reply);

            List<MediaSession> sessions;
            try
            {
                sessions = MediaSession.All();
            }
            catch (Exception error)
            {
                return reply.With("mediaApi", false).With("why", Reply.Describe(error));
            }
            List<MediaSession> playing = sessions.FindAll(session => session.Status == "playing");
            List<MediaSession> agreed = playing.FindAll(session => session.Try("Pause"));
            Work.Until(PauseWaitMs, () => !agreed.Exists(session => session.Status == "playing"));
            paused.AddRange(agreed.ConvertAll(session => session.Id()));
            return reply.With("mediaApi", true).With("saw", sessions.Count).With("refused", playing.Count - agreed.Count);
        }

        static void Mute(Reply reply)
        {
            try
            {
                var speakers = new Speakers();
                reply["wasMuted"] = speakers.Muted;
                if (speakers.Muted) return;
                speakers.Muted = true;
                mutedByUs = speakers;
            }
            catch (Exception error)
            {
                // No mute was taken, so the caller has none to undo.
                reply.With("wasMuted", true).With("error", "could not mute the speakers: " + Reply.Describe(error));
            }
        }

        // The reply has an error only when an unmute was asked for and did not happen: the caller then asks again.
        public static Reply Resume(Argument argument)
        {
            var resumed = new List<string>();
            var reply = new Reply { { "resumed", resumed } };
            var ids = new List<string>(argument.Fields);
            ids.Remove("");
            if (ids.Remove("unmute")) Unmute(reply);
            if (ids.Count == 0) return reply;

            foreach (MediaSession session in Work.Attempt(() => MediaSession.All()) ?? new List<MediaSession>())
            {
                if (session.Status == "paused" && ids.Contains(session.Id()) && session.Try("Play")) resumed.Add(session.Name);
            }
            return reply;
        }

        static void Unmute(Reply reply)
        {
            Speakers speakers = mutedByUs;
            mutedByUs = null;
            try
            {
                (speakers ?? new Speakers()).Muted = false;
            }
            catch (Exception error)
            {
                reply["error"] = "could not unmute the speakers: " + Reply.Describe(error);
            }
        }

        public static Reply Drive(Argument argument)
        {
            string[] words = argument.Text(0).Split(':');
            string action = words[0];
            Reply reply = action == "status" || SessionActions.ContainsKey(action)
                ? DriveSession(action)
                : DriveSpeakers(action, words.Length > 1 ? (int)Argument.Whole(words[1]) : 0);
            Work.Attempt(() =>
            {
                var speakers = new Speakers();
                return reply.With("volume", speakers.Percent).With("muted", speakers.Muted);
            });
            return reply;
        }

        static Reply DriveSpeakers(string action, int points)
        {
            if (action == "mute" || action == "unmute") new Speakers().Muted = action == "mute";
            else if (action == "volumeup") new Speakers().Percent += points;
            else if (action == "volumedown") new Speakers().Percent -= points;
            else throw new Refusal("unknown media action \"" + action + "\"");
            return Reply.Done().With("supported", true);
        }

        static Reply DriveSession(string action)
        {
            MediaSession session;
            try
            {
                session = MediaSession.Current();
            }
            catch (Exception error)
            {
                return Reply.Failed(error).With("supported", false);
            }
            Reply before = session == null ? null : session.Describe();
            Reply after = before;
            Reply reply = Reply.Done();
            if (action != "status")
            {
                if (session == null) reply = Reply.Failed("nothing is playing");
                else if (IsAlready(action, session.Status)) reply = Reply.Done();
                else if (!session.Try(SessionActions[action])) reply = Reply.Failed(session.Name + " refused \"" + action + "\"");
                else Work.Until(ChangeWaitMs, () => HasChanged(before, after = session.Describe()));
            }
            return reply.With("supported", true).With("before", before).With("after", after);
        }

        static bool IsAlready(string action, string status)
        {
            return (action == "play" && status == "playing") || (action == "pause" && status == "paused");
        }

        static bool HasChanged(Reply before, Reply after)
        {
            return !Equals(after["status"], "changing") && Json.Write(before) != Json.Write(after);
        }
    }
}
