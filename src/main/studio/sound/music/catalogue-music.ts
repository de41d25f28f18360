// Brings music of the free catalogue into the library.
import { isIncognito } from '../../../core/store/incognito.ts';
import { listEdls } from '../../footage/store/edl-store.ts';
import { cacheDir } from '../../footage/store/fetched-music.ts';
import { type Features, FEATURES_VERSION } from '../analysis/features.ts';
import { downloadHit } from '../catalogue/download.ts';
import { type CatalogHit, creditFor } from '../catalogue/hits.ts';
import { searchCatalog } from '../catalogue/search.ts';
import { CATALOG_ROOT, soundId, type SoundEntry } from '../library/entry.ts';
import { dropFiles, entryById, upsertEntry } from '../library/library.ts';
import { measureFile } from '../measuring/measure-file.ts';

const SEARCHED = 12;
const MOST_FETCHED = 4;
const LONGEST_LEAST_SEC = 60;

/** The music of every edit, which an export will need again. */
async function musicInUse(): Promise<string[]> {
  return (await listEdls()).flatMap(({ audio }) => (audio.music ? [audio.music.path] : []));
}

function entryOf(hit: CatalogHit, file: string, features: Features | null): SoundEntry {
  const { title, tags, genres } = hit;
  const words = [...tags, ...genres, ...title.toLowerCase().split(/[^a-z0-9]+/)];
  return {
    id: soundId(file),
    path: file,
    name: title,
    root: CATALOG_ROOT,
    bytes: 0,
    mtimeMs: Date.now(),
    words: [...new Set(words.filter(Boolean))],
    ucs: null,
    description: title,
    taggedBpm: null,
    taggedKey: null,
    features,
    credit: creditFor(hit),
  };
}

async function bringIn(hit: CatalogHit, signal?: AbortSignal): Promise<SoundEntry | null> {
  const downloaded = await downloadHit(hit, {
    dir: cacheDir(),
    signal,
    inUse: musicInUse,
    onRemoved: dropFiles,
  });
  if (!downloaded.ok) return null;
  const { path: file } = downloaded;
  const known = await entryById(soundId(file));
  if (known?.features?.v === FEATURES_VERSION) return known;
  const features = await measureFile(file, signal).catch(() => null);
  if (signal?.aborted) return null;
  const entry = entryOf(hit, file, features);
  if (!isIncognito()) await upsertEntry(entry);
  return entry;
}

/** Only what may be used commercially. Never rejects for want of a track. */
export async function catalogMusic(
  query: string,
  durationSec: number,
  signal: AbortSignal | undefined,
): Promise<SoundEntry[]> {
  const { results } = await searchCatalog(query, {
    category: 'music',
    pageSize: SEARCHED,
    minDurationSec: Math.min(LONGEST_LEAST_SEC, durationSec / 2),
    signal,
  });
  const needsCredit = (hit: CatalogHit) => Number(creditFor(hit).needsCredit);
  const easiestFirst = results.toSorted((one, other) => needsCredit(one) - needsCredit(other));
  const entries: SoundEntry[] = [];
  for (const hit of easiestFirst.slice(0, MOST_FETCHED)) {
    if (signal?.aborted) break;
    const entry = await bringIn(hit, signal);
    if (entry) entries.push(entry);
  }
  return entries;
}
