// The tools for videos on the web, against a scripted browser with real tabs to open, show and close.
import { beforeEach, expect, it, test } from 'vitest';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { speedUpClock } from '../../../../../test/support/fast-clock.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { asNumber, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { clipTool } from '../clips/clip-tool.ts';
import { youtubeTool } from '../youtube/youtube-tool.ts';

const api = useLocalApi();
const ID = 'soundonly';
/** No two tests share a kept transcript. */
let count = 10;
const newVideo = () => `${ID}${count++}`;
const watch = (id: string) => `https://www.youtube.com/watch?v=${id}`;

type Actions = Record<string, (args: UnknownRecord) => unknown>;

/** Its tabs are 1, 2, and so on. The last to be shown is in front. */
async function browser(urls: string[], actions: Actions) {
  const helper = await withScriptedHelper();
  const tabs = new Map(urls.map((url, at) => [at + 1, url]));
  let opened = urls.length;
  const state = { front: 1, shown: [] as number[] };
  const about = (tabId: number) => ({ tabId, url: tabs.get(tabId), active: tabId === state.front });
  const act = (params: UnknownRecord) => {
    const action = actions[asString(params.action)];
    if (!action) throw new Error('unknown command');
    return action(asRecord(params.args));
  };
  helper
    .on('tabs.list', () => [...tabs.keys()].map(about))
    .on('tabs.current', () => about(state.front))
    .on('tabs.open', ({ url }) => {
      tabs.set(++opened, asString(url));
      return about(opened);
    })
    .on('tabs.activate', ({ tabId }) => {
      state.front = asNumber(tabId);
      state.shown.push(state.front);
    })
    .on('tabs.close', ({ tabId }) => void tabs.delete(asNumber(tabId)))
    .on('youtube.run', act)
    .on('clips.run', act);
  return { state, tabs, helper };
}

const slice = (index: number, words: string) => ({
  index,
  startSec: index * 120,
  endSec: (index + 1) * 120,
  data: btoa(words),
});

/** A video of that many minutes, which is heard in two-minute slices. A slice without words fails. */
function soundOnly(id: string, minutes: number, slices: string[], more: Actions = {}): Actions {
  return {
    probe: () => ({ found: true, videoId: id, title: 'Bread', lengthSeconds: minutes * 60 }),
    audioStart: () => ({ started: true, rate: 2 }),
    audioTake: () => ({
      slices: slices
        .splice(0)
        .map((words, at) => slice(at, words))
        .toReversed(),
      done: true,
    }),
    audioStop: () => null,
    ...more,
  };
}

beforeEach(() => {
  consoleLines();
  api().provider.speech.always(({ audio }) => {
    const text = audio.toString();
    return text === 'lost' ? { status: 400 } : { fields: { segments: [{ start: 5, end: 6, text }] }, text };
  });
});

const ask = async (args: UnknownRecord, signal?: AbortSignal) =>
  (await youtubeTool.run(args, toolContext(signal && { signal }))).text;

it('listens in a tab that is shown only for the start, and puts the words in order', async () => {
  speedUpClock();
  const id = newVideo();
  const { state, tabs } = await browser(['https://mine.test/'], soundOnly(id, 4, ['one loaf', 'two loaves']));
  expect((await ask({ url: watch(id) })).split('\n').slice(2)).toEqual([
    '',
    '[0:10] one loaf',
    '[2:10] two loaves',
  ]);
  // Tab 2 showed the video, and tab 3 played it.
  expect([state.shown, [...tabs.keys()]]).toEqual([[3, 1], [1]]);
  expect(await ask({ url: watch(id), from: '2:00' })).toContain('From 2:00–the end:');
});

it('names what is missing, and keeps no transcript that is not whole', async () => {
  speedUpClock();
  const id = newVideo();
  const slices = ['one loaf', 'lost'];
  const { helper } = await browser([watch(id)], soundOnly(id, 4, slices));
  expect(await ask({})).toContain(
    'NOTE: The words of 2:00–4:00 (the transcription service rejected the recording) are missing.',
  );
  slices.push('lost');
  expect(await ask({})).toBe(
    'FAILED: This video has no captions and no transcript on YouTube. Listening to it failed too: the transcription service rejected the recording.',
  );
  slices.push('again', 'and again');
  expect(await ask({ to: '2:00' })).toContain('NOTE: Only 0:00–2:00 was listened to;');
  expect(helper.sent('youtube.run').filter(({ action }) => action === 'audioStart')).toHaveLength(3);
});

it('plays a long video once for all parts of what was heard, and on from there', async () => {
  speedUpClock();
  const id = newVideo();
  const words = (minute: number) => `${'bread and butter '.repeat(60)} ${minute}`;
  const slices = Array.from({ length: 20 }, (_, at) => words(2 * at));
  const { helper } = await browser([watch(id)], soundOnly(id, 90, slices));
  const played = () => helper.sent('youtube.run').filter(({ action }) => action === 'audioStart').length;
  expect(await ask({ listen: true })).toContain('Only 0:00–40:00 was listened to');
  expect(await ask({ part: 2 })).toMatch(/This is part 2 of 2\./);
  expect(await ask({ find: 'butter 38' })).toContain('38');
  expect(await ask({ from: '30:00' })).toContain('From 30:00–the end:');
  expect(played()).toBe(1);
  slices.push('the crust');
  expect(await ask({ from: '40:00', listen: true })).toContain('the crust');
  expect(await ask({ part: 1 })).toContain('This is part 1 of 2');
  expect(played()).toBe(2);
});

test('the user stays in the tab that they chose meanwhile', async () => {
  speedUpClock();
  const id = newVideo();
  const { state, tabs } = await browser(
    ['https://mine.test/', 'https://other.test/'],
    soundOnly(id, 4, ['one loaf'], {
      audioStart: () => {
        state.front = 2;
        return { started: true };
      },
    }),
  );
  await ask({ url: watch(id) });
  expect([state.front, [...tabs.keys()]]).toEqual([2, [1, 2]]);
});

it('stops with the run, and leaves no tab', async () => {
  const id = newVideo();
  const run = new AbortController();
  const { state, tabs, helper } = await browser(
    ['https://mine.test/'],
    soundOnly(id, 4, [], {
      audioTake: () => ({ slices: [], done: false }),
      audioStart: () => {
        setTimeout(() => run.abort(), 50);
        return { started: true };
      },
    }),
  );
  expect(await ask({ url: watch(id) }, run.signal)).toBe('FAILED: stopped.');
  expect([state.front, [...tabs.keys()]]).toEqual([1, [1]]);
  expect(helper.sent('youtube.run').at(-1)).toMatchObject({ action: 'audioStop' });
});

it('says why there is no transcript', async () => {
  const id = newVideo();
  const video = { found: true, videoId: id, title: 'Bread', lengthSeconds: 16 * 60 };
  let probe: UnknownRecord = video;
  const { tabs, state } = await browser([watch(id), watch(newVideo()), 'https://mine.test/'], {
    probe: () => probe,
  });
  expect(await ask({ tabId: 1 })).toMatch(/^NO_CAPTIONS: .* takes about 8 minutes for 0:00–16:00\./);
  probe = { ...video, lengthSeconds: 0 };
  expect(await ask({})).toContain('Its length is unknown, so there is nothing to listen to.');
  probe = { ...video, isLive: true };
  expect(await ask({})).toMatch(/^FAILED: "Bread" is live or has not started;/);
  probe = { found: false, playability: 'Private video' };
  expect(await ask({})).toBe(
    `FAILED: the page in tab 1 has no video player for ${id} (YouTube says Private video).`,
  );
  state.front = 3;
  expect(await ask({})).toMatch(/^FAILED: 2 YouTube videos are open and none is in front\./);
  tabs.clear();
  expect(await ask({})).toMatch(/^FAILED: No YouTube video is open\./);
  expect(await ask({ url: 'https://vimeo.com/1' })).toMatch(
    /^FAILED: https:\/\/vimeo\.com\/1 is not a YouTube/,
  );
});

test('a helper that is too old is named as the reason', async () => {
  await browser([watch(newVideo())], {});
  expect(await ask({})).toMatch(/^FAILED: the Dorvane extension in Chrome is older than this app/);
  expect((await clipTool.run({ url: 'https://x.com/a' }, toolContext())).text).toContain(
    'cannot fetch clips yet',
  );
});

test('clips: the second file, a part that is not kept, and a stream that asks first', async () => {
  speedUpClock();
  const clip = async (args: UnknownRecord) => (await clipTool.run(args, toolContext())).text;
  const files = ['https://a.test/1.mp4', 'https://a.test/2.mp4'];
  let probe: UnknownRecord = {
    found: true,
    title: 'Lunch',
    candidates: files.map((url) => ({ url, via: 'json' })),
  };
  const { tabs } = await browser(['https://www.tiktok.com/@a/video/1'], {
    probe: () => probe,
    audioFetch: ({ url }) =>
      url === files[0] ? { started: false, error: 'the site answered 403' } : { started: true },
    audioFetchState: () => ({ ready: true, durationSec: 240, chunkSec: 120 }),
    audioFetchTake: ({ index }) => ({
      data: btoa(`piece ${asNumber(index)} of lunch`),
      startSec: asNumber(index) * 120,
    }),
    audioFetchStop: () => null,
  });
  expect(await clip({ to: '1:00' })).toMatch(
    / on TikTok \(4:00\) — .*\n\nFrom 0:00–1:00:\n\n\[0:05\] piece 0 of lunch$/s,
  );
  expect(await clip({})).toMatch(/\[0:05\] piece 0 of lunch\n\[2:05\] piece 1 of lunch$/);
  expect([...tabs.keys()]).toEqual([1]);

  const other = { url: 'https://www.tiktok.com/@a/video/2' };
  api().provider.speech.always({ status: 400 });
  expect(await clip(other)).toBe(
    'FAILED: transcribing it failed: the transcription service rejected the recording.',
  );

  probe = { found: true, duration: 1200 };
  expect(await clip({ url: 'https://x.com/a/status/1' })).toMatch(
    /^LISTEN_NEEDED: .* from X directly\. .* about 10 minutes for 0:00–20:00\./,
  );
  expect(await clip({ url: 'https://x.com/a/status/1', listen: false })).toContain(
    '(it only exists as a stream)',
  );
  probe = { found: false, login: true };
  expect(await clip({ url: 'https://x.com/a/status/1' })).toMatch(/^FAILED: X shows a sign-in page instead/);
  expect([...tabs.keys()]).toEqual([1]);
  expect(await clip({ url: '~/clip.mp4' })).toBe(
    'FAILED: ~/clip.mp4 is a file, not a link. HINT: use video.transcribe {"path":"~/clip.mp4"}.',
  );
});
