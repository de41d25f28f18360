// The user's own recordings, edited by asking, in the built program. A real voice says the words, and ffmpeg and a
// recogniser judge what was made. Frames are left in screenshots/footage.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { cpSync, mkdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import type { ScriptedProvider } from '../../support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';
import { recognise } from '../../support/speech/sphinx.ts';
import { ffmpeg, probe } from '../../support/video/ffmpeg.ts';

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

/** A recording in which these sentences are said, and nothing else. */
function record(file: string, sentences: readonly Sentence[], seconds: number, voice = 'slt'): void {
  const voices = sentences.flatMap(({ text }) => [
    '-f',
    'lavfi',
    '-i',
    `flite=voice=${voice}:text='${text}'`,
  ]);
  const delayed = sentences.map(({ at }, index) => `[${index + 1}]adelay=${at * 1000}:all=1[s${index}]`);
  const mixed = `${sentences.map((_, index) => `[s${index}]`).join('')}amix=inputs=${sentences.length}:normalize=0,apad`;
  const picture = ['-f', 'lavfi', '-i', 'testsrc=s=640x360:r=30'];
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

/** Ends with the run. */
async function ask(page: Page, words: string): Promise<void> {
  await page.evaluate(`void dorvane.agent.start(${JSON.stringify(words)}, 'all')`);
  const phase = async () => {
    const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs.find(({ task }) => task === words)?.phase;
  };
  await expect.poll(phase, { timeout: 150_000 }).toBe('done');
}

const told = (provider: ScriptedProvider) =>
  answersTo(provider, /footage\.\w+/).map((answer) => answer.split('\n\nFILES THIS RUN HAS')[0]);

test('a recording is reframed, captioned and cut, and never heard twice', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (name: string) => path.join(desktop.home, name);
  const talk = home('talk.mp4');
  record(talk, TALK, 11);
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
    expect.stringMatching(/^Made it 360x640 \(360×640\), cropped to fill the frame\. Kept in the edit/),
    expect.stringMatching(/^Cut 3 silences .*\. Added captions .*\. Saved and verified \(playing now\):\n/),
  ]);
  expect(hashOf(talk)).toBe(before);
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
  expect(probe(path.join(copy, 'talk (edited 16x9).mp4')).video.seconds).toBeCloseTo(3, 1);
  expect(provider.speech.calls).toHaveLength(calls);
});
