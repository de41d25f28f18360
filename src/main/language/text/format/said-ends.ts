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

/**
 * The line breaks that a dictation began with and ended in: "New paragraph. Thank you for your visit." One that holds nothing
 * else ends in them.
 */
export function outerBreaks(heard: string): { opening: string; closing: string } {
  const names = saidMarks(heard);
  const isBreak = (at: number) => names[at]?.symbol.glyph.trim() === '';
  const isPause = (from?: number, to?: number) => trimEndOf(heard.slice(from, to), PAUSE) === '';
  let last = names.length;
  while (isBreak(last - 1) && isPause(names[last - 1]?.end, names[last]?.start)) last--;
  let first = 0;
  while (first < last && isBreak(first) && isPause(names[first - 1]?.end, names[first]?.start)) first++;
  const glyphs = names.map(({ symbol }) => symbol.glyph);
  return { opening: glyphs.slice(0, first).join(''), closing: glyphs.slice(last).join('') };
}
