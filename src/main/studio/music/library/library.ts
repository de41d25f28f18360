// The user's own music, known by its fingerprints. The index itself lives in a worker.
import { existsSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { joined, said, type Sayable } from '../../../../shared/language/said.ts';
import { SONG_SAMPLE_RATE } from '../../../../shared/song/listening.ts';
import type { SongLibraryStatus } from '../../../../shared/song/library.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import { decodeAudioFile } from '../listening/ear.ts';
import {
  type LayerContext,
  type LayerReadiness,
  namedTexts,
  type RecognitionLayer,
  type SongMatch,
} from '../match.ts';
import type { FileFacts } from './entry.ts';
import type { HumComparison } from './hum-match.ts';
import { goodEnough, melodyConfidence } from './melody.ts';
import type { SongLibraryApi } from './song-library.worker.ts';

const log = logger('song');

const INDEX_FILE = 'song-library.json';
/** "[]" */
const EMPTY_BYTES = 2;
const SAVE_EVERY = 20;

const worker = new WorkerClient<SongLibraryApi>('song-library');

/** Unknown until the index has been read. */
let tracks: number | undefined;
let indexing = false;
let progress = { done: 0, total: 0 };

worker.onExit(() => (tracks = undefined));

/** Starts the worker when it does not run, and has it read the index. */
async function openLibrary(): Promise<number> {
  if (!worker.isRunning) tracks = undefined;
  return (tracks ??= await worker.request('open', dataPath(INDEX_FILE)));
}

export function stopLibrary(): void {
  worker.stop();
  tracks = undefined;
}

const musicFolder = () => getSettings().songLibraryFolder.trim();

/** Without waiting for the index, which can take seconds to read. */
function isEmpty(): boolean {
  if (worker.isRunning && tracks !== undefined) return tracks === 0;
  return orElse(() => statSync(dataPath(INDEX_FILE)).size, 0) <= EMPTY_BYTES;
}

async function indexTrack(facts: FileFacts): Promise<boolean> {
  const bytes = await readFile(facts.file).catch(() => null);
  const samples = bytes && (await decodeAudioFile(bytes));
  if (!samples) return false;
  const { added, tracks: count, fault } = await worker.request('add', { facts, samples });
  tracks = count;
  if (fault) log.warn(`could not read a melody from ${path.basename(facts.file)}: ${fault}`);
  return added;
}

async function save(): Promise<void> {
  await worker
    .request('save', undefined)
    .catch((error: unknown) => log.error('could not write the library index:', error));
}

async function runPass(folder: string): Promise<void> {
  await openLibrary();
  const { total, stale } = await worker.request('plan', folder);
  progress = { done: total - stale.length, total };
  let unsaved = 0;
  for (const facts of stale) {
    progress.done++;
    if (!(await indexTrack(facts)) || ++unsaved < SAVE_EVERY) continue;
    unsaved = 0;
    await save();
  }
  tracks = await worker.request('finish', undefined);
  log.info(`library indexed: ${tracks} tracks from ${folder}`);
}

/** One pass at a time: a request that comes meanwhile is dropped. Never rejects. */
export async function indexLibrary(folder: string): Promise<void> {
  if (indexing) return;
  if (isIncognito()) return log.info('not indexing music while incognito is on');
  indexing = true;
  try {
    await runPass(folder);
  } catch (error) {
    log.error('indexing failed:', error);
  } finally {
    indexing = false;
  }
}

export async function libraryStatus(): Promise<SongLibraryStatus> {
  const count = isEmpty() ? 0 : await openLibrary().catch(() => 0);
  return { folder: musicFolder(), tracks: tracks ?? count, indexing, ...progress };
}

async function ready(): Promise<LayerReadiness> {
  const folder = musicFolder();
  if (!folder) return { ok: false, note: said('no music folder — skipped') };
  if (!existsSync(folder))
    return { ok: false, note: said('the music folder is not there any more ({folder})', { folder }) };
  if (isEmpty()) {
    if (isIncognito())
      return { ok: false, note: said('your music is not fingerprinted while incognito is on') };
    void indexLibrary(folder);
    const note = said('your music is being fingerprinted now — this takes a few minutes the first time');
    return { ok: false, note };
  }
  // Reading it goes on while the song is being heard.
  void openLibrary().catch((error: unknown) => log.error('could not read the library index:', error));
  const counted = tracks === undefined ? 'the index is being read' : `${tracks} tracks indexed`;
  return { ok: true, note: `${counted}${indexing ? ', still working through the rest' : ''}` };
}

async function recognise({ heard, signal }: LayerContext): Promise<SongMatch | null> {
  if (!heard || heard.pcm.length === 0) return null;
  if (heard.sampleRate !== SONG_SAMPLE_RATE) {
    log.warn(`library got ${heard.sampleRate} Hz, expected ${SONG_SAMPLE_RATE} — skipping`);
    return null;
  }
  if (isEmpty() || signal?.aborted) return null;
  const { pcm } = heard;
  const work = openLibrary().then(() => worker.request('recognise', pcm));
  const found = signal ? await unlessAborted(work, signal, null) : await work;
  return found && { ...found, source: 'library' };
}

export const libraryLayer: RecognitionLayer = {
  source: 'library',
  ready,
  async run(context) {
    try {
      return await recognise(context);
    } catch (error) {
      log.error('could not fingerprint the capture:', error);
      return null;
    }
  },
};

export function libraryMissNote(captured: boolean): string {
  if (!captured) return 'nothing could be captured to fingerprint';
  if (isEmpty()) return 'nothing is fingerprinted yet';
  if (tracks === undefined) return 'your music index was still being read';
  return `no match among the ${tracks} tracks in your library — it is probably not one you own`;
}

/** The steps between the notes of a recording. It needs no index, which may never be asked for. */
export async function melodyIn(samples: Float32Array): Promise<number[]> {
  try {
    return await worker.request('melody', samples);
  } catch (error) {
    log.error('could not work out a melody:', error);
    return [];
  }
}

export interface HumResult {
  match: SongMatch | null;
  reason?: Sayable;
}

const noHum = (reason: Sayable): HumResult => ({ match: null, reason });

export async function songFromHum(melody: number[]): Promise<HumResult> {
  const folder = musicFolder();
  if (!folder) {
    return noHum(
      getSettings().songWebLookup
        ? said(
            "that sounded like a hum — I can't place a hummed tune. Play the song out loud and I'll ask Shazam, or say a line of the words instead.",
          )
        : said("that sounded like a hum — I can't place a hummed tune. Say a line of the words instead."),
    );
  }
  if (isEmpty()) {
    void indexLibrary(folder);
    return noHum(
      said('that sounded like a hum — your music is still being indexed, so try again in a few minutes'),
    );
  }
  let compared: HumComparison;
  try {
    await openLibrary();
    compared = await worker.request('hum', melody);
  } catch (error) {
    log.error('could not compare a hum with the library:', error);
    return noHum(said('that sounded like a hum, but your music index could not be read'));
  }
  const { candidates, best } = compared;
  if (candidates === 0) {
    return noHum(
      said(
        'that sounded like a hum — none of your indexed tracks has a melody on file yet. Re-index your music folder in Settings and it will pick them up.',
      ),
    );
  }
  if (!best || !goodEnough(best.alignment)) {
    const percent = Math.round((best?.alignment.score ?? 0) * 100);
    const unknown = said(
      'that sounded like a hum, but it does not match any of the {n} tracks in your music folder.',
      { n: candidates },
    );
    const closest = said('The closest in your folder was {percent}% — try humming it again, slower.', {
      percent,
    });
    return noHum(best ? joined([unknown, closest]) : unknown);
  }
  const { title, artist, alignment } = best;
  const confidence = melodyConfidence(alignment);
  return { match: { title, ...namedTexts({ artist }), source: 'library', confidence } };
}
