// The outbox's way to the product API, and what an answer means for a queued file.
import { promisify } from 'node:util';
import zlib from 'node:zlib';
import { asList, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../log/logger.ts';
import { readAnswer } from '../../net/answers.ts';

const log = logger('events');

const EVENTS_PATH = '/api/events';
const ID_CHARS = 64;
const REFUSED_FOR_GOOD = [403, 413, 415, 422];
const QUALITY = {
  [zlib.constants.BROTLI_PARAM_QUALITY]: 11,
  [zlib.constants.BROTLI_PARAM_LGWIN]: 24,
  [zlib.constants.BROTLI_PARAM_MODE]: zlib.constants.BROTLI_MODE_TEXT,
};

type Headers = Record<string, string>;

export interface EventsConfig {
  /** Asked at each use: the local API's port can change. */
  apiOrigin: () => string;
  auth: () => Headers;
  collecting: () => { events: boolean; audio: boolean };
}

/** "stop" ends the whole pass, "hold" only this queue's part of it; both keep the file. */
export type Verdict = 'sent' | 'stop' | 'discard' | 'hold';

export interface Answer {
  status: number;
  error: string;
  field: string;
  /** The positions of the lines that the server refused. */
  rejected: number[];
  body: UnknownRecord;
}

let config: EventsConfig | undefined;
let ownerChanges = 0;
let passOwner = 0;

/** Until this is called, and after it is called with nothing, nothing is collected or sent. */
export function configureEvents(next: EventsConfig | undefined): void {
  config = next;
}

export function consent(): { events: boolean; audio: boolean } {
  return config?.collecting() ?? { events: false, audio: false };
}

function origin(): string {
  return config?.apiOrigin().replace(/\/+$/, '') ?? '';
}

function isSignedIn(): boolean {
  return origin() !== '' && Boolean(config?.auth().authorization);
}

export function mayUpload(): boolean {
  return consent().events && isSignedIn();
}

/** Changes whenever the outbox is discarded. Work that awaits compares it, so as not to reach the next user's outbox. */
export function outboxOwner(): number {
  return ownerChanges;
}

export function noteOwnerGone(): void {
  ownerChanges++;
}

/** Ends a pass whose user has signed out, or taken back their consent, while it ran. */
export class PassEnded extends Error {}

export function beginPass(): void {
  passOwner = ownerChanges;
}

export function verdictFor(status: number): Verdict {
  if (status >= 200 && status < 300) return 'sent';
  if (status === 401) return 'stop';
  return REFUSED_FOR_GOOD.includes(status) ? 'discard' : 'hold';
}

/** Whether the server is done with the file, one way or the other. */
export function isSettled(verdict: Verdict): boolean {
  return verdict === 'sent' || verdict === 'discard';
}

/** Only for the steps of an upload pass. */
export async function post(path: string, bytes: Uint8Array, headers: Headers): Promise<Answer> {
  if (passOwner !== ownerChanges || !mayUpload()) throw new PassEnded();
  const response = await fetch(origin() + path, {
    method: 'POST',
    headers: { ...config?.auth(), ...headers },
    body: new Uint8Array(bytes),
  });
  const body = await readAnswer(response);
  if (passOwner !== ownerChanges) throw new PassEnded();
  const refusal = response.ok ? {} : body;
  return {
    status: response.status,
    error: asString(refusal.error),
    field: asString(refusal.field),
    rejected: asList(refusal.rejected).filter(
      (index): index is number => Number.isInteger(index) && Number(index) >= 0,
    ),
    body,
  };
}

/** Posts the event lines of the queued file `name`. Compression runs on the thread pool. */
export async function postLines(name: string, lines: string[], extraHeaders: Headers = {}): Promise<Answer> {
  const raw = Buffer.from(`${lines.join('\n')}\n`);
  const params = { ...QUALITY, [zlib.constants.BROTLI_PARAM_SIZE_HINT]: raw.length };
  return post(EVENTS_PATH, await promisify(zlib.brotliCompress)(raw, { params }), {
    'content-type': 'application/octet-stream',
    'x-dorvane-id': name.replace(/[^\w-]/g, '').slice(-ID_CHARS),
    'x-dorvane-codec': 'br',
    'x-dorvane-raw-bytes': String(raw.length),
    ...extraHeaders,
  });
}

export function logDiscard({ status, error, field }: Answer, what = EVENTS_PATH): void {
  log.error(
    `the backend refused ${what} for good (${status} ${error}${field && `, field ${field}`}) — discarding it`,
  );
}

export async function send(path: string, bytes: Uint8Array, headers: Headers): Promise<Verdict> {
  const answer = await post(path, bytes, headers);
  const verdict = verdictFor(answer.status);
  if (verdict === 'discard') logDiscard(answer, path);
  return verdict;
}

const GET_TIMEOUT_MS = 4000;

/** The JSON of a successful answer; null when signed out, and on any failure. */
export async function serverGet(path: string): Promise<unknown> {
  try {
    if (!isSignedIn() || !path.startsWith('/')) return null;
    const response = await fetch(origin() + path, {
      headers: config?.auth(),
      signal: AbortSignal.timeout(GET_TIMEOUT_MS),
    });
    return response.ok ? await response.json() : null;
  } catch {
    return null;
  }
}
