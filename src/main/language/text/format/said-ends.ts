// What was said of a dictation's marks and breaks, for the passes after the formatting: it holds against what they guess.
import { trimEndOf, wordBefore } from '../../../../shared/text/spacing.ts';
import { saidMarks } from './said-marks.ts';

/** Whether somebody said the mark that stands behind these words. */
export type IsSaidEnd = (before: string, mark: string) => boolean;

const END_MARK = /^[.?!؟]$/;
const PAUSE = /[\s.,،:;؛?!؟…]/;

/** A pass in between may have given the word its capital. */
const endOf = (before: string, mark: string) =>
  wordBefore(before, before.length).toLowerCase() + mark.replace('؟', '?');

/** `heard` still has the names of the marks: "How are you full stop". */
export function saidEnds(heard: string): IsSaidEnd {
  const ends = new Set(
    saidMarks(heard)
      .filter(({ symbol }) => END_MARK.test(symbol.glyph))
      .map(({ symbol, start }) => endOf(trimEndOf(heard.slice(0, start), PAUSE), symbol.glyph)),
  );
  return (before, mark) => ends.has(endOf(before, mark));
}

/** The line breaks that a dictation began with: "New paragraph. Thank you for your visit." */
export function openingBreaks(heard: string): string {
  let breaks = '';
  let rest = 0;
  for (const { symbol, start, end } of saidMarks(heard)) {
    if (symbol.glyph.trim() || trimEndOf(heard.slice(rest, start), PAUSE)) break;
    breaks += symbol.glyph;
    rest = end;
  }
  return breaks;
}
