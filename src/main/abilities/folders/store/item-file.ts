// An item's Markdown file: what it is at the top, then its parts, each under a marker line by which it is cited.
import { sum } from '../../../../shared/basics/numbers.ts';
import { fillPlaceholders, type Said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { ConvertedFile } from '../convert/converted-file.ts';
import { WHOLE_FILE } from '../convert/text-parts.ts';
import { labelFrom, MANIFEST_VERSION, type FolderEntry, type FolderPart } from './manifest.ts';

const SUMMARY_CHARS = 160;
const SUMMARY_LINES = 2;
const MARKER = /^<!-- S\d+ \| (.+) -->$/;
const NOT_TELLING = /^(?:<!--|#|>|```|\|? *---)/;

/** A part's label as its marker has it. */
export function labelText(label: Said): string {
  return collapseSpaces(fillPlaceholders(label));
}

/** The label of the part that begins on a line. */
export function markedLabel(line: string): string | undefined {
  return MARKER.exec(line.trim())?.[1];
}

/** A text without markers, such as a note that the user wrote, is one part. */
export function partsOf(text: string): FolderPart[] {
  const parts = text.split('\n').flatMap((line, index) => {
    const label = markedLabel(line);
    return label ? [{ label: labelFrom(label), line: index + 1 }] : [];
  });
  return parts.length > 0 ? parts : [{ label: WHOLE_FILE, line: 1 }];
}

function* linesOf(text: string): Generator<string> {
  for (let start = 0; start <= text.length;) {
    const end = text.indexOf('\n', start);
    yield text.slice(start, end < 0 ? undefined : end);
    if (end < 0) return;
    start = end + 1;
  }
}

/** The offset at which a text goes on after its front matter. */
export function frontMatterEnd(text: string): number {
  if (!/^---[ \t]*\r?\n/.test(text)) return 0;
  const closing = /\n---[ \t]*(?:\r?\n|$)/g;
  closing.lastIndex = text.indexOf('\n');
  return closing.exec(text) ? closing.lastIndex : 0;
}

/** The first two lines that say something. */
export function summaryOf(text: string): string {
  const telling = linesOf(text.slice(frontMatterEnd(text)))
    .map((line) => line.trim())
    .filter((line) => line !== '' && !NOT_TELLING.test(line))
    .take(SUMMARY_LINES);
  const summary = collapseSpaces([...telling].join(' ').replaceAll('|', ' '));
  return summary.length > SUMMARY_CHARS ? `${cutText(summary, SUMMARY_CHARS - 1)}…` : summary;
}

function headOf(entry: FolderEntry, { parts, notes }: ConvertedFile): string[] {
  const { id, title, kind, origin, source, original, sha256, added } = entry;
  return [
    '---',
    `dorvane: ${MANIFEST_VERSION}`,
    `id: ${id}`,
    `title: ${JSON.stringify(title)}`,
    `kind: ${JSON.stringify(kind)}`,
    `origin: ${origin}`,
    `source: ${JSON.stringify(source)}`,
    ...(original ? [`original: ${JSON.stringify(original)}`] : []),
    `sha256: ${sha256}`,
    `added: ${new Date(added).toISOString()}`,
    `parts: ${parts.length}`,
    '---',
    '',
    `# ${collapseSpaces(title)}`,
    '',
    ...(notes.length > 0 ? [...notes.map((note) => `> ${note}`), ''] : []),
  ];
}

/** The file in pieces, because that of a large document is better never held as one text. */
export function renderEntry(
  entry: FolderEntry,
  converted: ConvertedFile,
): { pieces: string[]; parts: FolderPart[]; chars: number } {
  const head = headOf(entry, converted);
  const pieces = [`${head.join('\n')}\n`];
  const parts: FolderPart[] = [];
  let line = head.length + 1;
  for (const { label, markdown, via } of converted.parts) {
    const text = markdown.replaceAll('\r\n', '\n').trim();
    pieces.push(`<!-- ${entry.id} | ${labelText(label)} -->\n\n${text}\n\n`);
    parts.push({ label, line, ...(via === 'ocr' && { via }) });
    line += 3 + text.split('\n').length;
  }
  return { pieces, parts, chars: sum(converted.parts.map(({ markdown }) => markdown.length)) };
}
