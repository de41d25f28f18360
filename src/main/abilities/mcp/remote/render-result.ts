// The answer of a tool as the text that the model reads.
import { asList, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';

export const EMPTY_RESULT = '(the server returned nothing)';
export const MAX_RESULT_CHARS = 40_000;

export interface RenderedResult {
  ok: boolean;
  text: string;
  /** The call was sent, and its answer was lost. */
  isLost?: true;
}

function resourceText({ uri, text, mimeType }: UnknownRecord): string {
  const address = asString(uri);
  if (typeof text === 'string' && text) return (address && `[${address}]\n`) + text;
  return `[resource ${address} ${asString(mimeType)}]`.replace(/\s+\]$/, ']').trim();
}

function itemText(item: UnknownRecord): string {
  const type = asString(item.type);
  if (type === 'text') return asString(item.text);
  if (type === 'resource_link') return `[${asString(item.name) || 'link'}] ${asString(item.uri)}`.trim();
  if (type === 'resource') return resourceText(asRecord(item.resource));
  const mimeType = asString(item.mimeType);
  return mimeType ? `[${type} ${mimeType} omitted]` : `[${type} omitted]`;
}

export function renderToolResult(result: unknown, most = MAX_RESULT_CHARS): RenderedResult {
  const { content, structuredContent, isError } = asRecord(result);
  const pieces = asList(content).map((item) => itemText(asRecord(item)));
  const shown = pieces.filter(Boolean).join('\n').trim();
  const structured = () => orElse(() => JSON.stringify(structuredContent), '') ?? '';
  const text = shown || (structuredContent ? structured() : '') || EMPTY_RESULT;
  return {
    ok: isError !== true,
    text: text.length > most ? `${cutText(text, most)}\n… (cut)` : text,
  };
}
