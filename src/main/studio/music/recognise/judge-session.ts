// Whether the title that a player reports is a song's name, or only that of a video.
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { MediaSession } from '../../../abilities/desktop/system/media-session.ts';

type SessionKind = 'nothing' | 'music-app' | 'browser-music' | 'browser-video' | 'video-app' | 'other';

export interface SessionVerdict {
  kind: SessionKind;
  /** The title may be taken as the song. */
  trust: boolean;
  /** From 0 to 1. */
  confidence: number;
  note: string;
}

// Found anywhere in the identifier that Windows gives an app.
const MUSIC_APP =
  /spotify|applemusic|apple music|itunes|zunemusic|deezer|tidal|amazon music|amazonmusic|amazonmobilellc|anghami|musicbee|foobar2000|aimp|winamp|soundcloud|pandora|qobuz|audirvana|mediamonkey|dopamine|clementine|strawberry|youtube music|youtubemusic|ytmdesktop|cinhimbnkkaeohfgghhklpknlkffjgod|boomplay|audiomack/i;
const BROWSER =
  /chrome|chromium|msedge|microsoftedge|firefox|308046b0af4a39cb|brave|opera|vivaldi|yandex|librewolf|waterfox|thebrowser/i;
const VIDEO_APP =
  /vlc|zunevideo|movies ?(?:&|and) ?tv|mpv|potplayer|mpc-hc|mpc-be|kmplayer|netflix|primevideo|amazonvideo|disney|instagram|tiktok|bytedance|facebook|whatsapp|telegram|twitter|snapchat|kodi|shahid|watchit|youtube(?! ?music)/i;

const MUSIC_HOSTS = [
  ...wordSet(`open.spotify.com music.youtube.com music.apple.com soundcloud.com deezer.com tidal.com
    music.amazon.com music.amazon.co.uk music.amazon.de anghami.com bandcamp.com pandora.com qobuz.com
    audiomack.com boomplay.com`),
];

const KNOWN_LABELS: readonly (readonly [RegExp, string])[] = [
  [/308046b0af4a39cb|firefox/i, 'Firefox'],
  [/msedge|microsoftedge/i, 'Edge'],
  [/chrome/i, 'Chrome'],
  [/spotify/i, 'Spotify'],
  [/applemusic/i, 'Apple Music'],
  [/zunemusic/i, 'Media Player'],
];

const MAX_TITLE_CHARS = 60;

export function appLabel(app: string): string {
  if (!app.trim()) return 'something';
  const known = KNOWN_LABELS.find(([pattern]) => pattern.test(app));
  if (known) return known[1];
  const name = app
    .trim()
    .replace(/!.*$/s, '')
    .replace(/_[a-z\d]{10,}$/i, '')
    .replace(/\.exe$/i, '');
  return name.split('.').at(-1) || name;
}

function isMusicSite(address: string | undefined): boolean {
  const host = URL.parse(address ?? '')?.hostname;
  return host !== undefined && MUSIC_HOSTS.some((music) => liesAt(host, music));
}

/** `audibleTabs` are the addresses of the browser tabs that make sound. */
export function judgeSession(
  status: MediaSession | null,
  audibleTabs: readonly string[] = [],
): SessionVerdict {
  const title = status?.title.trim() ?? '';
  if (!status || !title || (status.status !== 'playing' && status.status !== 'paused'))
    return { kind: 'nothing', trust: false, confidence: 0, note: 'no player on this PC reported a song' };

  const label = appLabel(status.app);
  const hasArtist = status.artist.trim() !== '';
  const cut = title.length > MAX_TITLE_CHARS ? `${cutText(title, MAX_TITLE_CHARS - 1)}…` : title;
  const trusted = (kind: SessionKind, confidence: number, note = `${label} is playing "${title}"`) => ({
    kind,
    trust: true,
    confidence,
    note,
  });
  const doubted = (kind: SessionKind, note: string) => ({ kind, trust: false, confidence: 0, note });

  if (MUSIC_APP.test(status.app)) return trusted('music-app', hasArtist ? 1 : 0.85);
  if (BROWSER.test(status.app)) {
    return audibleTabs.some(isMusicSite)
      ? trusted('browser-music', hasArtist ? 0.95 : 0.7, `a music player in ${label} is playing "${title}"`)
      : doubted(
          'browser-video',
          `${label} is playing a video ("${cut}") — a video's title is not the song's name`,
        );
  }
  if (VIDEO_APP.test(status.app))
    return doubted('video-app', `${label} is playing a video ("${cut}") — its title is not the song's name`);
  return hasArtist
    ? trusted('other', 0.8)
    : doubted('other', `${label} is playing "${cut}" with no artist — probably not a song title`);
}
