// Reading what a model route answers: the JSON in a reply, and the gist of an error.
import { asRecord, asString, isRecord, parseJson } from '../../../shared/basics/records.ts';
import { embeddedJson } from '../../../shared/text/embedded-json.ts';

const FENCED_BLOCK = /```(?:json)?([^]*?)```/;
const ERROR_FIELDS = ['message', 'type', 'code', 'param'];
const ERROR_FIELD_CHARS = 400;

/** The JSON value in a reply, whatever prose or fence is around it; null when there is none. */
export function extractJson(reply: string): unknown {
  // An answer within the JSON may hold fences of its own, so the first one found need not be around the JSON.
  const fenced = FENCED_BLOCK.exec(reply)?.[1] ?? '';
  return parseJson(reply) ?? parseJson(fenced) ?? embeddedJson(fenced) ?? embeddedJson(reply) ?? null;
}

/** For the log. Only a provider's own error fields are quoted: any other body may echo the user's words. */
export function providerErrorDetail(body: string): string {
  const text = body.trim();
  if (!text) return 'empty body';
  const { error, message } = asRecord(parseJson(text));
  const described =
    typeof error === 'string' ? { message: [error, asString(message)].filter(Boolean).join(': ') } : error;
  if (!isRecord(described)) return `${text.length}-byte body that is not a provider error`;
  const fields = ERROR_FIELDS.map((name) => [name, asString(described[name]).slice(0, ERROR_FIELD_CHARS)]);
  return JSON.stringify({ error: Object.fromEntries(fields.filter(([, value]) => value)) });
}
