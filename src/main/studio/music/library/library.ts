// The user's own music, known by its fingerprints. The index itself lives in a worker.
import { existsSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { joined, said, type Sayable } from '../../../../shared/language/said.ts';
import type { SongLibraryStatus } from '../../../../shared/song/library.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import { decodeAudioFile } from '../listening/ear.ts';
import { type LayerContext, type LayerReadiness, type RecognitionLayer, type SongMatch } from '../match.ts';
import type { FileFacts } from './entry.ts';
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
  const { added, tracks: count } = await worker.request('add', { facts, samples });
  tracks = count;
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

interface HumResult {
  match: SongMatch | null;
  /** For the user, when there is no match. */
  reason: Sayable;
}

const noHum = (reason: Sayable): HumResult => ({ match: null, reason });

/** Looks in the user's own music for a tune that was hummed. */
export async function songFromHum(samples: Float32Array, signal: AbortSignal): Promise<HumResult> {
  if (!musicFolder()) {
    return noHum(
      getSettings().songWebLookup
        ? said(
            "that sounded like a hum — I can't place a hummed tune. Play the song out loud and I'll ask Shazam, or say a line of the words instead.",
          )
        : said("that sounded like a hum — I can't place a hummed tune. Say a line of the words instead."),
    );
  }
  const { ok, note } = await ready();
  if (!ok) return noHum(note);
  const work = openLibrary().then(() => worker.request('hum', samples));
  const compared = await unlessAborted(work, signal, null).catch((error: unknown) =>
    log.error('could not compare a hum with the library:', error),
  );
  if (!compared) return noHum('');
  const { candidates, match, closest, isTooShort } = compared;
  if (match) return { match: { ...match, source: 'library' }, reason: '' };
  if (candidates === 0) {
    return noHum(
      said(
        'that sounded like a hum — none of your indexed tracks has a melody on file yet. Re-index your music folder in Settings and it will pick them up.',
      ),
    );
  }
  if (isTooShort) {
    return noHum(
      said('that sounded like a hum, but it was too short to place — try singing a few words of it instead.'),
    );
  }
  const unknown = said(
    'that sounded like a hum, but it does not match any of the {n} tracks in your music folder.',
    { n: candidates },
  );
  const percent = Math.round(closest * 100);
  if (percent === 0) return noHum(unknown);
  return noHum(
    joined([
      unknown,
      said('The closest in your folder was {percent}% — try humming it again, slower.', { percent }),
    ]),
  );
}
