// Reads facts out of a plain or Markdown text, in its own words.
import type { Fact } from '../../../../shared/video/fact.ts';
import { CONCLUSION_PHRASE } from './conclusions.ts';
import { dedupeFacts, renumber } from './fact-lists.ts';
import { normalizeNumber } from './numbers.ts';
import { clean, shortLines } from './one-line.ts';

/** A heading that is exactly one of these opens a summary. */
const SUMMARY_HEADINGS: ReadonlySet<string> = new Set([
  'executive summary',
  'summary',
  'key findings',
  'key takeaways',
  'conclusion',
  'conclusions',
  'takeaways',
  'the bottom line',
  'in conclusion',
  'الخلاصة',
  'الملخص',
  'الاستنتاجات',
  'الاستنتاجا',
]);

const CAPITAL = String.raw`[A-Z\u0600-\u06FF]`;
const MARKDOWN_HEADING = /^#{1,6}\s+(.{2,})$/;
const LABEL_HEADING = new RegExp(String.raw`^(?:\d{1,3}[.)]\s+)?(${CAPITAL}[^.:!?]{1,40}):$`);
const LIST_MARKER = /^(?:[-*•▪◦]|\d{1,3}[.)])\s+/;
/** "Acme: its sales rose" is about Acme. */
const LABELLED = new RegExp(String.raw`^(${CAPITAL}[\p{L}\p{N}&.' -]{1,30}?)\s*[:—–]\s+(.{8,})$`, 'u');
/** Not behind the number of a list that goes on in the line. */
const SENTENCE_END = /(?<=[.!?؟。])(?<!(?:^|\s)\d{1,2}\.)\s+(?=\S)/;
/** Leads the eye from a dish to its price. */
const ROW_OF_DOTS = /\s*(?:\.{4,}|…{2,})\s*/g;
const QUOTATION = /^["“«](.{8,200})["”»]\s*[—–-]\s*(.{2,40})$/;
/** "$15" does, and a row of dashes does not. */
const SAYS_SOMETHING = /[\p{L}\p{N}]/u;
const HAS_DIGIT = /[\d\u0660-\u0669\u06F0-\u06F9]/;
/** A longer heading names no single thing. */
const MAX_ENTITY = 40;

function headingOf(line: string): string | null {
  const marked = MARKDOWN_HEADING.exec(line)?.[1];
  if (marked) return marked.replace(/[*_`#]/g, '').trim();
  return LABEL_HEADING.exec(line)?.[1]?.trim() ?? null;
}

/** "Acme:" stands under every heading that is marked as one. */
const depthOf = (heading: string) => /^#+/.exec(heading)?.[0].length ?? Infinity;

/** "3" of "3. Go for herbal tea". */
function placeOf(line: string): Pick<Fact, 'place'> {
  const marked = /^\d{1,3}/.exec(LIST_MARKER.exec(line)?.[0] ?? '')?.[0];
  return marked ? { place: Number(marked) } : {};
}

function factOf(clause: string, entity: string, isSummary: boolean): Fact {
  const [, words, author] = QUOTATION.exec(clause) ?? [];
  if (words && author) return { id: '', entity, kind: 'quote', text: words, author };
  const kind = HAS_DIGIT.test(clause) ? 'num' : 'claim';
  return { id: '', entity, kind, text: clause, ...(isSummary && { tags: ['summary', 'common_thread'] }) };
}

/** A line's own label, when it has one, says what the line is about. */
function splitLabel(line: string, heading: string): { entity: string; body: string } {
  const [, label, body] = LABELLED.exec(line) ?? [];
  return label && body && !CONCLUSION_PHRASE.test(label)
    ? { entity: label.trim(), body }
    : { entity: heading, body: line };
}

export function factsFromText(text: string, { title }: { title?: string } = {}): Fact[] {
  const facts: Fact[] = title ? [{ id: '', entity: '-', kind: 'meta', text: clean(title) }] : [];
  let entity = '-';
  let inSummary = false;
  let lone: { heading: string; depth: number } | null = null;
  // A heading with nothing under it, not even a deeper one, is itself what the text says there.
  const keepLone = (nextDepth = 0) => {
    if (lone && nextDepth <= lone.depth)
      facts.push(...shortLines(lone.heading).map((text) => factOf(text, '-', false)));
    lone = null;
  };
  for (const written of text.split('\n')) {
    const line = written.trim();
    const heading = headingOf(line);
    if (heading !== null) {
      const depth = depthOf(line);
      keepLone(depth);
      lone = { heading, depth };
      inSummary = SUMMARY_HEADINGS.has(heading.toLowerCase());
      entity = inSummary || heading.length > MAX_ENTITY ? '-' : heading;
      continue;
    }
    if (SAYS_SOMETHING.test(line)) lone = null;
    const plain = line.replace(LIST_MARKER, '').replace(/[*_`]/g, '').replace(ROW_OF_DOTS, ' ');
    const isSummary = inSummary || CONCLUSION_PHRASE.test(plain);
    const labelled = splitLabel(plain, entity);
    let place = placeOf(line);
    for (const clause of labelled.body.split(SENTENCE_END).flatMap((sentence) => shortLines(sentence))) {
      // What follows a point without a number of its own still belongs to it.
      place = { ...place, ...placeOf(clause) };
      const said = clause.replace(LIST_MARKER, '');
      if (SAYS_SOMETHING.test(said)) facts.push({ ...factOf(said, labelled.entity, isSummary), ...place });
    }
  }
  keepLone();
  return renumber(dedupeFacts(facts)).map((fact) => {
    const value = fact.kind === 'num' ? normalizeNumber(fact.text) : null;
    return value === null ? fact : { ...fact, value };
  });
}
