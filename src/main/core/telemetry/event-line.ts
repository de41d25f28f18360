// One event as the line of JSON that is stored and uploaded, with only what the schema allows.
import { randomUUID } from 'node:crypto';
import { isRecord, parseJson, type UnknownRecord } from '../../../shared/basics/records.ts';
import { stripContent } from '../../../shared/telemetry/content-fields.ts';
import { EVENT_SCHEMA, isEventType, NEVER_COLLECT } from '../../../shared/telemetry/event-schema.ts';
import { logger } from '../log/logger.ts';

const log = logger('events');

const LINE_VERSION = 1;

let session = randomUUID();

export function beginEventSession(): void {
  session = randomUUID();
}

/** Null for an unknown type, and for a payload with a field that is never collected. */
export function eventLine(type: string, given: object): string | null {
  if (!isEventType(type)) return null;
  const forbidden = NEVER_COLLECT.find((field) => field in given);
  if (forbidden) {
    log.error(`refusing to record ${type}: it carried ${forbidden}, which is never collected`);
    return null;
  }
  const contentFree = stripContent(type, given);
  const payload: UnknownRecord = {};
  for (const field of EVENT_SCHEMA[type]) payload[field] = contentFree[field];
  return JSON.stringify({
    id: randomUUID(),
    type,
    v: LINE_VERSION,
    session,
    ts: new Date().toISOString(),
    payload,
  });
}

/** Takes out of a stored line what an older version did not yet count as content. */
export function stripLine(line: string): string {
  const event = parseJson(line);
  if (!isRecord(event) || typeof event.type !== 'string' || !isRecord(event.payload)) return line;
  const payload = stripContent(event.type, event.payload);
  return Object.keys(payload).length === Object.keys(event.payload).length
    ? line
    : JSON.stringify({ ...event, payload });
}
