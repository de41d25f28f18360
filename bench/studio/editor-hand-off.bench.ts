// Handing an edit to an editor: writing a long one, and drawing its graphics.
import { mkdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { exportFootage } from '../../src/main/studio/footage/export/export-footage.ts';
import { loadWords } from '../../src/main/studio/footage/store/edl-store.ts';
import { newEdl } from '../../src/main/studio/footage/store/new-edl.ts';
import { renderOverlaySequence } from '../../src/main/studio/handoff/overlays/render-overlays.ts';
import { exportInterchange } from '../../src/main/studio/handoff/package/export-interchange.ts';
import { setPlatform } from '../../src/platform/current.ts';
import type { EDL } from '../../src/shared/video/footage/edl.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { ffmpeg } from '../../test/support/video/ffmpeg.ts';
import { knownRecording } from '../../test/support/video/known-recording.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const PIECES = 2000;
const PIECE_SECONDS = 4;
const DRAWN_SECONDS = 3;

async function packaging(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  try {
    const { videos } = host.app.paths;
    mkdirSync(videos, { recursive: true });
    const said = Array.from(
      { length: PIECES },
      (_, at) => [at * PIECE_SECONDS, at * PIECE_SECONDS + 3, 'We sold 40 cakes to friends.'] as const,
    );
    const edl = newEdl(await knownRecording(path.join(videos, 'long.mp4'), said, PIECES * PIECE_SECONDS));
    const cuts = said.map(([startMs, endMs]) => {
      return { sourceId: 'v1', startMs: endMs * 1000, endMs: (startMs + PIECE_SECONDS) * 1000 } as const;
    });
    const long: EDL = {
      ...edl,
      cuts: cuts.map((cut) => ({ ...cut, reason: 'silence' })),
      captions: { ...edl.captions, enabled: true },
    };
    const words = loadWords(long);
    const folder = path.join(videos, 'package');
    const write = async () => {
      const { timeline } = await exportInterchange(long, folder, { app: 'davinci', words });
      if (timeline.clips.length !== PIECES || timeline.captions.length < PIECES)
        throw new Error('The edit is not as long as it should be.');
    };
    const took = median(await timeRuns(7, write));
    const held = await longestHold(write);
    return [
      { name: `a package of ${PIECES} pieces and captions`, value: took, unit: 'ms', goal: 100 },
      { name: 'the same, event loop held', value: held, unit: 'ms', goal: 50 },
    ];
  } finally {
    remove();
  }
}

async function drawing(): Promise<Figure[]> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop, { DISPLAY: '' });
  setPlatform(host);
  try {
    const talk = path.join(desktop.folder, 'talk.mp4');
    const picture = `testsrc=s=1920x1080:r=30:d=${DRAWN_SECONDS}`;
    ffmpeg('-f', 'lavfi', '-i', picture, '-pix_fmt', 'yuv420p', talk);
    const durMs = DRAWN_SECONDS * 1000;
    const slots = { name: 'Sara Adel', title: 'Editor' };
    const edl: EDL = {
      ...newEdl(await knownRecording(talk, [], DRAWN_SECONDS)),
      overlays: [{ id: 'o1', t: 'lower_third', slots, sourceId: 'v1', atMs: 0, durMs }],
    };
    const frames = DRAWN_SECONDS * 30;
    const outPath = path.join(desktop.folder, 'a.mp4');
    const began = performance.now();
    const { error } = await exportFootage(edl, { outPath });
    if (error) throw new Error(error);
    const exported = (performance.now() - began) / frames;

    const folder = path.join(desktop.folder, 'overlays');
    const [drawn = NaN] = await timeRuns(1, () => renderOverlaySequence(edl, folder));
    rmSync(folder, { recursive: true });
    const held = await longestHold(() => renderOverlaySequence(edl, folder));
    return [
      { name: 'a frame of a graphic', value: drawn / frames, unit: 'ms', goal: Math.round(exported) },
      { name: 'the same, event loop held', value: held, unit: 'ms', goal: 50 },
    ];
  } finally {
    await stop();
    await desktop.stop();
  }
}

const benchmark: Benchmark = async () => [...(await packaging()), ...(await drawing())];
export default benchmark;
