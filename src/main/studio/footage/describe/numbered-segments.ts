// A transcript as a model reads it: a numbered line for each segment, as far as the budget goes.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { estimateTokens } from '../../video/facts/fact-lists.ts';
import type { FootageSegment } from '../words/align-words.ts';

/** More than an hour of talk in Arabic, and two in English. */
const MAX_TOKENS = 30_000;

export interface NumberedTranscript {
  text: string;
  /** How many lines there are. */
  count: number;
  truncated: boolean;
}

export function numberedSegments(segments: readonly FootageSegment[]): NumberedTranscript {
  const lines: string[] = [];
  let spent = 0;
  let truncated = false;
  for (const [at, { start, text }] of segments.entries()) {
    const said = collapseSpaces(text);
    if (!said) continue;
    const line = `${at + 1}|${stamp(start)}|${said}`;
    spent += estimateTokens(line) + 1;
    truncated = spent > MAX_TOKENS;
    if (truncated) break;
    lines.push(line);
  }
  return { text: lines.join('\n'), count: lines.length, truncated };
}
