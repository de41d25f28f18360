// Joins the transcripts of two neighbouring pieces, keeping one copy of what both heard.
import { trailingRun } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOtherLatinLanguage } from '../../../language/text/language/other-latin.ts';
import { englishWords } from '../../../language/text/words/english-list.ts';
import { findOverlap, type SeamOptions, searchWindow } from './overlap.ts';

const MARK = /[^\p{L}\p{N}\p{M}]/u;
const CLAUSE_END = /[.!?:;…]["'”’)\]]?$/;
/** "Then" and "Then,", but not "I", "I'm", "NASA" or "McDonald". */
const PLAIN_CAPITALISED = /^\p{Lu}\p{Ll}+(?=[^\p{L}\s]*(?:\s|$))/u;

export type JoinResolution = 'clean' | 'merged' | 'contained' | 'realigned' | 'unresolved';

export interface Join {
  text: string;
  merged: boolean;
  resolution: JoinResolution;
  /** How many of the right side's words were dropped as a repeat. */
  overlapWords: number;
  /** Where the right side begins in `text`. Only for an unresolved seam. */
  at?: number;
}

/** Where the last words begin. Read from the end, so that a join costs the same however long the dictation has grown. */
function startOfLast(line: string, count: number): number {
  let start = line.length + 1;
  for (let taken = 0; taken < count && start > 0; taken++) start = line.lastIndexOf(' ', start - 2) + 1;
  return start;
}

/** The recogniser starts every piece with a capital, also in mid-sentence. An English word that is in no dictionary is a name. */
function lowerAtSeam(lastLeftWord: string, right: string, language: string | null | undefined): string {
  if (CLAUSE_END.test(lastLeftWord)) return right;
  return right.replace(PLAIN_CAPITALISED, (word) => {
    const lower = word.toLowerCase();
    return isOtherLatinLanguage(language ?? undefined) || englishWords().has(lower) ? lower : word;
  });
}

/** The left side is one trimmed line with single spaces, and the right side has words. */
export function joinOntoLine(line: string, right: string, options: SeamOptions): Join {
  const rightWords = splitWords(right);
  const leftEnd = splitWords(line.slice(startOfLast(line, searchWindow(rightWords.length, options))));
  const overlap = findOverlap(leftEnd, rightWords, options);
  const { words: overlapWords = 0, cutOff = 0, realigned = true } = overlap ?? {};
  const rest = rightWords.slice(overlapWords).join(' ');

  if (!realigned) {
    const leftMark = trailingRun(line, MARK);
    const mark = trailingRun(rightWords[overlapWords - 1] ?? '', MARK);
    if (!rest)
      return { text: leftMark ? line : line + mark, merged: true, resolution: 'contained', overlapWords };
    // Only the right side heard what came after the run. The left one ends in a full stop wherever it is cut off.
    const text = `${line.slice(0, line.length - leftMark.length)}${mark} ${rest}`;
    return { text, merged: true, resolution: 'merged', overlapWords };
  }
  if (!rest) return { text: line, merged: true, resolution: 'realigned', overlapWords };
  const kept = line.slice(0, startOfLast(line, cutOff)).trimEnd();
  const text = `${kept} ${lowerAtSeam(leftEnd.at(-1 - cutOff) ?? '', rest, options.language)}`;
  if (overlap) return { text, merged: true, resolution: 'realigned', overlapWords };
  // Pieces that were parted at a quiet moment split no word, and leave nothing to resolve.
  if (options.overlapMs === 0) return { text, merged: true, resolution: 'clean', overlapWords };
  return { text, merged: false, resolution: 'unresolved', overlapWords, at: line.length + 1 };
}
