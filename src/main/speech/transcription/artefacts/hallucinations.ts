// Removes from a transcript what nobody said.
import { collapseLoops } from './loops.ts';
import { ARTIFACT_PATTERNS, NOISE_CAPTIONS, STOCK_CAPTIONS } from './patterns.ts';
import { closeGaps, cutMatches, type Stripped } from './stripped.ts';

const YEAR = String.raw`((?:19|20)\d\d)`;
const DATE_WITH_YEAR_REPEATED = new RegExp(
  String.raw`\b(\d{1,4}([-/.])\d{1,2}\2${YEAR})(?:(?:\s*\2\s*|\s+)\3\b)+`,
  'g',
);
const YEAR_REPEATED = new RegExp(String.raw`\b${YEAR}(?:[ \t]+\1\b)+`, 'g');

const MARKS_AT_LINE_START = /^[\s,;:.]+/gm;
/** What a cut sentence leaves behind the one before it: its own closing mark. */
const ORPHANED_END_MARK = /(?<=[.!?])[ \t]+[.!?]+(?=\s|$)/g;
const ONLY_MARKS = /^[\s.,!?¡¿\-–—_*·•]*$/;

function withoutRepeatedYears(text: string): string {
  return text.replace(DATE_WITH_YEAR_REPEATED, '$1').replace(YEAR_REPEATED, '$1');
}

const REPETITIONS: readonly [(text: string) => string, string][] = [
  [(text) => collapseLoops(text).text, '(a repeated phrase the model got stuck on)'],
  [withoutRepeatedYears, '(a year written twice)'],
];

/** Blank lines are the speaker's own unless something was cut. */
function tidy(text: string, wasCut: boolean): string {
  return closeGaps(wasCut ? text.replace(ORPHANED_END_MARK, '') : text)
    .replace(MARKS_AT_LINE_START, (run) => (run.includes('\n') ? run.replace(/[,;:]/g, '') : ''))
    .split('\n')
    .filter((line) => (line.trim() ? !ONLY_MARKS.test(line) : !wasCut))
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** The text is tidied even when nothing was cut: look at `removed` to keep it untouched in that case. */
export function stripHallucinations(transcript: string | null | undefined): Stripped {
  const removed: string[] = [];
  let text = transcript ?? '';
  if (!text.trim()) return { text, removed };
  for (const pattern of ARTIFACT_PATTERNS) text = cutMatches(text, pattern, removed);
  for (const [collapse, note] of REPETITIONS) {
    const collapsed = collapse(text);
    if (collapsed !== text) removed.push(note);
    text = collapsed;
  }
  return { text: tidy(text, removed.length > 0), removed };
}

export function isAllHallucination(text: string): boolean {
  return text.trim() !== '' && stripHallucinations(text).text === '';
}

export function isStockCaption(text: string): boolean {
  return STOCK_CAPTIONS.test(text.trim());
}

export function isNoiseCaption(text: string): boolean {
  return NOISE_CAPTIONS.test(text.trim());
}
