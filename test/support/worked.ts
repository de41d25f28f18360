// The answer of a call that has to work.
import { type FailedResult, isFailedResult } from '../../src/shared/basics/failures.ts';
import { fillPlaceholders } from '../../src/shared/language/whole-sentences.ts';

export function worked<Answer>(answer: Answer | FailedResult): Answer {
  if (isFailedResult(answer)) throw new Error(fillPlaceholders(answer.message));
  return answer;
}
