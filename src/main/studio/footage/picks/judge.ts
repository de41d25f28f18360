// Asks a model to choose moments of a recording by its transcript. Its answer is only a proposal: each pick is checked
// against what was said.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askFootage, type FootageAskOptions } from '../describe/ask-footage.ts';
import { numberedSegments } from '../describe/numbered-segments.ts';
import type { FootageSegment } from '../words/align-words.ts';

const REQUEST_CHARS = 300;

export interface Picks<Pick> {
  picks: Pick[];
  /** "code" when the model gave nothing that could be used. */
  by: 'model' | 'code';
}

/** `task` is the line that tells the model what to choose. */
export async function judge(
  task: string,
  segments: readonly FootageSegment[],
  request: string,
  options: FootageAskOptions,
): Promise<UnknownRecord | null> {
  const { text } = numberedSegments(segments);
  return askFootage(
    {
      system: serverPrompt('footage-judge', 1),
      user: `TASK ${task}\nREQUEST: ${request.slice(0, REQUEST_CHARS)}\nTRANSCRIPT:\n${text}`,
      label: 'footage.judge',
    },
    options,
  );
}
