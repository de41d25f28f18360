// The user's own recordings, edited by asking, in the built program. A real voice says the words, and ffmpeg and a
// recogniser judge what was made. Frames are left in screenshots/footage.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  truncateSync,
} from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { exportFootage } from '../../../src/main/studio/footage/export/export-footage.ts';
import { newEdl } from '../../../src/main/studio/footage/store/new-edl.ts';
import { setPlatform } from '../../../src/platform/current.ts';
import type { AgentDesk, AgentRun } from '../../../src/shared/agent/run.ts';
import { asNumber, asRecord, parseJson, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { fillPlaceholders } from '../../../src/shared/language/said.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { startChromiumHost } from '../../support/e2e/hosts.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import type { ScriptedProvider } from '../../support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';
import { recognise } from '../../support/speech/sphinx.ts';
import { decodeSound, ffmpeg, probe, toneLevel } from '../../support/video/ffmpeg.ts';
import { knownRecording } from '../../support/video/known-recording.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false, showAgentAlways: true };

interface Sentence {
  text: string;
  /** Seconds. */
  at: number;
  lasts: number;
}

const TALK: Sentence[] = [
  { text: 'Open the window and close the door.', at: 1.5, lasts: 2.2 },
  { text: 'We sold forty percent more this year.', at: 6, lasts: 2.4 },
];

/** A woman at the right of the picture, out of a photograph that comes with the face finder. */
const SPEAKER = [
  'movie=node_modules/@vladmandic/face-api/demo/sample1.jpg',
  'crop=760:1280:1160:0,scale=-2:360,pad=640:360:400:0:gray',
  'loop=-1:1:0,setpts=N/30/TB,fps=30',
].join();
/** The middle of her face. */
const FACE_AT = { x: 0.82, y: 0.24 };

/** A recording in which these sentences are said, and nothing else. `shows` is a source of ffmpeg's. */
function record(
  file: string,
  sentences: readonly Sentence[],
  seconds: number,
  shows = 'testsrc=s=640x360:r=30',
): void {
  const voices = sentences.flatMap(({ text }) => ['-f', 'lavfi', '-i', `flite=voice=slt:text='${text}'`]);
  const delayed = sentences.map(({ at }, index) => `[${index + 1}]adelay=${at * 1000}:all=1[s${index}]`);
  const mixed = `${sentences.map((_, index) => `[s${index}]`).join('')}amix=inputs=${sentences.length}:normalize=0,apad`;
  const picture = ['-f', 'lavfi', '-i', shows];
  const filter = ['-filter_complex', [...delayed, mixed].join(';')];
  ffmpeg(...picture, ...voices, ...filter, '-t', String(seconds), '-pix_fmt', 'yuv420p', file);
}

/** As a speech service times them: roughly. */
function heard(sentences: readonly Sentence[]): ScriptedReply {
  const segments = sentences.map(({ text, at, lasts }) => ({ text, start: at - 0.3, end: at + lasts + 0.4 }));
  const text = segments.map((segment) => segment.text).join(' ');
  return { body: JSON.stringify({ language: 'english', text, segments }) };
}

const hashOf = (file: string) => createHash('sha256').update(readFileSync(file)).digest('hex');

/** Where a file is silent for longer than `seconds`. */
function silences(file: string, seconds: number): [start: number, end: number][] {
  const filter = `silencedetect=n=-35dB:d=${seconds}`;
  const { stderr } = spawnSync('ffmpeg', ['-i', file, '-af', filter, '-f', 'null', '-'], {
    encoding: 'utf8',
  });
  const times = (edge: string) =>
    [...stderr.matchAll(new RegExp(`silence_${edge}: (-?[\\d.]+)`, 'g'))].map(([, time]) => Number(time));
  const ends = times('end');
  return times('start').map((start, at) => [start, ends[at] ?? Infinity]);
}

/** Of the recording that was opened first. */
function storedEdit(userData: string): UnknownRecord {
  const folder = path.join(userData, 'footage');
  const [id = ''] = readdirSync(folder).filter((name) => /^f\w{14}$/.test(name));
  return asRecord(parseJson(readFileSync(path.join(folder, id, 'edl.json'), 'utf8')));
}

async function runOnDesk(page: Page, matches: (run: AgentRun) => unknown): Promise<AgentRun> {
  return until('the run', async () => {
    const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs.find(matches);
  });
}

const start = (page: Page, words: string) =>
  page.evaluate<unknown>(`void dorvane.agent.start(${JSON.stringify(words)}, 'all')`);

/** Ends with the run. Each recording starts a browser of its own, so only the test's limit tells that it hangs. */
async function ask(page: Page, words: string): Promise<void> {
  await start(page, words);
  const phase = async () => {
    const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs.find(({ task }) => task === words)?.phase;
  };
  await expect.poll(phase, { timeout: 0 }).toBe('done');
}

const told = (provider: ScriptedProvider) =>
  answersTo(provider, /footage\.\w+/).map((answer) => answer.split('\n\nFILES THIS RUN HAS')[0]);

/** What is left of the opening or of the export when it has ended. */
const videoPages = (userData: string) => processesUsing(path.join(userData, 'chromium-studio'));

const isDescriber = ({ system }: { system: string }) => system.startsWith('Describe a recording');

test('a recording is reframed, captioned and cut, and never heard twice', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (name: string) => path.join(desktop.home, name);
  const talk = home('talk.mp4');
  record(talk, TALK, 11, SPEAKER);
  const before = hashOf(talk);
  answerSideCalls(provider);
  provider.speech.always(() => heard(TALK));
  provider.chat.next(
    step('footage.reframe', { media: [talk], format: '360x640' }),
    done('It is upright now.'),
    step('footage.edit', { request: 'caption it and cut the silences' }),
    done('It is saved.'),
  );
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const page = await app.page();
  await ask(page, `make ${talk} upright`);
  await ask(page, 'caption it and cut the silences');

  const saved = home('talk (edited 360x640).mp4');
  expect(told(provider)).toEqual([
    expect.stringMatching(
      /^Made it 360x640 \(360×640\), cropped to fill the frame, which follows the face\. Kept in the edit/,
    ),
    expect.stringMatching(/^Cut 3 silences .*\. Added captions .*\. Saved and verified \(playing now\):\n/),
  ]);
  expect(hashOf(talk)).toBe(before);
  const { reframe } = storedEdit(app.userData);
  const [x, y] = [asNumber(asRecord(reframe).x), asNumber(asRecord(reframe).y)];
  expect(Math.hypot(x - FACE_AT.x, y - FACE_AT.y)).toBeLessThan(0.06);
  const { video, audio } = probe(saved);
  expect(video).toMatchObject({ width: 360, height: 640 });
  expect(Math.abs(video.seconds - (audio?.seconds ?? 0))).toBeLessThan(0.1);
  expect(silences(saved, 0.65)).toEqual([]);
  expect(await recognise(readFileSync(saved))).toMatch(
    /the window and close .* forty percent more this year/,
  );

  // ffmpeg reads the captions, and each sentence is written as it begins.
  const captions = ffmpeg('-i', saved.replace('.mp4', '.srt'), '-f', 'srt', '-').toString();
  const shown = (words: string) => {
    const [, seconds] = new RegExp(`00:00:([\\d,]+) --> .*\\n${words}`).exec(captions) ?? [];
    return Number(seconds?.replace(',', '.'));
  };
  const begins = silences(saved, 0.2).map(([, end]) => end);
  expect(Math.abs(shown('Open') - (begins[0] ?? NaN))).toBeLessThan(0.25);
  expect(Math.abs(shown('We sold') - (begins[1] ?? NaN))).toBeLessThan(0.25);
  mkdirSync('screenshots/footage', { recursive: true });
  ffmpeg('-ss', '1', '-i', saved, '-frames:v', '1', 'screenshots/footage/english.png');
  await app.quit();

  const calls = provider.speech.calls.length;
  const copy = home('copy');
  mkdirSync(copy);
  for (const name of ['talk.mp4', 'talk.mp4.dorvane.json'])
    cpSync(home(name), path.join(copy, name), { preserveTimestamps: true });
  provider.chat.next(
    step('footage.edit', { request: 'Cut the last 8 seconds', media: [path.join(copy, 'talk.mp4')] }),
    done('It is saved.'),
  );
  const again = await (await launch({ signedIn: true, settings: SETTINGS })).page();
  await ask(again, 'only the start of the copy');
  // It ends between two words, about there.
  expect(Math.abs(probe(path.join(copy, 'talk (edited 16x9).mp4')).video.seconds - 3)).toBeLessThan(1);
  expect(provider.speech.calls).toHaveLength(calls);
});

/** By ffmpeg's measure, after `filter`: in LUFS. */
function loudness(file: string, filter = 'anull'): number {
  const graph = `${filter},ebur128`;
  const { stderr } = spawnSync('ffmpeg', ['-i', file, '-vn', '-af', graph, '-f', 'null', '-'], {
    encoding: 'utf8',
  });
  return Number(/Integrated loudness:\s+I:\s+(-?[\d.]+) LUFS/.exec(stderr)?.[1]);
}

test('a voice from far away is as loud as others, with music that is heard under it, and one file is left', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (name: string) => path.join(desktop.home, name);
  const [whole, talk, bed] = [home('whole.mp4'), home('talk.mp4'), home('bed.wav')];
  record(whole, TALK, 11);
  // Far away, and in a room that hisses.
  const far = '[0:a]volume=-32dB[a];anoisesrc=a=0.0004:r=44100[n];[a][n]amix=duration=first:normalize=0';
  ffmpeg('-i', whole, '-filter_complex', far, '-c:v', 'copy', talk);
  // A tone above the voice, so that it can be measured by itself.
  ffmpeg('-f', 'lavfi', '-i', 'sine=f=9500:r=48000:d=20', bed);
  answerSideCalls(provider);
  provider.speech.always(() => heard(TALK));
  provider.chat.next(
    step('footage.edit', {
      edits: [{ cut: { from: 'start', to: 'first word' } }, { audio: { volume: 4 } }],
      media: [talk],
    }),
    step('footage.edit', { request: 'Add this music.', media: [talk, bed] }),
    done('It is saved.'),
  );
  const app = await launch({ signedIn: true, settings: SETTINGS });
  await ask(await app.page(), 'make my talk louder, with music');

  const [louder, withMusic] = told(provider);
  expect(louder).toMatch(/^Cut 0:00–0:0[12](?:\.\d)?\. .*Its sound is at -1[45](?:\.\d)? LUFS\.$/ms);
  expect(withMusic).toMatch(/the music 1[5-7] dB under what is said\.$/m);
  const saved = home('talk (edited 16x9).mp4');
  expect(readdirSync(desktop.home).filter((name) => /\(edited.*mp4$/.test(name))).toEqual([
    path.basename(saved),
  ]);
  expect(loudness(talk)).toBeLessThan(-45);
  const voice = loudness(saved, 'lowpass=f=7000,lowpass=f=7000');
  expect(Math.abs(voice + 15)).toBeLessThan(1.3);
  const under = voice - toneLevel(decodeSound(saved), 9500, 0.6, 1.5);
  expect(Math.abs(under - 18)).toBeLessThan(4);

  // The library that tells speech from noise would report its use, and keeps an id of the computer there for that.
  expect(existsSync(home('.cache/Microsoft'))).toBe(false);
});

test('where a sentence is cut by its words, one pause stays and no hole, and more words can be clicked away', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (name: string) => path.join(desktop.home, name);
  // The speaker hesitates for almost three seconds before the sentence that is cut.
  const talk: Sentence[] = [
    { text: 'We open at nine in the morning.', at: 0.5, lasts: 1.9 },
    { text: 'No, that was last year.', at: 5.1, lasts: 1.6 },
    { text: 'Come and see the new shop.', at: 7.4, lasts: 1.5 },
  ];
  record(home('talk.mp4'), talk, 9.2);
  answerSideCalls(provider);
  provider.speech.always(() => heard(talk));
  const edits = [{ cut: { from: 'No, that', to: 'last year' } }];
  provider.chat.next(step('footage.edit', { media: [home('talk.mp4')], edits }), done('It is saved.'));
  const app = await launch({ signedIn: true, settings: SETTINGS });
  await ask(await app.page(), 'take out where I say that it was last year');
  // The card leaves a while after its run, so its button is pressed first.
  const card = await app.page('notch');
  const cutWords = card.getByRole('button', { name: 'Cut words' });
  await expect(async () => {
    const chevron = card.getByRole('button', { name: 'Show the details' });
    if (await chevron.isVisible()) await chevron.dispatchEvent('click');
    await expect(cutWords).toBeVisible({ timeout: 2000 });
  }).toPass();
  await cutWords.dispatchEvent('click');

  const saved = home('talk (edited 16x9).mp4');
  expect(silences(home('talk.mp4'), 1.2)).toHaveLength(1);
  expect(silences(saved, 1.2)).toEqual([]);
  expect(silences(saved, 0.4)).toHaveLength(2);
  expect(await recognise(readFileSync(saved))).toMatch(/nine in the morning come and see the new shop/);

  // On their page, more words are clicked away.
  const page = await app.page();
  const word = (name: string) => page.getByRole('button', { name, exact: true });
  await word('Come').click();
  await word('see').click({ modifiers: ['Shift'] });
  await expect(page.locator('[aria-pressed=true]')).toHaveText([
    /^No/,
    'that',
    'was',
    'last',
    'year.',
    'Come',
    'and',
    'see',
  ]);
  await word('Undo').click();
  await expect(word('and')).toHaveAttribute('aria-pressed', 'false');
  await word('Redo').click();
  await expect(word('and')).toHaveAttribute('aria-pressed', 'true');
  await page.screenshot({ path: 'screenshots/footage/words.png' });
  await word('Save the video').click();
  await expect(word('Stop')).toBeVisible();
  await expect(word('Show in folder')).toBeVisible({ timeout: 60_000 });
  const again = home('talk (edited 16x9) (2).mp4');
  expect(await recognise(readFileSync(again))).toMatch(/nine in the morning the new shop/);
});

test('what cannot be opened or heard whole says why, and leaves nothing', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (name: string) => path.join(desktop.home, name);
  const talk = home('talk.mp4');
  record(talk, TALK, 9);
  ffmpeg('-i', talk, '-vn', '-c:a', 'copy', home('sound-only.mp4'));
  ffmpeg('-i', talk, '-c', 'copy', home('no-index.mp4'));
  ffmpeg('-i', talk, '-c', 'copy', '-movflags', '+faststart', home('cut-off.mp4'));
  for (const name of ['no-index.mp4', 'cut-off.mp4'])
    truncateSync(home(name), Math.floor(statSync(home(name)).size / 2));
  ffmpeg('-f', 'lavfi', '-i', 'testsrc=s=360x640:r=25:d=2', '-pix_fmt', 'yuv420p', home('silent.mp4'));
  const open = (name: string) => step('footage.open', { path: home(name) });
  answerSideCalls(provider);
  provider.chat.when(isDescriber, { json: {} });
  provider.speech.next({ status: 400 });
  provider.speech.always(() => heard(TALK));
  provider.chat.next(
    ...['talk.mp4', 'sound-only.mp4', 'no-index.mp4', 'cut-off.mp4'].map(open),
    step('footage.edit', { request: 'Progress bar. End card "Bye".', media: [home('silent.mp4')] }),
    done(),
  );
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const page = await app.page();
  await ask(page, 'what is said in my recordings');
  expect(told(provider)).toEqual([
    expect.stringMatching(/^FAILED: The words of 0:00–0:09 \(.*\) are missing/),
    'FAILED: that file has no picture this can edit',
    expect.stringMatching(/^FAILED: this video format can't be read here \(4\)/),
    expect.stringMatching(/^FAILED: this MP4 file is damaged or incomplete/),
    expect.stringMatching(/Saved and verified/),
  ]);
  expect(probe(home('silent (edited 9x16).mp4')).audio?.seconds ?? 2).toBeCloseTo(2, 0);
  const caches = () => readdirSync(desktop.home).filter((name) => name.endsWith('.dorvane.json'));
  expect(caches()).toEqual(['silent.mp4.dorvane.json']);
  await expect.poll(() => videoPages(app.userData)).toEqual([]);

  // A stop and a kill while it listens.
  const listening = Promise.withResolvers<void>();
  provider.speech.next({ ...heard(TALK), after: listening.promise });
  provider.chat.next(open('talk.mp4'));
  const isListening = ({ phase, status }: AgentRun) =>
    phase !== 'done' && fillPlaceholders(status).startsWith('Listening');
  await start(page, 'what is said in my talk');
  const { id } = await runOnDesk(page, isListening);
  await page.evaluate(`dorvane.agent.cancel(${JSON.stringify(id)})`);
  listening.resolve();
  await expect.poll(() => videoPages(app.userData)).toEqual([]);
  provider.speech.next({ ...heard(TALK), delayMs: 60_000 });
  provider.chat.next(open('talk.mp4'));
  await start(page, 'what is said in my talk, again');
  await runOnDesk(page, isListening);
  await app.quit('SIGKILL');
  expect(caches()).toEqual(['silent.mp4.dorvane.json']);

  provider.chat.next(open('talk.mp4'), done());
  const again = await (await launch({ signedIn: true, settings: SETTINGS })).page();
  await ask(again, 'what is said in my talk, at last');
  expect(told(provider).at(-1)).toMatch(/^Opened for editing .*, en, 14 words/);
});

test('shorts come from any answer, and an edit can change, be looked at and be stopped while it is saved', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (name: string) => path.join(desktop.home, name);
  const talk = home('خطاب.mp4');
  record(talk, TALK, 13);
  const arabic = [
    { text: 'صباح الخير يا جماعة، أهلا بيكم', at: 1.5, lasts: 2.2 },
    { text: 'بعنا 40 كيكة السنة دي.', at: 6, lasts: 6 },
  ];
  answerSideCalls(provider);
  provider.chat.when(isDescriber, { json: {} });
  provider.speech.always(() => heard(arabic));
  const isJudge = ({ system }: { system: string }) => system.startsWith('Choose moments of a recording');
  provider.chat.when(isJudge, {
    json: {
      shorts: [
        { from: 1, to: 1, title: 'البداية' },
        { from: 2, to: 2 },
      ],
      graphics: [{ line: 2, t: 'stat_callout', value: 90 }],
    },
  });
  const shorts = step('footage.shorts', { media: [talk], count: 2, seconds: 10, format: '360x640' });
  provider.chat.next(
    shorts,
    step('footage.overlay', { media: [talk], kind: 'lower_third', name: 'منى علي', title: 'رئيسة المبيعات' }),
    step('footage.captions', { style: 'plate' }),
    step('footage.overlay', { kind: 'stats_auto' }),
    step('footage.export', { wait: false }),
    step('footage.describe', { look: true }),
    step('footage.reframe', { format: '640x360' }),
    done('It is being saved.'),
  );
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const page = await app.page();
  await ask(page, 'make two shorts, then save it');
  const answers = told(provider);
  expect(answers[0]).toMatch(/Picked 2 shorts \(the strongest moments\)\. Saved and verified/);
  for (const short of ['خطاب short 1', 'خطاب short 2'])
    expect(probe(home(`${short} (edited 360x640).mp4`)).video).toMatchObject({ width: 360, height: 640 });
  const { made } = await runOnDesk(page, ({ task }) => task === 'make two shorts, then save it');
  expect(made).toEqual([1, 2].map((number) => `خطاب short ${number} (edited 360x640).mp4`));
  expect(answers[3]).toMatch(/^Added a number over footage\..*chosen by the numbers said/);
  expect(answers[5]).toMatch(/Pictures of it are attached/);

  const edit = () => storedEdit(app.userData);
  const saved = home('خطاب (edited 360x640).mp4');
  await expect.poll(() => edit().exports, { timeout: 60_000 }).toEqual({ '360x640': saved });
  expect(edit()).toMatchObject({ output: { format: '640x360' }, captions: { style: 'plate' } });
  mkdirSync('screenshots/footage', { recursive: true });
  ffmpeg('-ss', '3', '-i', saved, '-frames:v', '1', 'screenshots/footage/arabic.png');

  provider.chat.when(isJudge, 'I would rather not.');
  provider.chat.next(
    shorts,
    step('footage.export', { media: [talk], format: '480x480', wait: false }),
    done('Saving it.'),
  );
  await ask(page, 'two more shorts');
  expect(told(provider).at(-2)).toMatch(/Picked \d shorts? \(by the numbers and questions said\)\. Saved/);
  const stopped = await page.evaluate(`dorvane.video.act('footage', ${JSON.stringify(edit().id)}, 'cancel')`);
  expect(stopped).toEqual({ ok: true });
  await expect.poll(() => videoPages(app.userData), { timeout: 30_000 }).toEqual([]);
  // What was half made goes once the pages have let go of it.
  const halfMade = () => readdirSync(desktop.home).filter((name) => /480x480|part$/.test(name));
  await expect.poll(halfMade).toEqual([]);

  renameSync(talk, home('moved.mp4'));
  provider.chat.next(
    step('footage.export'),
    step('footage.cut', { silences: true }),
    done('It could not be saved, because the recording is gone.'),
  );
  await ask(page, 'save it once more');
  expect(told(provider).slice(-2)).toEqual([
    `FAILED: there is no file at ${talk}`,
    "FAILED: the video's transcript could not be read",
  ]);
});

test('a title stands where there is least to see behind it, as the edit shows the picture', async ({
  desktop,
}) => {
  const { host, stop } = await startChromiumHost(desktop, { DISPLAY: '' });
  setPlatform(host);
  const file = path.join(desktop.folder, 'garden.mp4');
  // Even at the top, with leaves below; and after a second the other way round.
  const leaves = 'color=gray:s=640x250:r=30:d=1,noise=alls=100:allf=t,scale=640:250';
  const scene = `${leaves},split[a][b];[a]pad=640:360:0:110:gray[up];[b]pad=640:360:0:0:gray[down]`;
  ffmpeg('-filter_complex', `${scene};[up][down]concat=n=2`, '-pix_fmt', 'yuv420p', file);
  const cache = { ...(await knownRecording(file, [], 2)), width: 640, height: 360, fps: 30 };
  const wheres = [];
  for (const atMs of [0, 1000]) {
    const title = { id: 'o1', t: 'title_overlay', slots: { title: 'Our garden' }, sourceId: 'v1' } as const;
    const edl = { ...newEdl(cache), overlays: [{ ...title, atMs, durMs: 1000 }] };
    const { stats, error } = await exportFootage(edl, { outPath: path.join(desktop.folder, 'a.mp4') });
    expect(error).toBeUndefined();
    wheres.push(stats?.places?.get('o1')?.where);
  }
  expect(wheres).toEqual(['at the top', 'at the bottom']);
  await stop();
});
