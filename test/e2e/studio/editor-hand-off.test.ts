// Edits taken on into desktop editors: graphics from the real drawing pages, and the built program with stand-ins for the
// editors' programs.
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { exportFootage } from '../../../src/main/studio/footage/export/export-footage.ts';
import { newEdl } from '../../../src/main/studio/footage/store/new-edl.ts';
import { renderOverlaySequence } from '../../../src/main/studio/handoff/overlays/render-overlays.ts';
import { setPlatform } from '../../../src/platform/current.ts';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import type { EDL } from '../../../src/shared/video/footage/edl.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { startChromiumHost } from '../../support/e2e/hosts.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { decodeFrames, ffmpeg, probe } from '../../support/video/ffmpeg.ts';
import { knownRecording } from '../../support/video/known-recording.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false, showAgentAlways: true };
const STAND_IN = path.resolve('test/support/video/stand-in-after-effects.ts');

/** In greys, which all programs turn into the same pixels. */
function record(file: string, seconds: number): void {
  const picture = ['-f', 'lavfi', '-i', `testsrc2=s=640x360:r=30:d=${seconds},hue=s=0`];
  ffmpeg(...picture, '-crf', '12', '-pix_fmt', 'yuv420p', file);
}

/** How far two pictures are apart, for each byte. */
function distance(one: Buffer, other: Buffer): number {
  let total = 0;
  for (let at = 0; at < one.length; at++) total += Math.abs((one[at] ?? 0) - (other[at] ?? 0));
  return total / one.length;
}

test('graphics laid over the recording look as they do in the export', async ({ desktop }) => {
  test.slow();
  const { host, stop } = await startChromiumHost(desktop, { DISPLAY: '' });
  setPlatform(host);
  const talk = path.join(desktop.folder, 'talk.mp4');
  record(talk, 2);
  const cache = { ...(await knownRecording(talk, [], 2)), width: 640, height: 360, fps: 30 };
  const plain = newEdl(cache, { format: '640x360' });
  const music = { path: talk, gainDb: -20, duck: false, credit: 'Song by Ada' };
  const place = { sourceId: 'v1', atMs: 300, durMs: 900 };
  const edl: EDL = {
    ...plain,
    overlays: [
      { id: 'o1', t: 'lower_third', slots: { name: 'Sara Adel', title: 'Editor' }, ...place },
      { id: 'o2', t: 'end_card', slots: { line: 'Bye' }, mode: 'card', ...place, atMs: 1500, durMs: 400 },
    ],
  };
  const folder = path.join(desktop.folder, 'overlays');
  mkdirSync(path.join(folder, 'o1'), { recursive: true });
  writeFileSync(path.join(folder, 'o1/frame_00099.png'), 'of an earlier edit');

  const sequences = await renderOverlaySequence(edl, folder);
  expect(sequences).toEqual([
    { id: 'o1', dir: path.join(folder, 'o1'), pattern: 'frame_%05d.png', first: 1, count: 27 },
    expect.objectContaining({ id: 'o2', count: 12 }),
  ]);
  expect(readdirSync(path.join(folder, 'o1'))).toHaveLength(27);
  const { outputPath = '', error } = await exportFootage(edl, {
    outPath: path.join(desktop.folder, 'a.mp4'),
  });
  expect(error).toBeUndefined();
  const exported = decodeFrames(outputPath).frames;
  const source = decodeFrames(talk).frames;
  for (const [id, first, frame] of [
    ['o1', 9, 30],
    ['o2', 45, 55],
  ] as const) {
    const picture = path.join(folder, id, `frame_${String(frame - first + 1).padStart(5, '0')}.png`);
    const overlay = `[0]select=eq(n\\,${frame})[f];[f][1]overlay=format=rgb`;
    const pixels = ['-frames:v', '1', '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-'];
    const laid = ffmpeg('-i', talk, '-i', picture, '-filter_complex', overlay, ...pixels);
    const apart = distance(laid, exported[frame]!);
    expect(apart).toBeLessThan(1.5);
    expect(apart).toBeLessThan(distance(source[frame]!, exported[frame]!) / 3);
  }
  const pixels = ffmpeg(
    '-i',
    path.join(folder, 'o1/frame_00020.png'),
    '-f',
    'rawvideo',
    '-pix_fmt',
    'rgba',
    '-',
  );
  expect([pixels.length, pixels[3]]).toEqual([640 * 360 * 4, 0]);

  // The credit for the music is drawn also when it is the only graphic. A stop leaves no half of one.
  const credited = { ...plain, audio: { ...plain.audio, music } };
  const stopped = new AbortController();
  const drawing = renderOverlaySequence(credited, folder, stopped.signal);
  await expect.poll(() => readdirSync(folder)).toContain('music-credit');
  stopped.abort();
  await expect(drawing).rejects.toThrow();
  await expect.poll(() => readdirSync(folder)).toEqual(['o1', 'o2']);
  expect(await renderOverlaySequence(credited, folder)).toMatchObject([{ id: 'music-credit', count: 60 }]);
  await stop();
});

async function phaseOf(page: Page, words: string) {
  const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
  return runs.find(({ task }) => task === words);
}

test('an edit arrives in the editor that was named, or the agent is told how to go on', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const home = (...parts: string[]) => path.join(desktop.home, ...parts);
  const talk = home('talk.mp4');
  record(talk, 4);
  const afterEffects = home('Programs/Adobe/Adobe After Effects 2025/Support Files/AfterFX.exe');
  const opened = home('opened');
  const program = (script: string) => {
    mkdirSync(path.dirname(afterEffects), { recursive: true });
    writeFileSync(afterEffects, `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  };
  const play = `import { readFileSync } from 'node:fs';
    import { playAfterEffects } from '${STAND_IN}';
    playAfterEffects(readFileSync(process.argv[1], 'utf8'));`;
  program(`exec '${process.execPath}' --input-type=module -e "${play}" "$2"`);

  answerSideCalls(provider);
  provider.chat.when(({ system }) => system.startsWith('Describe a recording'), { json: {} });
  const send = (app: string) =>
    step('footage.edit', { request: 'Cut the last 2 seconds. Progress bar.', media: [talk], app });
  provider.chat.next(send('After Effects'), send('Premiere'), send('Adobe Express'), done('It is there.'));
  const app = await launch({
    signedIn: true,
    settings: SETTINGS,
    env: { ProgramFiles: home('Programs') },
  });
  const page = await app.page();
  const start = (words: string) => page.evaluate<unknown>(`void dorvane.agent.start('${words}', 'all')`);
  await start('send my talk to After Effects');
  await expect
    .poll(async () => (await phaseOf(page, 'send my talk to After Effects'))?.phase, { timeout: 150_000 })
    .toBe('done');

  const [built = '', missing, web = ''] = answersTo(provider, /footage\.edit/);
  const folder = home('talk - for After Effects');
  expect(built).toMatch(/^After Effects\nTimeline "talk": 1 pieces, 2\.0s, .*\nCaptions: none/);
  expect(built).toMatch(/\nOverlays: 1 PNG sequence on V2\+\.\n/);
  expect(built).toContain(`saved ${folder}/talk.aep.\nok composition: `);
  expect(built).toContain('\nok overlays: 1 of 1\n');
  expect(missing).toMatch(
    /^FAILED: Premiere Pro is not installed on this computer\. Installed editors: After/,
  );
  const [, video = ''] = /1\. the video is (.*\.mp4)\. 2\./.exec(web) ?? [];
  expect(probe(video).video.seconds).toBeCloseTo(2, 1);

  // An editor that never answers holds nobody up, and earlier work in it stays.
  program(`touch '${opened}'`);
  writeFileSync(path.join(folder, 'talk.aep'), 'the user’s own work');
  provider.chat.next(step('footage.send-to-app', { app: 'aftereffects' }), done('Never said.'));
  await start('send it to After Effects once more');
  await expect
    .poll(async () => (await phaseOf(page, 'send it to After Effects once more'))?.status, {
      timeout: 150_000,
    })
    .toEqual({ text: 'Opening {name}', values: { name: 'After Effects' } });
  await expect.poll(() => readdirSync(desktop.home)).toContain('opened');
  const { id = '' } = (await phaseOf(page, 'send it to After Effects once more')) ?? {};
  await page.evaluate(`dorvane.agent.cancel(${JSON.stringify(id)})`);
  await expect
    .poll(async () => (await phaseOf(page, 'send it to After Effects once more'))?.phase)
    .toBe('error');
  expect(readFileSync(path.join(folder, 'talk.aep'), 'utf8')).toBe('the user’s own work');
});
