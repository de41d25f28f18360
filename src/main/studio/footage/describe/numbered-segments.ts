// A transcript as a model reads it: a numbered line for each segment, as far as the budget goes.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { estimateTokens } from '../../video/facts/fact-lists.ts';
import type { FootageSegment } from '../words/align-words.ts';

const USUAL_BUDGET = 6000;

export interface NumberedTranscript {
  text: string;
  /** How many lines there are. */
  count: number;
  truncated: boolean;
}

export function numberedSegments(
  segments: readonly FootageSegment[],
  maxTokens = USUAL_BUDGET,
): NumberedTranscript {
  const lines: string[] = [];
  let spent = 0;
  let truncated = false;
  for (const [at, { start, text }] of segments.entries()) {
    const said = collapseSpaces(text);
    if (!said) continue;
    const line = `${at + 1}|${stamp(start)}|${said}`;
    spent += estimateTokens(line) + 1;
    truncated = spent > maxTokens;
    if (truncated) break;
    lines.push(line);
  }
  return { text: lines.join('\n'), count: lines.length, truncated };
}
