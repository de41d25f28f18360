// Holds the index of the user's music, and does all that takes long with it.
import { stat } from 'node:fs/promises';
import { isInside } from '../../../core/files/inside-folder.ts';
import { serveWorker } from '../../../core/workers/serve.ts';
import { type FileFacts, type LibraryEntry, newEntry } from './entry.ts';
import { hashesOf } from './fingerprint.ts';
import { compareHum } from './hum-match.ts';
import { readIndex, writeIndex } from './index-file.ts';
import { melodyFromPcm, packMelody } from './melody.ts';
import { recogniseTrack } from './recognise-track.ts';
import { listMusic, type MusicFolder } from './walk.ts';

interface Library {
  file: string;
  entries: LibraryEntry[];
}

interface PlannedPass {
  total: number;
  /** New or changed since they were indexed. */
  stale: FileFacts[];
}

interface DecodedTrack {
  facts: FileFacts;
  samples: Float32Array;
}

let library: Promise<Library> | undefined;
let listed: MusicFolder = { files: [], unread: [] };

function opened(): Promise<Library> {
  if (!library) throw new Error('the music index was not opened');
  return library;
}

/** False for one that is indexed as it now is. */
function isStale({ file, size, mtimeMs }: FileFacts, known: ReadonlyMap<string, LibraryEntry>): boolean {
  const entry = known.get(file);
  return entry?.size !== size || entry.mtimeMs !== mtimeMs || entry.tune === undefined;
}

async function plan(folder: string): Promise<PlannedPass> {
  const { entries } = await opened();
  const known = new Map(entries.map((entry) => [entry.file, entry]));
  listed = await listMusic(folder);
  const stale: FileFacts[] = [];
  for (const file of listed.files) {
    const found = await stat(file).catch(() => null);
    const facts = found && { file, size: found.size, mtimeMs: found.mtimeMs };
    if (facts && isStale(facts, known)) stale.push(facts);
  }
  return { total: listed.files.length, stale };
}

/** `tracks` is how many there are now. */
async function add({ facts, samples }: DecodedTrack): Promise<{ added: boolean; tracks: number }> {
  const { entries } = await opened();
  const landmarks = hashesOf(samples);
  if (landmarks.hashes.length === 0) return { added: false, tracks: entries.length };
  const entry = newEntry(facts, landmarks, packMelody(melodyFromPcm(samples)));
  const at = entries.findIndex(({ file }) => file === facts.file);
  if (at < 0) entries.push(entry);
  else entries[at] = entry;
  return { added: true, tracks: entries.length };
}

async function save(): Promise<void> {
  const { file, entries } = await opened();
  writeIndex(file, entries);
}

const api = {
  /** Answers once the index is read. Every other request waits for that by itself. */
  async open(file: string): Promise<number> {
    library ??= readIndex(file).then((entries) => ({ file, entries }));
    try {
      return (await library).entries.length;
    } catch (error) {
      library = undefined;
      throw error;
    }
  },
  plan,
  add,
  save,
  /** Drops the tracks that are gone. What lies in a folder that could not be read may still be there. */
  async finish(_: undefined): Promise<number> {
    const current = await opened();
    const files = new Set(listed.files);
    // A drive that is not there can also leave an empty folder behind.
    if (files.size > 0) {
      current.entries = current.entries.filter(
        ({ file }) => files.has(file) || listed.unread.some((folder) => isInside(folder, file)),
      );
    }
    await save();
    return current.entries.length;
  },
  async recognise(samples: Float32Array) {
    const { entries } = await opened();
    const landmarks = hashesOf(samples);
    return landmarks.hashes.length > 0 ? recogniseTrack(landmarks, entries) : null;
  },
  async hum(samples: Float32Array) {
    const { entries } = await opened();
    return compareHum(melodyFromPcm(samples), entries);
  },
};

export type SongLibraryApi = typeof api;

serveWorker(api);
