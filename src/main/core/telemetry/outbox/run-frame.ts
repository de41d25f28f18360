// The stored form of a queued run:
//
//   header length (4 bytes, big-endian) | header (JSON) | gzip body
import { promisify } from 'node:util';
import zlib from 'node:zlib';
import {
  asNumber,
  asRecord,
  asString,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import {
  contentFreeRunBody,
  contentFreeRunSummary,
  RUN_SCHEMA_VERSION,
} from '../../../../shared/telemetry/run-summary.ts';
import { sha256Hex } from '../../store/digest.ts';

const LENGTH_BYTES = 4;

export interface RunHeader {
  id: string;
  summary: UnknownRecord;
  /** Older versions kept the run's steps here. */
  recipe: unknown;
  /** Of the compressed body. */
  sha256: string;
  rawBytes: number;
}

export interface QueuedRun {
  header: RunHeader;
  body: Buffer;
}

export async function packRun(id: string, summary: UnknownRecord): Promise<QueuedRun> {
  const raw = Buffer.from(JSON.stringify(contentFreeRunBody(summary)));
  const body = await promisify(zlib.gzip)(raw, { level: 9 });
  return { header: { id, summary, recipe: null, sha256: sha256Hex(body), rawBytes: raw.length }, body };
}

export function frameRun(header: RunHeader, body: Uint8Array): Buffer {
  const headerBytes = Buffer.from(JSON.stringify(header));
  const length = Buffer.alloc(LENGTH_BYTES);
  length.writeUInt32BE(headerBytes.length);
  return Buffer.concat([length, headerBytes, body]);
}

export function unframeRun(frame: Buffer): QueuedRun | null {
  if (frame.length < LENGTH_BYTES) return null;
  const bodyStart = LENGTH_BYTES + frame.readUInt32BE(0);
  if (bodyStart > frame.length) return null;
  const stored = asRecord(parseJson(frame.toString('utf8', LENGTH_BYTES, bodyStart)));
  const header = {
    id: asString(stored.id),
    summary: asRecord(stored.summary),
    recipe: stored.recipe ?? null,
    sha256: asString(stored.sha256),
    rawBytes: asNumber(stored.rawBytes),
  };
  return header.id && header.sha256 ? { header, body: frame.subarray(bodyStart) } : null;
}

/** The body of an older version's frame holds the whole run, so it is built anew from the summary. */
export async function contentFreeQueuedRun(header: RunHeader, body: Buffer): Promise<QueuedRun> {
  const summary = contentFreeRunSummary({ ...header.summary, schemaV: RUN_SCHEMA_VERSION });
  const isCurrent =
    header.recipe === null && header.summary.schemaV === RUN_SCHEMA_VERSION && !('task' in header.summary);
  return isCurrent ? { header: { ...header, summary }, body } : packRun(header.id, summary);
}
