// From the key, a dictation and the agent to the song's name in its circle.
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useDictation } from '../../../../../test/support/dictation/use-dictation.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { EarPage } from '../../../../../test/support/music/ear-page.ts';
import { tune } from '../../../../../test/support/music/tunes.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { SongCircle } from '../../../../shared/song/listening.ts';
import { songKey } from '../../../shell/hotkeys/slots.ts';
import { getPillWindow } from '../../../shell/panels/bar/bar-window.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { registerMusic, stopMusic } from '../register.ts';
import { namesPlayingSong } from '../spoken/take-requests.ts';
import { nameSong, runningLookup } from './name-song.ts';
import { songCircleRect } from './song-circle.ts';

const road = useDictation();

let unregister = () => {};
let ear: EarPage;
let lines: string[];

beforeEach(() => {
  lines = consoleLines();
  unregister = registerMusic();
  ear = new EarPage(road().api.host);
  setSettings({ songWebLookup: false, songAutoPlay: false });
});
afterEach(() => {
  stopMusic();
  unregister();
});

function shown() {
  const circles = road().api.host.windows.named('song-circle')?.payloads('song:circle') ?? [];
  return (circles as SongCircle[]).map(({ text, phase }) => ({ text: fillPlaceholders(text), phase }));
}
const lastShown = () => shown().at(-1);
const playInSpotify = (title: string) =>
  road().peer.always('media', {
    supported: true,
    ok: true,
    after: { app: 'Spotify.exe', title, artist: 'The Waves', status: 'playing' },
  });

describe('the song key', () => {
  it('names what a music app plays without listening, and later finds it by a description', async () => {
    playInSpotify('Blue River');
    songKey.current?.nameSong();
    await vi.waitUntil(() => lastShown()?.phase === 'done');
    expect(lastShown()?.text).toBe('This is Blue River by The Waves');
    expect(ear.listened).toEqual([]);
    await vi.waitUntil(() => !runningLookup());

    await nameSong('the river one from the waves');
    expect(lastShown()).toEqual({ text: 'This might be Blue River by The Waves', phase: 'done' });
  });

  it('stops the lookup when it is pressed again, and nothing more is shown', async () => {
    ear.heard = { loopback: tune(1, 10) };
    const looking = nameSong();
    await nameSong('another');
    runningLookup()?.abort();
    songKey.current?.showFailed('Stopped');
    await looking;
    expect(lastShown()).toEqual({ text: 'Stopped', phase: 'failed' });
    expect(shown().filter(({ text }) => text.includes('another'))).toEqual([]);
    expect(runningLookup()).toBeNull();
  });
});

it('keeps the words of a lookup out of the log', async () => {
  await nameSong('sweet');
  expect(lastShown()?.text).toBe('I heard "sweet" but web lookups are switched off in Settings');
  expect(lines.join('\n')).not.toContain('sweet');
});

describe('a dictation that asks for the song', () => {
  it.each([
    ['I love this part. What song is this?', ['I love this part.']],
    ['إيه اسم الأغنية دي', []],
  ])('"%s" types %j', async (heard, typed) => {
    playInSpotify('Blue River');
    road().configure({ language: { ...getSettings().language, languages: ['en', 'ar'] } });
    await road().dictate(heard);
    await vi.waitUntil(() => lastShown()?.phase === 'done');
    expect(road().pasted.map((text) => text.trim())).toEqual(typed);
  });
});

it('takes the question from the agent, and leaves it other requests', async () => {
  playInSpotify('Blue River');
  expect(namesPlayingSong('write a song like this')).toBe(false);
  expect(namesPlayingSong('Dorvane, tell me who sings this')).toBe(true);
  await vi.waitUntil(() => lastShown()?.phase === 'done');
});

it('shows the circle above the bar, or below it at the top of the screen', () => {
  const bar = getPillWindow();
  const area = road().api.host.screen.primaryDisplay().workArea;
  const centred = Math.round(area.x + (area.width - 340) / 2);
  bar?.hide();
  expect(songCircleRect()).toEqual({
    x: centred,
    y: area.y + area.height - 132 - 96,
    width: 340,
    height: 132,
  });
  bar?.show();
  bar?.setBounds({ x: 500, y: 600, width: 420, height: 76 });
  expect(songCircleRect()).toMatchObject({ x: 540, y: 600 - 132 - 12 });
  bar?.setBounds({ x: 0, y: area.y + 4 });
  expect(songCircleRect()).toMatchObject({ x: 40, y: area.y + 4 + 76 + 12 });
});
