// What a finished run leaves in the log, and what it offers for learning.
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { formatBreakdown, formatMetrics, formatPhases } from '../../model/cost/metrics-text.ts';
import { summarise } from '../../model/cost/metrics.ts';
import { scoreGoal } from '../../reasoning/goal/verdict.ts';
import { renderCompletion } from '../../reasoning/outcome/completion.ts';
import type { RunOutcome } from '../../reasoning/outcome/outcome.ts';
import { paragraphs, section } from '../../reasoning/text-blocks.ts';
import { logAndTrace } from '../channels.ts';
import { runLearning, speechLink } from '../links.ts';
import type { RunSession } from '../session.ts';

const log = logger('agent');

export function logCost(run: RunSession): void {
  if (run.metrics.length === 0) return;
  const metrics = summarise(run.metrics, run.startedAt);
  log.info(`run finished — ${formatMetrics(metrics)}`);
  log.info(`time — ${formatPhases(metrics)}`);
  logAndTrace(
    run,
    formatBreakdown(metrics, {
      totalMs: Date.now() - run.startedAt,
      speech: speechLink.current?.speechStats(),
    }),
  );
}

export function logGoal(run: RunSession, outcome: RunOutcome): void {
  const { completion, met, total, evidence, artifacts, refusals } = scoreGoal(run.goal);
  if (total > 0) {
    logAndTrace(
      run,
      `goal ${completion}% — ${met}/${total} conditions proved, ${evidence} pieces of evidence, ${counted(artifacts, 'file')}, ${counted(refusals, 'completion claim')} sent back`,
    );
  }
  if (total === 0 && artifacts === 0) return;
  const { summary, text } = renderCompletion(run.goal, outcome);
  logAndTrace(run, summary, { record: text });
}

/** Only from the person's own words, in a run that somebody watched and that the model itself brought to its end. */
export function offerForLearning({ task, steps, notes, view }: RunSession, answer: string): void {
  if (!FLAGS.learn || task.unattended || task.quotes || task.wordsGrantNothing || view.resolvedBy) return;
  const transcript = paragraphs([
    [`The user asked: ${task.sentence ?? task.task}`],
    ['What was done:', ...steps.map(({ summary, ok }) => `- ${summary}${ok ? '' : ' (failed)'}`)],
    section(
      'What the agent wrote down:',
      notes.map((note) => `- ${note}`),
    ),
    [`How it ended: ${answer}`],
  ]);
  runLearning.current?.({ task: task.sentence ?? task.task, runId: task.id, transcript }, task.signal);
}
