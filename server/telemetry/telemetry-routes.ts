// Where the program's telemetry ends when it runs on its own. Day counts are kept; the rest is dropped.
import { promisify } from 'node:util';
import { brotliDecompress } from 'node:zlib';
import { sha256Hex } from '../../src/main/core/store/digest.ts';
import { asRecord, asString, isRecord, parseJson } from '../../src/shared/basics/records.ts';
import { countsFromEvents } from '../../src/shared/grow/counts.ts';
import { isEventType } from '../../src/shared/telemetry/event-schema.ts';
import type { ServerContext } from '../context.ts';
import { json, Refused, type ApiRequest, type Reply, type Route } from '../http/route.ts';
import { addDayCounts } from './day-counts.ts';

const MAX_BATCH_BYTES = 16 * 1024 * 1024;

async function batchLines(request: ApiRequest): Promise<string[]> {
  if (request.header('x-dorvane-codec') !== 'br')
    throw new Refused(415, 'A batch is compressed with Brotli.');
  const raw = await promisify(brotliDecompress)(await request.bytes(), {
    maxOutputLength: MAX_BATCH_BYTES,
  }).catch(() => {
    throw new Refused(422, 'That batch could not be decompressed.');
  });
  return raw.toString('utf8').split('\n').filter(Boolean);
}

function readEvent(line: string) {
  const { type, ts, payload } = asRecord(parseJson(line));
  const time = new Date(asString(ts));
  const isSound = !Number.isNaN(time.getTime()) && isEventType(type) && isRecord(payload);
  return isSound ? { ts: time, type, payload } : null;
}

async function receiveEvents(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const batchId = request.header('x-dorvane-id');
  if (!batchId) throw new Refused(422, 'A batch needs an id.');
  const read = (await batchLines(request)).map(readEvent);
  const rejected = read.flatMap((event, index) => (event ? [] : [index]));
  if (rejected.length > 0) return json({ error: 'invalid_event', rejected }, 422);

  const events = read.filter((event) => event !== null);
  addDayCounts(recordsFolder, batchId, countsFromEvents(events, Number(request.header('x-dorvane-tz'))));
  return { status: 204 };
}

function takeAndDrop(path: string, access: Route['access'] = 'agreed'): Route {
  return { method: 'POST', path, access, answer: (request) => request.bytes().then(() => ({ status: 204 })) };
}

export const TELEMETRY_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/api/events', access: 'agreed', answer: receiveEvents },
  {
    method: 'POST',
    path: '/api/runs',
    access: 'agreed',
    answer: async (request) => json({ sha256: sha256Hex(await request.bytes()) }),
  },
  takeAndDrop('/api/audio'),
  takeAndDrop('/api/corrections'),
  takeAndDrop('/api/skills/repair-events'),
  // These carry no account, by design.
  takeAndDrop('/api/improve', 'anyone'),
];
