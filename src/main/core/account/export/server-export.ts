// The server's part of an export: its answer as received, and the recordings that the answer points to.
import { asRecord, asString, isOneOf, parseJson } from '../../../../shared/basics/records.ts';
import { stageFile } from './staging.ts';

const RECORDING_ID = /^[\w-]{1,80}$/;
const EXTENSION_OF_CODEC = [
  ['json', 'json'],
  ['ogg', 'ogg'],
  ['mp4', 'm4a'],
] as const;

type Download = (path: string) => Promise<Uint8Array | null>;

function readRecording(line: string): { path: string; file: string } | null {
  const entry = asRecord(parseJson(line));
  const row = asRecord(entry.row);
  const path = asString(row.download);
  const id = asString(row.id);
  if (entry.kind !== 'archive' || !isOneOf(row.kind, ['audio', 'correction'])) return null;
  // The path is appended to the origin and fetched with the token: ".other.host/" would change the host.
  if (!path.startsWith('/') || !RECORDING_ID.test(id)) return null;
  const extension = EXTENSION_OF_CODEC.find(([codec]) => asString(row.codec).includes(codec))?.[1] ?? 'webm';
  return { path, file: `${id}.${extension}` };
}

/** Gives the number of recordings saved. One that cannot be downloaded is skipped. */
export async function writeServerExport(staging: string, text: string, download?: Download): Promise<number> {
  await stageFile(staging, 'server/account.ndjson', text);
  let saved = 0;
  for (const recording of text.split('\n').map(readRecording)) {
    const bytes = recording && (await download?.(recording.path).catch(() => null));
    if (!bytes) continue;
    await stageFile(staging, `server/recordings/${recording.file}`, bytes);
    saved++;
  }
  return saved;
}
