// The user's sounds, measured in the built program, and music put under a recording. ffmpeg makes and judges the files.
import { spawnSync } from 'node:child_process';
import { copyFileSync, globSync, mkdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { asList, asRecord, parseJson } from '../../../src/shared/basics/records.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { ffmpeg } from '../../support/video/ffmpeg.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false, showAgentAlways: true };

/** For a run that saves a video. */
const EXPORT_MS = 150_000;

const CHORD = (notes: string, from: number) =>
  `between(mod(t\\,8)\\,${from}\\,${from + 2})*(${notes
    .split(' ')
    .map((note) => `0.2*sin(2*PI*${note}*t)`)
    .join('+')})`;

const SOUNDS: Record<string, string> = {
  'tone.wav': 'aevalsrc=sin(2*PI*1000*t):d=5',
  'UIClick_Small Tap.wav': 'aevalsrc=0.7*sin(2*PI*3000*t)*exp(-90*t):d=0.15',
  'Slow Riser Build.wav': 'aevalsrc=0.3*t/5*sin(2*PI*(200+60*t)*t):d=5',
  'clicks 120.wav': 'aevalsrc=0.8*sin(2*PI*1500*t)*exp(-120*mod(t\\,0.5)):d=24',
  'cadence.wav': `aevalsrc=${[
    CHORD('261.63 329.63 392', 0),
    CHORD('349.23 440 523.25', 2),
    CHORD('392 493.88 587.33', 4),
    CHORD('261.63 329.63 392', 6),
  ].join('+')}:d=24`,
};

test('a folder of sounds is measured and searched, and a scan that was killed goes on', async ({
  launch,
  provider,
  desktop,
  outside,
}) => {
  test.slow();
  const folder = path.join(desktop.home, 'SFX');
  mkdirSync(folder);
  for (const [name, source] of Object.entries(SOUNDS))
    ffmpeg('-f', 'lavfi', '-i', source, '-ar', '44100', path.join(folder, name));
  answerSideCalls(provider);
  provider.chat.next(step('sound.library', { add: folder }), done('They are being measured.'));
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const page = await app.page();
  await runTask(page, `use the sounds in ${folder}`);

  const index = path.join(desktop.userData, 'sound/index.json');
  const entries = () => asList(asRecord(parseJson(readFileSync(index, 'utf8'))).entries).map(asRecord);
  const measured = () => {
    try {
      return entries().filter(({ features }) => features).length;
    } catch {
      return 0;
    }
  };
  await expect.poll(measured, { timeout: 60_000 }).toBe(Object.keys(SOUNDS).length);
  const features = (name: string) => asRecord(entries().find((entry) => entry.name === name)?.features);
  expect(features('tone.wav')).toMatchObject({ lufs: -3, peakDb: 0 });
  expect(Math.abs(Number(features('clicks 120.wav').bpm) - 120)).toBeLessThan(1.5);
  expect(features('cadence.wav')).toMatchObject({ key: 'C', mode: 'major' });

  outside.answer('api.openverse.org/v1/audio/', (_request, response) => response.writeHead(429).end());
  outside.answer('sounds.example/page', (_request, response) => {
    response.setHeader('content-type', 'text/html').end('<p>Sign in to listen.</p>');
  });
  provider.chat.next(
    step('sound.find', { what: 'click', moment: 'ui', where: 'mine' }),
    step('sound.find', { what: 'riser', moment: 'riser', where: 'mine' }),
    step('sound.find', { what: 'owl', where: 'free' }),
    step('sound.measure', { url: 'https://sounds.example/page' }),
    done('I found both.'),
  );
  await runTask(page, 'find a click and a riser');
  expect(answersTo(provider, /sound\.(?:find|measure)/)).toEqual([
    expect.stringContaining(`  1. ${path.join(folder, 'UIClick_Small Tap.wav')} (`),
    expect.stringContaining(`  1. ${path.join(folder, 'Slow Riser Build.wav')} (`),
    expect.stringContaining('Free catalogue: The free sound library is busy. Try again in a minute.'),
    expect.stringContaining('FAILED: that address is a page, not a sound file'),
  ]);

  const copies = Array.from({ length: 200 }, (_, index) => path.join(folder, `tap ${index}.wav`));
  for (const copy of copies) copyFileSync(path.join(folder, 'UIClick_Small Tap.wav'), copy);
  const rescan = () => provider.chat.next(step('sound.library', { scan: true }), done('On it.'));
  rescan();
  await runTask(page, 'look for new sounds');
  const before = Object.keys(SOUNDS).length;
  await until('the first save of the scan', () => measured() > before);
  await app.quit('SIGKILL');
  const kept = measured();
  expect(kept).toBeLessThan(before + copies.length);

  const again = await launch({ signedIn: true, settings: SETTINGS });
  rescan();
  await runTask(await again.page(), 'go on with the sounds');
  await expect.poll(measured, { timeout: 60_000 }).toBe(before + copies.length);
  await expect.poll(() => again.log()).toContain(`: ${before + copies.length - kept} new, 0 changed, 0 gone`);
  const measuringPages = () => processesUsing(path.join(again.userData, 'chromium-studio'));
  await expect.poll(measuringPages, { timeout: 40_000 }).toEqual([]);
});

/** The mean level of a stretch, in dB. */
function levelOf(file: string, from: number, seconds: number): number {
  const { stderr } = spawnSync(
    'ffmpeg',
    ['-ss', String(from), '-t', String(seconds), '-i', file, '-af', 'volumedetect', '-f', 'null', '-'],
    { encoding: 'utf8' },
  );
  return Number(/mean_volume: (-?[\d.]+)/.exec(stderr)?.[1]);
}

test('a recording gets music that is free to use, and its maker is named', async ({
  launch,
  provider,
  desktop,
  outside,
}) => {
  test.slow();
  const talk = path.join(desktop.home, 'talk.mp4');
  const track = path.join(desktop.home, 'track.mp3');
  const said = 'Open the window and close the door before it starts to rain on all of our books.';
  const flash = "drawbox=c=white:t=fill:enable='between(t,9,9.5)'";
  const picture = ['-f', 'lavfi', '-i', `color=0x305060:s=640x360:r=30,${flash}`];
  ffmpeg(
    ...picture,
    '-f',
    'lavfi',
    '-i',
    `flite=voice=slt:text='${said}',apad`,
    // The flash needs room before the card at the end, whose cue would take its place.
    '-t',
    '14',
    '-pix_fmt',
    'yuv420p',
    talk,
  );
  ffmpeg('-f', 'lavfi', '-i', 'aevalsrc=0.5*sin(2*PI*220*t)*(0.6+0.4*sin(4*PI*t)):d=40', track);
  outside.answer('api.openverse.org/v1/audio/', (_request, response) => {
    const hit = { title: 'Slow Light', creator: 'Ana', license_version: '4.0', duration: 40_000 };
    const results = [
      { ...hit, id: 'nc', license: 'by-nc', url: 'https://tracks.example/nc.mp3' },
      { ...hit, id: 'free', license: 'by', url: 'https://tracks.example/free.mp3' },
    ];
    response.setHeader('content-type', 'application/json').end(JSON.stringify({ results }));
  });
  outside.answer('tracks.example/', (_request, response) => {
    response.setHeader('content-type', 'audio/mpeg').end(readFileSync(track));
  });
  answerSideCalls(provider);
  provider.speech.always(() => ({
    body: JSON.stringify({ language: 'english', text: said, segments: [{ text: said, start: 0, end: 5 }] }),
  }));
  provider.chat.when(({ system }) => system.startsWith('Say what music'), { json: { mood: ['hopeful'] } });
  provider.chat.next(
    step('footage.reframe', { media: [talk], format: '640x360' }),
    step('footage.edit', { request: 'add music' }),
    step('footage.cut', { from: '0:06', to: '0:08' }),
    step('sound.spot', { look: true }),
    done('It has music now.'),
  );
  const app = await launch({
    signedIn: true,
    settings: SETTINGS,
    env: { DORVANE_OUTSIDE_ORIGIN: outside.origin },
  });
  await runTask(await app.page(), `add music to ${talk}`, EXPORT_MS);

  expect(outside.requests).not.toContain('tracks.example/nc.mp3');
  const saved = path.join(desktop.home, 'talk (edited 640x360).mp4');
  const [edit = ''] = globSync('footage/*/edl.json', { cwd: desktop.userData });
  expect(parseJson(readFileSync(path.join(desktop.userData, edit), 'utf8'))).toMatchObject({
    audio: { music: { gainDb: -20 } },
  });
  expect(levelOf(talk, 6, 3)).toBeLessThan(-60);
  expect(levelOf(saved, 6, 3)).toBeGreaterThan(-50);
  // The flash is nine seconds into the recording, of which two were cut out before it.
  expect(answersTo(provider, /sound\.spot/)[0]).toMatch(/c\d 0:0[67]\.\d\d \S.* — sudden movement/);
  mkdirSync('screenshots/footage', { recursive: true });
  ffmpeg('-ss', '10', '-i', saved, '-frames:v', '1', 'screenshots/footage/music-credit.png');
});
