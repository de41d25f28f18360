// How a tool's result is written for the model, and how a failure's code is recovered from free text.
import type { FailedResult, ToolFailure, ToolResult } from './tool.ts';

const CODED_FAILURE = /^FAILED\s*\[([A-Z_]+)\]/;

/** Nobody knows whether the step did its work. */
export const MAYBE_DONE_CODE = 'MAYBE_DONE';

/** The call was at fault, and not what it found. */
export const BAD_ARGS_CODE = 'BAD_ARGS';

/** The first row with a phrase in the text gives the code. */
const CODE_PHRASES: readonly [code: string, phrases: RegExp][] = [
  [MAYBE_DONE_CODE, /\bmay have gone through all the same\b/],
  [BAD_ARGS_CODE, /\b(?:did not take that value|takes at most \d+ characters)\b/],
  ['COVERED', /\bis covered by\b/i],
  ['STALE_REF', /\b(?:element \d+ is gone|ref \d+ was ".*" when the page was described)\b/i],
  ['DECLINED', /\b(?:nothing here to confirm with|that was declined|the user said no)\b/i],
  ['NOT_CONNECTED', /\b(?:not connected|receiving end does not exist|could not establish connection)\b/i],
  ['WINDOW_NOT_FOUND', /\b(?:no current window|has no window open)\b/i],
  ['NO_TARGET', /\b(?:nothing on this page is called\b|no element\b.*\bmatch)/i],
  ['APP_NOT_RUNNING', /\bnot running\b/i],
  ['TIMEOUT', /\b(?:timed out|did not answer in time|still running after)\b/i],
  ['CANCELLED', /\bcancell?ed\b/i],
  ['REFUSED', /\b(?:refuse[ds]|not allowed|blocked)\b/i],
  ['NOT_FOUND', /\b(?:no such file|does not exist|ENOENT)\b/i],
  ['EXIT', /\bexit(?:ed)? (?:code|with)\b/i],
];

export function fail(code: string, message: string, hint?: string): ToolFailure {
  return hint ? { code, message, hint } : { code, message };
}

export function renderError({ code, message, hint }: ToolFailure, ms?: number): string {
  const pieces = [`FAILED [${code}]: ${message}`];
  if (hint) pieces.push(`HINT: ${hint}`);
  if (ms !== undefined) pieces.push(`(${ms} ms)`);
  return pieces.join(' ');
}

/** A failed result: from a reason in free form ("FAILED: <reason>"), or from a failure record. */
export function failed(why: string | ToolFailure): FailedResult {
  if (typeof why === 'string') return { ok: false, text: `FAILED: ${why}` };
  return { ok: false, text: renderError(why), error: why };
}

export function failureCode(text: string): string {
  const written = CODED_FAILURE.exec(text.trim())?.[1];
  return written ?? CODE_PHRASES.find(([, phrases]) => phrases.test(text))?.[0] ?? 'FAILED';
}

export function succeeded(text: string): ToolResult {
  return { ok: true, text };
}
