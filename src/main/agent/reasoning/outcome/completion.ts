// The account of what a finished run proved, for the log and the run's trace.
import type { GoalEvidence, RunGoal } from '../goal/goal.ts';
import { section, withReason } from '../text-blocks.ts';
import {
  criteriaWith,
  objectives,
  openCriteria,
  scoreGoal,
  verifyGoal,
  type GoalScore,
  type GoalVerdict,
} from '../goal/verdict.ts';

function reasonFor(
  { status, missing, unverifiable }: GoalVerdict,
  { met, total, refusals }: GoalScore,
): string {
  if (total === 0) return 'no completion conditions applied to this task — nothing to verify';
  if (status === 'BLOCKED')
    return `GAVE UP after ${refusals} refused claims — ${missing.length} condition(s) never proved`;
  if (status === 'NOT_COMPLETE') return `NOT PROVED — ${missing.join('; ')}`;
  const left = unverifiable.length;
  if (met > 0) {
    return left > 0
      ? `${met} condition(s) proved by the runtime; ${left} left to the model's judgement`
      : 'every condition was proved by evidence the runtime collected itself';
  }
  return left > 0
    ? `NOT VERIFIED by the runtime — nothing here was proved independently; ${left} condition(s) left to the model's judgement, so check this yourself`
    : "no condition could be checked by the runtime — this rests on the model's word alone";
}

function evidenceLine({ source, claim, detail }: GoalEvidence): string {
  return `    - [${source}] ${claim}${detail ? ` (${detail})` : ''}${source === 'model' ? ' (model — did not count)' : ''}`;
}

export function renderCompletion(
  goal: RunGoal,
  { label, ok }: { label: string; ok: boolean },
): { text: string; summary: string } {
  const verdict = verifyGoal(goal);
  const score = scoreGoal(goal);
  const { met, total, refusals } = score;
  const reason = reasonFor(verdict, score);
  const verified = objectives(goal).done.map(({ text, evidence }) => `    [x] ${withReason(text, evidence)}`);
  const remains = [
    ...openCriteria(goal).map(({ text }) => `    [ ] ${text}`),
    ...criteriaWith(goal, 'blocked').map(
      ({ text, note }) => `    [!] ${text} — given up: ${note || 'no reason recorded'}`,
    ),
  ];
  const files = goal.artifacts.map(
    ({ path, bytes, status }) => `    - ${path} — ${bytes} bytes, ${status.toLowerCase()}`,
  );
  const lines = [
    'COMPLETION RECORD',
    `  requested: ${goal.task}`,
    `  outcome:   ${label} ${ok ? '(counted as success)' : '(not counted as success)'}`,
    `  verdict:   ${verdict.status} — ${met}/${total} conditions proved, ${score.completion}%`,
    `  accepted:  ${reason}`,
    ...(met === 0 && total > 0 ? ['  verified:  nothing'] : section('  verified:', verified)),
    ...section('  remains:', remains),
    ...section(
      '  only the model can speak to:',
      verdict.unverifiable.map((text) => `    [?] ${text}`),
    ),
    ...section('  evidence:', goal.evidence.map(evidenceLine)),
    ...section('  files:', files),
    ...(refusals > 0 ? [`  completion claims sent back: ${refusals}`] : []),
  ];
  return {
    text: lines.join('\n'),
    summary: `${verdict.status} — ${met}/${total} proved, ${refusals} sent back, ${score.evidence} pieces of evidence — ${reason}`,
  };
}
