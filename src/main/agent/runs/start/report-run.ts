// What telemetry is told of a finished run. What of it may leave the machine is telemetry's to decide.
import type { FinishedRun } from '../../../../shared/agent/run-row.ts';
import { agentTaskKind } from '../../../../shared/telemetry/task-kind.ts';
import { emit } from '../../../core/telemetry/events.ts';
import { noteImprovedRun } from '../../../core/telemetry/improvement/hooks.ts';
import { queueRun } from '../../../core/telemetry/runs.ts';
import { noteFailedSteps } from '../../../core/telemetry/signals/signals.ts';
import { noteSkillRun } from '../../../core/telemetry/skill-ledger.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import type { EndedRun } from '../slots.ts';

/** Also for what was answered without a run, such as a wish for a reminder: whoever asked has a task done either way. */
export function countTask({ id, task, outcome, ok, steps, ms, usage }: FinishedRun): void {
  const costUsd = usage.dollars ?? 0;
  emit('agent.run', { runId: id, task, outcome, ok, steps: steps.length, ms, costUsd });
}

export function reportRun({ record, request, startedBy, cancelled, calls }: EndedRun): void {
  const { id, steps, outcome, ok, ms, usage, skillPin, loopHits } = record;
  const costUsd = usage.dollars ?? 0;
  noteSkillRun(record);
  void queueRun(record, { trigger: startedBy === 'demo' ? 'typed' : startedBy, cancelled });
  noteFailedSteps(id, steps);
  countTask(record);
  noteImprovedRun({
    steps,
    outcome,
    ok,
    ms,
    costUsd,
    startedBy,
    skillPin,
    loopHits,
    modelCalls: usage.calls,
    calls,
  });
  if (!request.job?.label) noteUse('agent_kind', agentTaskKind(steps.map(({ tool }) => tool)));
}
