// The JSON that goes to and comes from the product API.
import { asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';

/** The answer's JSON object; an empty one when the body is anything else or cannot be read. */
export async function readAnswer(response: Response): Promise<UnknownRecord> {
  return asRecord(await response.json().catch(() => null));
}

/** Request options that send `body` as JSON. */
export function jsonRequest(body: unknown, method = 'POST') {
  return { method, headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) };
}

/** Such as a gateway sends for a service that is down. It is no reason to show anybody. */
export function isWebPage(text: string): boolean {
  return /^\s*<(?:!doctype|html|\?xml)\b/i.test(text);
}
