// Recognising a recording among 500 tracks, signing it for Shazam, and how soon the circle shows.
import path from 'node:path';
import { WorkerClient } from '../../src/main/core/workers/client.ts';
import { type LibraryEntry, newEntry } from '../../src/main/studio/music/library/entry.ts';
import { hashesOf, type Landmarks } from '../../src/main/studio/music/library/fingerprint.ts';
import { writeIndex } from '../../src/main/studio/music/library/index-file.ts';
import { melodyFromPcm } from '../../src/main/studio/music/library/melody.ts';
import type { SongLibraryApi } from '../../src/main/studio/music/library/song-library.worker.ts';
import { loadSigner, stopSigner } from '../../src/main/studio/music/shazam/signer.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { joined } from '../../test/support/e2e/sound.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { tune } from '../../test/support/music/tunes.ts';
import { processUse } from '../idle/process-use.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const RATE = 16_000;
const TRACK_SECONDS = 240;
const TRACKS = 500;
/** Each track repeats a part of its own, so that the folder is soon made up. A part is a whole number of frames. */
const PART_SECONDS = 6.4;
const PART_FRAMES = 200;
const REPEATS = Math.round(TRACK_SECONDS / PART_SECONDS);
const SONG_KEY = 'ctrl+alt+shift+s';
const PRESSES = 4;

function repeated({ hashes, frames }: Landmarks): Landmarks {
  const parts = Array.from({ length: REPEATS }, (_, part) => part);
  return {
    hashes: Int32Array.from(parts.flatMap(() => Array.from(hashes))),
    frames: Int32Array.from(
      parts.flatMap((part) => Array.from(frames, (frame) => frame + part * PART_FRAMES)),
    ),
  };
}

function madeUpTrack(seed: number): LibraryEntry {
  const landmarks = repeated(hashesOf(tune(seed, PART_SECONDS)));
  return newEntry({ file: `/music/Tune ${seed}.mp3`, size: 1, mtimeMs: 1 }, landmarks, '');
}

async function indexing(): Promise<Figure[]> {
  const track = tune(1, TRACK_SECONDS);
  const value = median(await timeRuns(3, () => (hashesOf(track), melodyFromPcm(track))));
  return [{ name: 'fingerprint and melody of four minutes', value, unit: 'ms', goal: 1000 }];
}

async function recognising(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const library = new WorkerClient<SongLibraryApi>('song-library');
  try {
    const file = path.join(host.app.paths.temp, 'song-library.json');
    writeIndex(
      file,
      Array.from({ length: TRACKS }, (_, seed) => madeUpTrack(seed)),
    );
    const began = performance.now();
    let held = await longestHold(() => library.request('open', file));
    const opening = performance.now() - began;
    const part = tune(TRACKS / 2, PART_SECONDS);
    const heard = joined([part, part]).slice(RATE, 11 * RATE);
    const unknown = tune(2 * TRACKS, 10);
    const times: Record<string, number> = {};
    for (const [name, samples] of Object.entries({ known: heard, unknown })) {
      times[name] = median(await timeRuns(3, () => library.request('recognise', samples)));
    }
    const signer = await loadSigner();
    const sign = () => signer!.sign(heard, RATE);
    const signing = median(await timeRuns(5, sign));
    held = Math.max(
      held,
      await longestHold(() => library.request('recognise', heard)),
      await longestHold(sign),
    );
    return [
      { name: `reading the index of ${TRACKS} tracks`, value: opening, unit: 'ms' },
      { name: 'recognising one of them', value: times.known ?? NaN, unit: 'ms', goal: 1500 },
      { name: 'finding that a tune is none of them', value: times.unknown ?? NaN, unit: 'ms', goal: 1500 },
      {
        name: 'its process, after use',
        value: processUse(library.pid!).ownResidentMb,
        unit: 'MB',
        goal: 500,
      },
      { name: 'a signature of ten seconds', value: signing, unit: 'ms' },
      { name: 'event loop held meanwhile, longest', value: held, unit: 'ms', goal: 50 },
    ];
  } finally {
    library.stop();
    stopSigner();
    remove();
  }
}

/** From the key to the circle on the screen, once its window exists. */
function showing(): Promise<Figure[]> {
  return withSignedInWindow({ songWebLookup: false }, async (_page, app, desktop) => {
    await app.hearsKeys();
    const delays: number[] = [];
    for (let press = 0; press <= PRESSES; press++) {
      const began = performance.now();
      await desktop.xdotool('key', SONG_KEY);
      await until('the circle', () => desktop.isShown('song-circle'));
      delays.push(performance.now() - began);
      await until('the circle to go', async () => !(await desktop.isShown('song-circle')));
    }
    return [
      { name: 'from the key to the circle, median', value: median(delays.slice(1)), unit: 'ms', goal: 300 },
    ];
  });
}

const benchmark: Benchmark = async () => [
  ...(await indexing()),
  ...(await recognising()),
  ...(await showing()),
];
export default benchmark;
