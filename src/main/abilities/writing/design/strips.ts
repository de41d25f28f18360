// Strips to tear off, at the foot of a page and read from the side.
import type { InlineRun } from '../../../../shared/markdown/nodes.ts';
import { GROUPED_NUMBER, textOf } from '../text/spans.ts';
import { wrapped } from '../text/wrapped.ts';
import type { Draft } from './draft.ts';
import { textRoom } from './paper.ts';

/** In points, as all sizes here. */
export const STRIP_HEIGHT = 130;

const TYPE = { largest: 13, least: 6, step: 0.5 };
/** Of a wide letter, and from line to line, in their size. */
const LETTER = 0.58;
const LINE = 1.5;
/** At both edges together. */
const MARGIN = { along: 12, across: 4 };

/** The largest letters with which the text stays on its strip. */
export function stripType(strips: readonly InlineRun[][], draft: Draft): number {
  const width = textRoom(draft).width / strips.length - MARGIN.across;
  const text = textOf(strips[0] ?? []).replace(GROUPED_NUMBER, (number) => number.replaceAll(' ', '\u00A0'));
  const fits = (type: number) => {
    const letters = Math.floor((STRIP_HEIGHT - MARGIN.along) / (type * LETTER));
    const lines = text.split('\n').flatMap((line) => wrapped(line, letters));
    return lines.length * type * LINE <= width && lines.every((line) => line.length <= letters);
  };
  let type = Math.min(draft.theme.base, TYPE.largest);
  while (type > TYPE.least && !fits(type)) type -= TYPE.step;
  return type;
}
