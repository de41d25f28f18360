// What is done with a finished run: its job is told, it is stored, others learn of it, and its result is spoken.
import { ONLY_CLAIMED, type RunRecord } from '../../../../shared/agent/run-record.ts';
import { runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import { boundsToPassOn } from '../../../../shared/agent/safety/run-bounds.ts';
import { runSavedMs } from '../../../../shared/agent/time-saved/saved.ts';
import { CANCELLED } from '../../loop/flow.ts';
import { recordRun } from '../../store/runs.ts';
import { takeWork } from '../../store/work-tally.ts';
import { contained } from '../contained.ts';
import type { DeskEntry } from '../desk/desk.ts';
import { inWords, speakResult } from '../desk/voice.ts';
import type { RunRequest } from '../request.ts';
import { afterRun, type EndedRun, longTasksLink } from '../slots.ts';
import type { Admission } from './admission.ts';

function starterLabel({ startedBy }: Admission, { origin }: RunRequest): string {
  if (!origin) return startedBy;
  return startedBy === 'chat' ? origin : `${origin}:${startedBy}`;
}

export function fileRecords(
  entry: DeskEntry,
  ended: RunRecord,
  admission: Admission,
  conversation?: string,
): void {
  const { request, controller } = entry;
  const { id, result } = ended;
  contained("the job's end", () => request.job?.onFinished(ended, ''));

  const work = takeWork(id);
  const finished: EndedRun = {
    record: {
      ...ended,
      task: request.job?.label ?? ended.task,
      ...(conversation && conversation !== id && { conversation }),
      ...boundsToPassOn(request),
      savedMs: ended.outcomeLabel === ONLY_CLAIMED.outcomeLabel ? 0 : runSavedMs(ended, work.units),
    },
    request,
    startedBy: admission.startedBy,
    cancelled: controller.signal.aborted || ended.outcome === 'stopped',
    calls: work.calls,
  };
  contained('storing the run', () =>
    recordRun({ ...finished.record, startedBy: starterLabel(admission, request) }),
  );
  for (const step of afterRun.filled()) contained('an after-run step', () => step(finished));

  const answer = runAnswer(ended, inWords);
  const spoken = longTasksLink.current?.withoutReport(answer) ?? answer;
  if (spoken && !result.startsWith(CANCELLED.text) && !entry.quiet) speakResult(spoken);
}
