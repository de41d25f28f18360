// The text of a Google Doc: reading it, telling whether the person's words survived, and putting them back.
import {
  asList,
  asRecord,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { Slot } from '../../../../shared/basics/slot.ts';

/** A shorter document is never judged: rewording a few lines is no loss. */
const MIN_WORDS_TO_JUDGE = 20;
const MIN_SHARE_KEPT = 0.5;

const TEXT_FIELDS =
  'body(content(paragraph(elements(textRun(content))),table(tableRows(tableCells(content(paragraph(elements(textRun(content)))))))))';

export interface DocsRequest {
  api: 'docs';
  path: string;
  method?: 'POST';
  query?: Record<string, string>;
  body?: UnknownRecord;
}

/** A call through the person's Google connection. Without one no document can be read or restored. */
export const googleDocsService = new Slot<
  (request: DocsRequest, signal?: AbortSignal) => Promise<{ ok: boolean; body?: unknown }>
>('googleDocsService');

export interface ContentCheck {
  lost: boolean;
  /** Distinct words in the copy, and how many of them are still there. */
  before: number;
  kept: number;
}

function distinctWords(text: string): Set<string> {
  return new Set(text.toLowerCase().match(/[\p{L}\p{N}]+/gu));
}

export function contentLost(before: string, after: string): ContentCheck {
  const words = distinctWords(before);
  if (words.size < MIN_WORDS_TO_JUDGE) return { lost: false, before: words.size, kept: words.size };
  const kept = words.intersection(distinctWords(after)).size;
  return { lost: kept / words.size < MIN_SHARE_KEPT, before: words.size, kept };
}

export function contentLostNote({ before, kept }: ContentCheck): string {
  return `CONTENT LOST [CONTENT_LOST]: the Google Doc you edited had ${before} distinct words when you started and only ${kept} of them are still in it — the person's text is gone. Undo now: press ctrl+z until it is back, then read the document to check. Organise by adding and moving, never by replacing. If it will not come back, say so; Dorvane kept a copy of the original text and will put it back.`;
}

function docPlainText(answer: unknown): string {
  return textRuns(asRecord(answer).body ?? answer);
}

function textRuns(node: unknown): string {
  if (!isRecord(node)) return asList(node).map(textRuns).join('');
  return isRecord(node.textRun) ? asString(node.textRun.content) : textRuns(Object.values(node));
}

async function callDocs(request: Omit<DocsRequest, 'api'>, signal?: AbortSignal) {
  try {
    const answer = await googleDocsService.current?.({ api: 'docs', ...request }, signal);
    return answer?.ok ? answer : null;
  } catch {
    return null;
  }
}

/** Null when it cannot be read. */
export async function readDocText(docId: string, signal?: AbortSignal): Promise<string | null> {
  const answer = await callDocs({ path: `/documents/${docId}`, query: { fields: TEXT_FIELDS } }, signal);
  return answer && docPlainText(answer.body);
}

/** Puts the copy back at the top of the document. */
export async function restoreDocText(docId: string, text: string, signal?: AbortSignal): Promise<boolean> {
  const restored = `Original text, restored by Dorvane\n${text.replace(/\n+$/, '')}\n\n`;
  const body = { requests: [{ insertText: { location: { index: 1 }, text: restored } }] };
  return (await callDocs({ method: 'POST', path: `/documents/${docId}:batchUpdate`, body }, signal)) !== null;
}
