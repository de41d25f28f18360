// What a finished run leaves in the log, and what it offers for learning.
import { answersIn } from '../../../../shared/agent/answered-task.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { formatBreakdown, formatMetrics, formatPhases } from '../../model/cost/metrics-text.ts';
import { summarise } from '../../model/cost/metrics.ts';
import type { HistoryRecord } from '../../reasoning/history/records.ts';
import { scoreGoal, verifyGoal } from '../../reasoning/goal/verdict.ts';
import { paragraphs, section } from '../../reasoning/text-blocks.ts';
import { sendPreviewFor } from '../../safety/send-preview.ts';
import { runLearning, speechLink } from '../links.ts';
import { MAIL_ADDRESS } from '../prompt/capability/reach.ts';
import type { RunSession } from '../session.ts';

const log = logger('agent');

export function logCost(run: RunSession): void {
  if (run.metrics.length === 0) return;
  const metrics = summarise(run.metrics, run.startedAt);
  log.info(`run finished — ${formatMetrics(metrics)}`);
  log.info(`time — ${formatPhases(metrics)}`);
  log.info(
    formatBreakdown(metrics, {
      totalMs: Date.now() - run.startedAt,
      speech: speechLink.current?.speechStats(),
    }),
  );
}

export function logGoal({ goal }: RunSession): void {
  const { met, total, evidence, artifacts, refusals } = scoreGoal(goal);
  if (total === 0 && artifacts === 0) return;
  const { status, missing } = verifyGoal(goal);
  log.info(
    `goal ${status} — ${met}/${total} conditions proved, ${evidence} pieces of evidence, ${counted(artifacts, 'file')}, ${counted(refusals, 'completion claim')} sent back`,
  );
  if (missing.length > 0) log.info(`not proved: ${inQuotes(missing.join('; '))}`);
}

/** Enough to tell who "them" is. */
const ANSWER_BEFORE_CHARS = 400;

/** What the person wanted remembered has been, as a fact or as a setting. */
const isKept = ({ action, args, ok }: HistoryRecord) =>
  ok &&
  (['memory.save', 'memory.edit'].includes(action) ||
    (action === 'dorvane.settings' && args.action === 'set'));

/** A reply names nobody in its arguments, but its result does. */
function reachedBy({ action, args, ok, result }: HistoryRecord): string[] {
  const send = ok && sendPreviewFor([{ tool: action, args }]);
  if (!send) return [];
  const to = [send.to, send.toDetail].filter(Boolean).join(' ') || MAIL_ADDRESS.exec(result)?.[0];
  return to ? [to] : [];
}

/** Only from the person's own words, in a run that somebody watched and that the model itself brought to its end. */
export function offerForLearning(run: RunSession, answer: string): void {
  const { task, steps, notes, heard, history, view } = run;
  if (!FLAGS.learn || task.unattended || task.quotes || task.wordsGrantNothing || view.resolvedBy) return;
  const asked = task.sentence ?? task.task;
  const isLookedAt = task.isPartOfMore || history.some(isKept);
  const answers = [...(isLookedAt ? [] : answersIn(asked)), ...(task.answers ?? [])];
  const reached = [...new Set(history.flatMap(reachedBy))];
  const done = steps
    .filter(({ tool }) => tool !== 'note.write')
    .map(({ summary, ok }) => `${summary}${ok ? '' : ' (failed)'}`);
  const { follows } = task;
  const before =
    follows && !follows.asked ? [follows.task, cutText(follows.result, ANSWER_BEFORE_CHARS)] : [];
  const list = (lines: readonly string[]) => lines.map((line) => `- ${line}`);
  const transcript = paragraphs([
    section('The task went on from this request and its answer:', list(before.filter(Boolean))),
    section('What was done:', list([...new Set(done)])),
    section('Whom the user had it write to:', list(reached)),
    section('What the user said besides:', list([...answers, ...heard])),
    section('What the agent wrote down:', list(notes)),
    [`How it ended: ${answer}`],
  ]);
  runLearning.current?.(
    {
      runId: task.id,
      task: asked,
      tells: run.hasToldOfPerson && !isLookedAt,
      reached,
      transcript,
    },
    task.signal,
  );
}
