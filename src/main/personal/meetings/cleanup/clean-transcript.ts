// Corrects misheard names and slips in a transcript, turn by turn. Any doubt keeps what was heard.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList, asRecord, asTrimmed } from '../../../../shared/basics/records.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { AskJson } from '../wraps/write-up-questions.ts';
import { findTerms, type GlossaryTerm } from './glossary.ts';
import { plausible } from './plausible.ts';

const log = logger('meet:cleanup');

const BRIEF = serverPrompt('meet-clean', 1);
const SECTION_CHARS = 4000;
/** What the number and the speaker of a turn add to its text. */
const TURN_CHARS = 20;
const ANSWER_TOKENS = { fewest: 1000, most: 8000 };

export interface CleanOptions {
  ask: AskJson;
  signal?: AbortSignal;
  /** Spellings that the user has confirmed. */
  known: readonly string[];
  onProgress(done: number, total: number, what: Said): void;
}

function cutSections(segments: readonly MeetSegment[]): MeetSegment[][] {
  const sections: MeetSegment[][] = [];
  let size = 0;
  for (const segment of segments) {
    const cost = segment.text.length + TURN_CHARS;
    const section = sections.at(-1);
    if (section && size + cost <= SECTION_CHARS) {
      section.push(segment);
      size += cost;
    } else {
      sections.push([segment]);
      size = cost;
    }
  }
  return sections;
}

function sectionBody(section: readonly MeetSegment[], terms: readonly GlossaryTerm[]): string {
  const spellings = terms.map(({ correct, heard }) => `  ${correct}  (heard as: ${heard.join(', ')})`);
  const turns = section.map(({ speaker, text }, number) => `${number}\t${speaker || '?'}\t${text}`);
  const glossary =
    spellings.length > 0 ? ['Glossary — these are the correct spellings:', ...spellings, ''] : [];
  return [...glossary, 'Turns:', ...turns].join('\n');
}

function readTurns(answer: unknown, size: number): Map<number, string> {
  const texts = new Map<number, string>();
  for (const turn of asList(asRecord(answer).turns)) {
    const { n, text } = asRecord(turn);
    const isTurn = typeof n === 'number' && Number.isInteger(n) && n >= 0 && n < size;
    if (isTurn && asTrimmed(text)) texts.set(n, asTrimmed(text));
  }
  return texts;
}

/** Null when the answer cannot be trusted for the whole section. */
async function correctSection(
  section: readonly MeetSegment[],
  terms: readonly GlossaryTerm[],
  ask: AskJson,
): Promise<MeetSegment[] | null> {
  const body = sectionBody(section, terms);
  const maxTokens = clamp(Math.round(body.length / 2), ANSWER_TOKENS.fewest, ANSWER_TOKENS.most);
  const answer = await ask(BRIEF, body, { label: 'meet-clean', maxTokens });
  if (answer === null) return null;
  const texts = readTurns(answer, section.length);
  if (texts.size !== section.length) {
    log.warn(`a section came back with ${texts.size} of ${section.length} turns — leaving it alone`);
    return null;
  }
  return section.map((segment, number) => {
    const text = texts.get(number) ?? segment.text;
    if (text === segment.text) return segment;
    if (plausible(segment.text, text)) return { ...segment, text };
    log.warn('a turn changed too much to be a correction — keeping the original');
    return segment;
  });
}

/** The same lines in the same order, of which only the text can differ. */
export async function cleanTranscript(
  segments: MeetSegment[],
  { ask, signal, known, onProgress }: CleanOptions,
): Promise<MeetSegment[]> {
  if (segments.length < 2) return segments;
  const sections = cutSections(segments);
  const total = sections.length + 1;
  const correcting =
    sections.length === 1
      ? said('Correcting 1 section')
      : said('Correcting {count} sections', { count: sections.length });
  onProgress(0, total, said('Reading the whole transcript for names'));
  const terms = await findTerms(segments, known, ask);
  onProgress(1, total, correcting);

  const cleaned: MeetSegment[] = [];
  let skipped = 0;
  for (const [number, section] of sections.entries()) {
    const corrected = signal?.aborted ? null : await correctSection(section, terms, ask);
    if (!corrected) skipped++;
    cleaned.push(...(corrected ?? section));
    if (!signal?.aborted) onProgress(number + 2, total, correcting);
  }
  const changed = cleaned.filter((segment, at) => segment !== segments[at]).length;
  log.info(
    `${changed} of ${segments.length} turns corrected, ${terms.length} terms in the glossary, ${skipped} sections left alone`,
  );
  return cleaned;
}
