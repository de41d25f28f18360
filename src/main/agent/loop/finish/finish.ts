// The one way out of a run: settles the outcome by the evidence, words it honestly, and closes what the run kept.
import { REFUSED, type RunRecord } from '../../../../shared/agent/run-record.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { closingInArabic } from '../../../../shared/agent/tasks/run-answer.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { fillPlaceholders, isSaid, joined, said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  admitsGap,
  askedOutcome,
  handedOffOutcome,
  outcomeByAnswer,
  runOutcome,
  type RunOutcome,
  unrecoveredFailures,
} from '../../reasoning/outcome/outcome.ts';
import { isRefusal } from '../../safety/refusals.ts';
import { headline, publish } from '../channels.ts';
import { CANCELLED, type Ending } from '../flow.ts';
import type { RunSession } from '../session.ts';
import { finishSteps } from '../slots.ts';
import {
  actingSteps,
  conditionsHeldTo,
  doneTodo,
  endedAtNo,
  endedAtStop,
  lastedMs,
  provedConditions,
  stepFacts,
} from '../standing.ts';
import { settleStuck } from '../turn/stuck-research.ts';
import { logCost, logGoal, offerForLearning } from './accounts.ts';
import { noteLeftBehind } from './left-behind.ts';
import { cancelled } from './stop-report.ts';

const log = logger('agent');

/** Items that a long task ticked off without anything to show for them. */
function unverifiedTicks(run: RunSession): number {
  if (!run.long) return 0;
  run.long.doneGate(run.todo, stepFacts(run));
  const { done, verified } = run.long.progress();
  return done - verified;
}

/** To a question, "I can't tell" is an answer. */
const refusesWork = (run: RunSession, answer: string) =>
  run.worth !== 'words' && isRefusal(answer, actingSteps(run).length);

/** Whoever says no to the only thing that it would have changed, or "never mind" before, has ended it themselves. */
const wasCalledOff = (run: RunSession) => endedAtNo(run) || (endedAtStop(run) && !run.changed);

function outcomeOf(run: RunSession, { kind, text }: Ending): RunOutcome {
  const todoDone = Math.max(0, doneTodo(run).length - unverifiedTicks(run));
  if (kind === 'ask') return askedOutcome();
  if (run.handoff) return handedOffOutcome();
  const claimedDone = kind === 'done';
  const settled = runOutcome({
    claimedDone,
    answer: text,
    cancelled: run.task.signal.aborted || (claimedDone && wasCalledOff(run)),
    hitLimit: run.progress.hitLimit,
    todoDone,
    todoTotal: run.todo.length,
    stepsFailed: unrecoveredFailures(run.steps),
    stepsTotal: run.steps.length,
    endedInWork: actingSteps(run).at(-1)?.ok === true,
    criteriaTotal: conditionsHeldTo(run).length,
    criteriaMet: provedConditions(run).length,
    mayHaveSent: run.mayHaveSent,
    refused: claimedDone && refusesWork(run, text),
    isWeighed: run.worth !== 'not weighed',
  });
  if (!claimedDone) return settled;
  return endedAtNo(run) ? { ...settled, label: REFUSED.outcomeLabel } : outcomeByAnswer(settled, run.worth);
}

/** Texts a blank line apart. A plain one is the model's, and is never translated. */
function worded(parts: readonly (Sayable | false | undefined)[]): Pick<Ending, 'text' | 'closing'> {
  const closing = joined(parts, '\n\n');
  return { text: fillPlaceholders(closing), ...(parts.some(isSaid) && { closing }) };
}

/** A claim of "done" keeps its words, but not its standing, when the evidence is against it. */
function honestly(run: RunSession, ending: Ending, outcome: RunOutcome): Ending {
  if (ending.kind !== 'done') return ending;
  if (!outcome.ok) log.warn(`the run said it was done, but it ends as: ${outcome.label}`);
  const unproved = conditionsHeldTo(run)
    .filter(({ status }) => status !== 'met')
    .map(({ text }) => text)
    .join('; or that ');
  const { text, closing = text.trim() } = ending;
  const nothingToShow = !text.trim() && !outcome.ok;
  return {
    kind: outcome.ok || wasCalledOff(run) ? 'done' : 'error',
    ...worded([
      nothingToShow ? said('I could not finish this, and I have nothing to show for it.') : closing,
      endedAtNo(run) && said('Nothing was changed.'),
      unproved !== '' &&
        !admitsGap(text) &&
        said("I couldn't confirm that {condition}.", { condition: unproved }),
    ]),
  };
}

/** The ledger's final report. A run that ends on a question leaves its ledger open. */
function closeLedger({ long, task, progress }: RunSession, { kind }: Ending, { ok }: RunOutcome): string {
  if (!long) return '';
  if (kind === 'ask') {
    long.interrupt();
    return '';
  }
  if (task.signal.aborted) return long.report({ ok, ended: 'stopped' });
  return long.report({ ok, ended: progress.hitLimit ? 'limit' : kind });
}

function finalView(
  run: RunSession,
  { kind, text, closing, options }: Ending,
  { ok, status, label }: RunOutcome,
  claimedDone: boolean,
): Partial<AgentRun> {
  const { handoff } = run;
  const asks = kind === 'ask';
  return {
    // What waits in the background has not failed.
    phase: handoff ? 'done' : kind,
    status: headline(text) || (ok ? said('Done') : said('Stopped')),
    closing,
    result: asks ? null : text,
    question: asks ? text : null,
    options: asks ? (options ?? null) : null,
    error: ok || asks || handoff || kind === 'done' ? null : text,
    waitUntil: null,
    confirm: null,
    ...(handoff && { handoff }),
    ...(claimedDone && status !== 'done' && !handoff && { endedAs: label }),
  };
}

function recordOf(run: RunSession, { text, closing, options }: Ending, outcome: RunOutcome): RunRecord {
  const { skillPin, away } = run.model;
  const { loopHits } = run.progress;
  // What a question had it press on the way led to its answer, and will lead elsewhere the next time.
  const changed = run.changed && run.judgement?.classification.shape !== 'question';
  return {
    id: run.task.id,
    taskId: run.task.taskId,
    task: run.task.task,
    startedAt: new Date(run.startedAt).toISOString(),
    ms: lastedMs(run),
    ok: outcome.ok,
    result: text,
    ...(closing && { closing }),
    ...(options && { options }),
    steps: structuredClone(run.steps),
    usage: { ...run.usage },
    outcome: outcome.status,
    outcomeLabel: outcome.label,
    ...(skillPin && { skillPin }),
    ...(away && { modelAway: away }),
    ...(loopHits > 0 && { loopHits }),
    ...(changed && { changed: true }),
  };
}

/** The outcome stands whatever becomes of these. */
function warnOnFailure(failure: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    log.warn(failure, error);
  }
}

export function finish(run: RunSession, ended: Ending): RunRecord {
  const claimed = ended === CANCELLED ? cancelled(run) : ended;
  const { task } = run;
  const outcome = outcomeOf(run, claimed);
  settleStuck(task.id, outcome.ok);
  const honest = honestly(run, claimed, outcome);
  const words = worded([honest.closing ?? honest.text, closeLedger(run, claimed, outcome)]);
  // Whoever asks in Arabic is answered in it, also where no page translates the words. A stop is known by its own.
  const inArabic = ended !== CANCELLED && isRtl(task.task) ? words.closing : undefined;
  const text = inArabic ? closingInArabic(inArabic) : words.text;
  const ending = { ...honest, ...words, text };

  for (const step of finishSteps.filled())
    warnOnFailure('a finishing step threw:', () => step(run, outcome, text));
  task.checkpoints?.clear(task.id);
  publish(run, finalView(run, ending, outcome, claimed.kind === 'done'));

  noteLeftBehind(run, claimed.kind === 'ask');
  logCost(run);
  logGoal(run);
  warnOnFailure('the goal hand-over threw:', () => task.onGoal?.(run.goal));
  if (claimed.kind === 'done')
    warnOnFailure('learning from the run threw:', () => offerForLearning(run, claimed.text));
  return recordOf(run, ending, outcome);
}
