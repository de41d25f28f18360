// Takes the user's words out of a log message, leaving their length, so that a log can be shared.
import { toText } from '../../../shared/basics/records.ts';

/** Always five characters. */
export type LogLevel = 'INFO ' | 'WARN ' | 'ERROR';

const QUOTED_MIN = 12;
const MAX_LINE = 600;

/** Lines of an agent run, which may carry the request or a page's text unquoted. */
const RUN_TAGS = /^\[(?:agent|jobs|learn|research|goal|plan|skills)\]/;

/** In a run's line, whatever follows one of these is the user's. */
const CONTENT_AFTER = [
  /the user interjected: /,
  /approved by the user's setting: /,
  /approved without asking: /,
  /nothing shows that: /,
  /from what was asked: /,
  /nothing observed proves: /,
  /finishing unproven — /,
  /proceeding without confirmation: /,
  /researched a fix for a repeated action — /,
  /recovered a dictation, on the clipboard: /,
  /^\[jobs\] [\w-]+: /,
  /^\[learn\] [^:]{0,40}: /,
];

const QUOTATIONS = [/"[^"\n]*"/g, /“[^”\n]*”/g, /«[^»\n]*»/g];

const PROVIDER_ERROR = /\{"error":\s*\{/;
const PROVIDER_FIELD = /"(?:message|type|code|param)":\s*"(?:[^"\\\n]|\\.){0,400}"/g;

const MODEL_FAMILIES = [
  'deepseek',
  'gpt-oss',
  'openai/gpt-oss',
  'llama',
  'meta-llama',
  'whisper',
  'distil-whisper',
  'qwen',
  'moonshotai',
  'kimi',
];
const MODEL_ID = new RegExp(String.raw`"(?:${MODEL_FAMILIES.join('|')})[\w.:/-]{0,60}"`, 'g');

/** Just long enough to be masked, but the settings store reads it back from the log. */
const UNASSIGNED = /"\(unassigned\)"/g;

const PLACEHOLDER = /\uE000(\d+)\uE001/g;

function lengthMarker(length: number): string {
  return `…(${length} chars)`;
}

/** The quoted pieces of this message that are no one's words, and that diagnosis needs. */
function verbatimPieces(text: string): RegExp[] {
  return [
    ...(PROVIDER_ERROR.test(text) ? [PROVIDER_FIELD] : []),
    MODEL_ID,
    ...(text.startsWith('[store]') ? [UNASSIGNED] : []),
  ];
}

function cutRunContent(text: string): string {
  const [firstLine = '', ...moreLines] = text.split('\n');
  let line = moreLines.length > 0 ? `${firstLine} (+${moreLines.length} lines)` : firstLine;
  for (const leadIn of CONTENT_AFTER) {
    const match = leadIn.exec(line);
    if (!match) continue;
    const kept = match.index + match[0].length;
    line = line.slice(0, kept) + lengthMarker(line.length - kept);
  }
  return line;
}

function maskQuotation(quotation: string): string {
  const length = quotation.length - 2;
  return length < QUOTED_MIN ? quotation : quotation.slice(0, 1) + lengthMarker(length) + quotation.slice(-1);
}

export function scrubLogLine(message: unknown, level: LogLevel = 'INFO '): string {
  let text = toText(message);
  const held: string[] = [];
  for (const piece of verbatimPieces(text))
    text = text.replace(piece, (match) => `\uE000${held.push(match) - 1}\uE001`);
  if (RUN_TAGS.test(text)) text = cutRunContent(text);
  for (const quotation of QUOTATIONS) text = text.replace(quotation, maskQuotation);
  text = text.replace(PLACEHOLDER, (placeholder, index: string) => held[Number(index)] ?? placeholder);
  if (level === 'ERROR' || text.length <= MAX_LINE) return text;
  return `${text.slice(0, MAX_LINE)}…(+${text.length - MAX_LINE} chars)`;
}
