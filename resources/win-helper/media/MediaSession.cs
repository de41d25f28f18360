// A player, as Windows' own media overlay knows it.
using System.Collections.Generic;
using System.Text.RegularExpressions;

namespace Dorvane
{
    sealed class MediaSession
    {
        readonly RuntimeObject session;

        MediaSession(RuntimeObject session)
        {
            this.session = session;
        }

        // Asked for anew each time: one that is kept goes stale as players come and go.
        static RuntimeObject Manager()
        {
            return RuntimeObject
                .Class("Windows.Media.Control", "GlobalSystemMediaTransportControlsSessionManager")
                .Call("RequestAsync")
                .Await();
        }

        // Throws where Windows has no media sessions.
        public static List<MediaSession> All()
        {
            return Manager().Call("GetSessions").Items().ConvertAll(each => new MediaSession(each));
        }

        // The one that plays, else the one that the media keys would reach, else null. Throws like `All`.
        public static MediaSession Current()
        {
            RuntimeObject chosen = Manager().Call("GetCurrentSession");
            MediaSession current = chosen.Value == null ? null : new MediaSession(chosen);
            if (current != null && current.Status == "playing") return current;
            return All().Find(each => each.Status == "playing") ?? current;
        }

        // Free of the protocol's separators, since it comes back inside an id.
        public string Name
        {
            get { return Regex.Replace(Work.Attempt(() => session.Text("SourceAppUserModelId")) ?? "", @"[|\t\r\n]", " "); }
        }

        // "playing", "paused", "stopped", "changing", "opened" or "closed".
        public string Status
        {
            get { return Work.Attempt(() => session.Call("GetPlaybackInfo").Text("PlaybackStatus").ToLowerInvariant()) ?? "closed"; }
        }

        // Names the player and what it holds, so that something the user has since put on is not resumed.
        public string Id()
        {
            Reply now = Describe();
            uint hash = 17;
            foreach (char unit in now["title"] + "\n" + now["artist"]) hash = unchecked(hash * 31 + unit);
            return Name + "~" + hash.ToString("x8");
        }

        public Reply Describe()
        {
            RuntimeObject media = Work.Attempt(() => session.Call("TryGetMediaPropertiesAsync").Await());
            return new Reply
            {
                { "app", Name },
                { "status", Status },
                { "title", Work.Attempt(() => media.Text("Title")) ?? "" },
                { "artist", Work.Attempt(() => media.Text("Artist")) ?? "" },
            };
        }

        // `action` is "Play", "Pause", "Stop", "TogglePlayPause", "SkipNext" or "SkipPrevious".
        public bool Try(string action)
        {
            return Work.Attempt(() => (bool)session.Call("Try" + action + "Async").Await().Value);
        }
    }
}
