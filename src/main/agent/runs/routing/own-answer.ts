// What was said to the agent and needed no run, such as a wish for a reminder or the yes to a routine, is answered where
// the answer of a run would stand.
import { REFUSED } from '../../../../shared/agent/run-record.ts';
import type { FinishedRun } from '../../../../shared/agent/run-row.ts';
import type { RunStarter } from '../../../../shared/agent/run-trigger.ts';
import type { Said } from '../../../../shared/language/said.ts';
import { blankUsage } from '../../loop/new-session.ts';
import type { FollowUpContext } from '../../loop/task.ts';
import { recordRun } from '../../store/runs.ts';
import { openCard, retire } from '../desk/desk.ts';
import type { TakenAnswer } from '../slots.ts';
import { countTask } from '../start/report-run.ts';
import { withReferences } from '../start/start-run.ts';

interface OwnAnswer extends TakenAnswer {
  /** The answer as a page translates it. */
  closing?: Said;
  trigger?: RunStarter;
  /** The words were a no. */
  refused?: boolean;
  /** The id of the first run of the conversation that it belongs to. */
  conversation?: string;
  /** The question that the words answered. */
  follows?: FollowUpContext;
}

/** Gives the id of its card. */
export function showOwnAnswer(
  words: string,
  { ok, answer, closing, trigger, refused = false, conversation, follows }: OwnAnswer,
): string {
  const task = withReferences(words);
  const ending = ok
    ? ({ phase: 'done', result: answer } as const)
    : ({ phase: 'error', error: answer } as const);
  const shared = { task, ...(closing && { closing }), ...(conversation && { conversation }) };
  const entry = openCard(
    {
      ...shared,
      status: closing ?? answer,
      ...ending,
      ...(refused && { endedAs: REFUSED.outcomeLabel }),
    },
    { follows },
  );
  const { id, startedAt } = entry.view;
  const record: FinishedRun = {
    ...shared,
    id,
    taskId: null,
    startedAt: new Date(startedAt).toISOString(),
    ms: 0,
    ok: ok && !refused,
    result: answer,
    steps: [],
    usage: blankUsage(),
    outcome: ok ? 'done' : 'unfinished',
    outcomeLabel: ok ? 'Done' : "Couldn't finish",
    ...(refused && REFUSED),
    startedBy: trigger,
    savedMs: 0,
  };
  recordRun(record);
  countTask(record);
  retire(entry);
  return id;
}
