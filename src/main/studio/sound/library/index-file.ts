// The index of all sounds on disk. It can hold tens of thousands, so it is read and written a line at a time, and the
// program stays at the user's service meanwhile.
import { mkdir, open } from 'node:fs/promises';
import path from 'node:path';
import { asList, asRecord, parseJson } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { readWholeInTime, renameInTime, setAside } from '../../../core/store/atomic-file.ts';
import { temporaryNameOf } from '../../../core/store/temporary-name.ts';
import { isSoundEntry, type SoundEntry } from './entry.ts';

const log = logger('sound');

const FIRST_LINE = '{"v":1,"entries":[';
const LAST_LINE = ']}';
const PIECE_CHARS = 256 * 1024;

export interface IndexReading {
  entries: Map<string, SoundEntry>;
  /** It holds something that could not be read, so it must not be written over. */
  isUnusable: boolean;
}

function keep(entries: Map<string, SoundEntry>, value: unknown): void {
  if (isSoundEntry(value)) entries.set(value.id, value);
}

/** False when the text is not laid out in lines, or its end is missing. */
async function readLines(bytes: Buffer, entries: Map<string, SoundEntry>): Promise<boolean> {
  const pause = pacer();
  let at = bytes.indexOf('\n') + 1;
  if (bytes.toString('utf8', 0, at).trim() !== FIRST_LINE) return false;
  while (at < bytes.length) {
    const newLine = bytes.indexOf('\n', at);
    const end = newLine < 0 ? bytes.length : newLine;
    const line = bytes.toString('utf8', at, end);
    if (line === LAST_LINE) return true;
    keep(entries, parseJson(line.endsWith(',') ? line.slice(0, -1) : line));
    at = end + 1;
    await pause();
  }
  return false;
}

/** Throws while it cannot be read. */
export async function readIndex(file: string): Promise<IndexReading> {
  const entries = new Map<string, SoundEntry>();
  const bytes = await readWholeInTime(file);
  if (!bytes) return { entries, isUnusable: false };
  if (await readLines(bytes, entries)) return { entries, isUnusable: false };
  entries.clear();
  const whole = asRecord(parseJson(bytes.toString())).entries;
  const isUnusable = !Array.isArray(whole);
  if (isUnusable) log.error('the index is damaged, so the sound folders have to be scanned again');
  for (const value of asList(whole)) keep(entries, value);
  return { entries, isUnusable };
}

/** Whatever happens, the file holds the old index or the new one. */
export async function writeIndex(
  file: string,
  entries: readonly SoundEntry[],
  { isUnusable }: Pick<IndexReading, 'isUnusable'>,
): Promise<void> {
  const temporary = temporaryNameOf(file);
  await mkdir(path.dirname(file), { recursive: true });
  const handle = await open(temporary, 'w');
  try {
    const pause = pacer();
    let piece = `${FIRST_LINE}\n`;
    for (const [index, entry] of entries.entries()) {
      piece += `${JSON.stringify(entry)}${index < entries.length - 1 ? ',' : ''}\n`;
      if (piece.length >= PIECE_CHARS) {
        await handle.appendFile(piece);
        piece = '';
      }
      await pause();
    }
    await handle.appendFile(piece + LAST_LINE);
    await handle.sync();
  } finally {
    await handle.close();
  }
  if (isUnusable) setAside(file);
  await renameInTime(temporary, file);
}
