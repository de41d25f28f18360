// Opening a recording and editing it: how loud it is, when its words are said, and changes that save no video.
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { codeDescription } from '../../src/main/studio/footage/describe/code-description.ts';
import { probeFootage } from '../../src/main/studio/footage/opening/probe-footage.ts';
import { listEdls, saveEdl } from '../../src/main/studio/footage/store/edl-store.ts';
import { envelopeOf } from '../../src/main/studio/footage/store/footage-cache.ts';
import { newEdl } from '../../src/main/studio/footage/store/new-edl.ts';
import { runCut } from '../../src/main/studio/footage/tools/change-tools.ts';
import { alignWords } from '../../src/main/studio/footage/words/align-words.ts';
import { grantMedia, revokeMedia } from '../../src/main/studio/video-render/media/grants.ts';
import { videoSession } from '../../src/main/studio/video-render/media/session.ts';
import { closeAll, loadVideoPage } from '../../src/main/studio/video-render/pages/open-page.ts';
import { setPlatform } from '../../src/platform/current.ts';
import { toolContext } from '../../test/support/agent/tools.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { ffmpeg } from '../../test/support/video/ffmpeg.ts';
import { knownRecording } from '../../test/support/video/known-recording.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const RECORDED_SECONDS = 600;
const HOUR_SECONDS = 3600;
const EDITS = 500;

/** What the browser takes to decode all of a file's sound at once. */
async function wholeDecoding(file: string): Promise<number> {
  const window = videoSession().openWindow({ name: 'bench' });
  const address = grantMedia(file);
  await loadVideoPage(window, 'read');
  const took = await window.evaluate(`(async () => {
    const bytes = await (await fetch(${JSON.stringify(address)})).arrayBuffer();
    const began = performance.now();
    await new OfflineAudioContext(1, 1, 16000).decodeAudioData(bytes);
    return performance.now() - began;
  })()`);
  revokeMedia([address]);
  await closeAll([window]);
  return Number(took);
}

async function measuring(): Promise<Figure> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop);
  setPlatform(host);
  try {
    const file = path.join(desktop.folder, 'long.mp4');
    const sound = ['-f', 'lavfi', '-i', 'anoisesrc=a=0.3:r=44100:c=pink'];
    const picture = ['-f', 'lavfi', '-i', 'testsrc=s=160x90:r=10'];
    const made = ['-ac', '2', '-c:a', 'aac', '-pix_fmt', 'yuv420p'];
    ffmpeg(...picture, ...sound, ...made, '-t', String(RECORDED_SECONDS), file);
    const decoding = await wholeDecoding(file);
    const { ms } = await probeFootage(file);
    return {
      name: 'measuring ten minutes of recording',
      value: ms,
      unit: 'ms',
      goal: Math.round(1.5 * decoding + 1000),
    };
  } finally {
    await stop();
    await desktop.stop();
  }
}

async function editing(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  try {
    mkdirSync(host.app.paths.videos, { recursive: true });
    const said = Array.from(
      { length: HOUR_SECONDS / 4 },
      (_, at) => [at * 4, at * 4 + 3, 'um, so we sold 40 cakes to all of our friends.'] as const,
    );
    const afterUms = said.map(([start]) => [start + 0.4, start + 0.6] as const);
    const file = path.join(host.app.paths.videos, 'hour.mp4');
    const cache = await knownRecording(file, said, HOUR_SECONDS, afterUms);
    const envelope = { hopMs: 10, db: Array.from(envelopeOf(cache).db) };
    const time = async () => {
      const words = await alignWords(cache.segments, envelope);
      await new Promise(setImmediate);
      codeDescription(cache.segments, words, envelope, cache.durationMs);
    };
    const { id } = saveEdl(newEdl(cache));
    const args = { id, silences: true, fillers: true };
    const edit = () => runCut({ tool: 'footage.cut', args, context: toolContext() });
    const timing = median(await timeRuns(7, time));
    const timingHeld = await longestHold(time);
    const cutting = median(await timeRuns(7, edit));
    const cuttingHeld = await longestHold(edit);
    for (let count = 0; count < EDITS; count++) saveEdl(newEdl(cache));
    const listingHeld = await longestHold(listEdls);
    return [
      { name: "timing an hour's words, and describing it", value: timing, unit: 'ms', goal: 300 },
      { name: 'the same, event loop held', value: timingHeld, unit: 'ms', goal: 50 },
      { name: 'cutting an hour that is known', value: cutting, unit: 'ms', goal: 100 },
      { name: 'the same, event loop held', value: cuttingHeld, unit: 'ms', goal: 50 },
      { name: `listing ${EDITS} edits, event loop held`, value: listingHeld, unit: 'ms', goal: 50 },
    ];
  } finally {
    remove();
  }
}

const benchmark: Benchmark = async () => [...(await editing()), await measuring()];
export default benchmark;
