// What the network says of the date. Every answer from outside bears one, so nothing is asked for its sake.
import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asList, asRecord, asString } from '../../../shared/basics/records.ts';
import { DAY_MS, HOUR_MS } from '../../../shared/basics/time.ts';
import { isLoopbackHost } from '../../../shared/mcp/loopback.ts';

/** Of every HTTP client of Node's family. The message names the request and its response. */
const ANSWERS = 'undici:request:headers';

const agreed = new Emitter();
let agreedAt = -Infinity;

/** Somebody outside gave the date that this computer has. */
export const onDateAgreed = agreed.on;

export function isDateAgreed(): boolean {
  return Number.isFinite(agreedAt);
}

/** Names and values alternate, as the bytes that arrived. */
function dateIn(headers: readonly unknown[]): number {
  const texts = headers.map((part) => (part instanceof Uint8Array ? Buffer.from(part).toString() : ''));
  const at = texts.findIndex((name, index) => index % 2 === 0 && name.toLowerCase() === 'date');
  return Date.parse(texts[at + 1] ?? '');
}

function hear(message: unknown): void {
  const { request, response } = asRecord(message);
  const origin = asString(asRecord(request).origin);
  // This computer itself would only confirm its own mistake.
  if (isLoopbackHost(URL.parse(origin)?.hostname ?? 'localhost')) return;
  const date = dateIn(asList(asRecord(response).headers));
  if (Math.abs(date - Date.now()) >= DAY_MS || Date.now() - agreedAt < HOUR_MS) return;
  agreedAt = Date.now();
  agreed.emit();
}

export function heedNetworkDate(): Unsubscribe {
  subscribe(ANSWERS, hear);
  return () => void unsubscribe(ANSWERS, hear);
}
