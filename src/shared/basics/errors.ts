// Expected failures as results, and reading what a `catch` caught.
import type { Sayable } from '../language/said.ts';
import { asRecord, asString, toText } from './records.ts';

/**
 * The outcome of an operation that can fail in an expected way. `message` is a full sentence for the user, in English.
 * One with names or numbers in it is `said`: `OkResult<Sayable>`.
 */
export interface OkResult<Message extends Sayable = string> {
  ok: boolean;
  message?: Message;
}

export function errorMessage(error: unknown): string {
  return asString(asRecord(error).message, toText(error));
}

/** A system error's code, such as "ENOENT", or the empty text. */
export function errorCode(error: unknown): string {
  return asString(asRecord(error).code);
}

export function abortError(): Error {
  return Object.assign(new Error('Aborted'), { name: 'AbortError' });
}

export function isAbortError(error: unknown): boolean {
  return asRecord(error).name === 'AbortError';
}
