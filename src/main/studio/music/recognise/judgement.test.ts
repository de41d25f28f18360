import { expect, it } from 'vitest';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { explainMiss, type MissFacts } from './explain-miss.ts';
import { appLabel, judgeSession } from './judge-session.ts';
import { preferFirst } from './prefer-first.ts';

const MUSIC_TAB = 'https://music.youtube.com/watch?v=1';
const LONG = 'x'.repeat(80);

it.each([
  ['Spotify.exe', 'X', [], 'music-app', 1, 'Spotify is playing "T"'],
  ['YouTube Music Desktop App', '', [], 'music-app', 0.85, 'is playing "T"'],
  ['chrome', 'X', [MUSIC_TAB], 'browser-music', 0.95, 'a music player in Chrome is playing "T"'],
  ['chrome', 'X', ['https://www.youtube.com/'], 'browser-video', 0, "a video's title is not the song's name"],
  ['vlc.exe', 'X', [], 'video-app', 0, "its title is not the song's name"],
  ['Vendor.Player_abc123def456!App', 'X', [], 'other', 0.8, 'Player is playing "T"'],
  ['Vendor.Player_abc123def456!App', '', [], 'other', 0, 'with no artist'],
])('judges %s by "%s" with %j', (app, artist, tabs, kind, confidence, note) => {
  const verdict = judgeSession({ app, artist, title: ' T ', status: 'paused' }, tabs);
  expect(verdict).toMatchObject({ kind, confidence, trust: confidence > 0 });
  expect(verdict.note).toContain(note);
});

it('says nothing of a player that is stopped, and shortens a long title', () => {
  expect(judgeSession({ app: 'spotify', artist: '', title: 'T', status: 'stopped' }).kind).toBe('nothing');
  const { note } = judgeSession({ app: 'vlc', artist: '', title: LONG, status: 'playing' });
  expect(note).toContain(`("${LONG.slice(0, 59)}…")`);
  expect(appLabel('')).toBe('something');
});

const heard = {
  pcm: new Float32Array(1),
  source: 'loopback',
  ms: 1,
  level: 0.1,
} as const;
const shazam = (note: string, skipped = false) =>
  ({ source: 'shazam', ok: false, note, ms: 1, skipped }) as const;
const lyrics = (note: string, skipped = false) =>
  ({ source: 'lyrics', ok: false, note, ms: 1, skipped }) as const;
const SILENT = { loopback: 'silent', microphone: 'silent' } as const;

it.each<[Partial<MissFacts>, string]>([
  [
    { ears: SILENT, hint: 'a river' },
    'nothing is playing here, and nothing I have heard before matches "a river"',
  ],
  [{ tried: [shazam('browser: Chrome is not paired', true), lyrics('not loaded', true)] }, 'not loaded'],
  [
    { tried: [lyrics('your music is being fingerprinted now', true)] },
    'I could not listen to this PC or the microphone',
  ],
  [{ tried: [shazam('Shazam answered 500')] }, 'Shazam answered 500'],
  [{ hint: 'a river' }, 'nothing I have heard before matches "a river"'],
  [{ heard, quick: { status: 'no-match', quiet: false } }, 'Shazam did not recognise this song'],
  [
    {
      heard,
      quick: { status: 'cancelled', quiet: false },
      tried: [shazam('cancelled', true), lyrics('no words')],
    },
    'no words',
  ],
  [{ heard }, 'I heard something but could not place it'],
])('explains %j', (facts, reason) => {
  const miss = { tried: [], heard: null, hint: '', quick: null, ears: null, ...facts };
  expect(fillPlaceholders(explainMiss(miss))).toBe(reason);
});

it('prefers one search, and waits for it before it takes the other', async () => {
  const later = <Value>(value: Value) => new Promise<Value>((resolve) => setImmediate(resolve, value));
  const never = new Promise<string>(() => {});
  expect(await preferFirst(later('first'), Promise.resolve('second'))).toBe('first');
  expect(await preferFirst(Promise.resolve('first'), never)).toBe('first');
  expect(await preferFirst(Promise.reject(new Error('down')), later('second'))).toBe('second');
  expect(await preferFirst(null, later(null))).toBeNull();
});
