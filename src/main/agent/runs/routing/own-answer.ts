// A typed request that needed no run, such as one for a reminder, is answered where the answer of a run would stand.
import { blankUsage } from '../../loop/new-session.ts';
import { recordRun } from '../../store/runs.ts';
import { openCard, retire } from '../desk/desk.ts';
import type { RunAuthority } from '../request.ts';
import type { TakenAnswer } from '../slots.ts';
import { withoutSecrets } from '../start/start-run.ts';

export function showOwnAnswer(words: string, { ok, answer }: TakenAnswer, { trigger }: RunAuthority): void {
  const task = withoutSecrets(words);
  const ending = ok
    ? ({ phase: 'done', result: answer } as const)
    : ({ phase: 'error', error: answer } as const);
  const entry = openCard({ task, status: answer, ...ending });
  const { id, startedAt } = entry.view;
  recordRun({
    id,
    taskId: null,
    task,
    startedAt: new Date(startedAt).toISOString(),
    ms: 0,
    ok,
    result: answer,
    steps: [],
    usage: blankUsage(),
    outcome: ok ? 'done' : 'unfinished',
    outcomeLabel: ok ? 'Done' : "Couldn't finish",
    startedBy: trigger,
    savedMs: 0,
  });
  retire(entry);
}
