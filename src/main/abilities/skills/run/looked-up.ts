// What a run that did its work had looked up about how that is done, for its recipe.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { toText } from '../../../../shared/basics/records.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import { answerBody } from '../../../agent/loop/turn/stuck-words.ts';
import type { RunOutcome } from '../../../agent/reasoning/outcome/outcome.ts';
import { asksHow } from '../../../agent/reasoning/research/how-to.ts';

const MAX_RUNS = 50;

const byRun = new Map<string, string>();

/** Any other answer, such as today's opening hours, may be another tomorrow. */
export function noteHowTo({ task, history }: RunSession, { ok }: RunOutcome): void {
  const answer = history.findLast(
    (step) => step.ok && step.action === 'web.search' && asksHow(toText(step.args.query)),
  );
  if (ok && answer?.detail) setKeepingLast(byRun, task.id, answerBody(answer.detail), MAX_RUNS);
}

export function howToOf(runId: string): string | undefined {
  return byRun.get(runId);
}
