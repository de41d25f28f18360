// A run that is getting nowhere is first told to correct itself. After that it asks whether to go on, or stops.
import { skillIdsOf } from '../../../../shared/agent/skills/ledger.ts';
import { randomUUID } from 'node:crypto';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, joined, said, type Said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { withoutServerPrompts } from '../../../core/routes/server-prompts.ts';
import { forgetRepeats, noteProgress } from '../../reasoning/limits/circle-watch.ts';
import type { LimitHit } from '../../reasoning/limits/limits.ts';
import { withoutDetails } from '../../tools/prompt/tool-index.ts';
import { publish, sendBack, showCard, tellModel } from '../channels.ts';
import { CANCELLED, endedBy, type Ending, type Flow, NEXT_TURN } from '../flow.ts';
import { saveCheckpoint } from '../keeping.ts';
import { servicesLink } from '../links.ts';
import type { RunSession } from '../session.ts';
import { doneTodo, drawTodo, focusLine, lastProblem, mayUseBrowser, openTodo } from '../standing.ts';
import { researchWhenStuck } from './stuck-research.ts';
import { stuckNote } from './stuck-words.ts';

const log = logger('agent');

/** Dollars that each "Keep going" adds to the budget. */
const ATTENDED_EXTENSION = 0.5;
const OBSERVATIONS_SENT = 3;
export const KEEP_GOING_LABEL = 'Keep going';

const STOP_CIRCLING =
  'You are going back to places you have already looked, and pointer clicks here are not getting anywhere. Do not revisit a screen you have already checked. ' +
  'Either take a genuinely different route (a direct tool, a search box, a keyboard shortcut, a deep link) or finish now with "done", saying exactly where you got to and what you could not find.';
const STOP_REPEATING =
  'Whatever you have been doing for the last few turns is not working. Do not repeat it. ' +
  'Say in one line what you are going to try differently — a different tool, a different target, or a different route to the same thing — and then do that.';
const TOLD_TO_GO_ON =
  'OBSERVATION: The user was asked whether to keep going and said yes. Whatever you have been doing for the last few turns is not working — do not simply repeat it. Say in one line what you are going to try differently.';

function progressLine(run: RunSession): Said | undefined {
  const { todo, steps } = run;
  const left = openTodo(run).join(', ');
  const progress = { done: doneTodo(run).length, total: todo.length };
  if (left) return said('{done} of {total} done, still to do: {left}.', { ...progress, left });
  if (todo.length > 0) return said('{done} of {total} done.', progress);
  const succeeded = steps.filter(({ ok }) => ok).length;
  return succeeded < steps.length
    ? said('{done} of {total} steps succeeded.', { done: succeeded, total: steps.length })
    : undefined;
}

function stopWithProgress(run: RunSession, lead: Said): Ending {
  run.progress.hitLimit = true;
  return endedBy(joined([lead, progressLine(run), lastProblem(run)]));
}

/** Ends the run at a limit without asking. */
export function giveUp(run: RunSession, why: Said): Ending {
  run.progress.hitLimit = true;
  return endedBy(joined([why, lastProblem(run) ?? said('Tell me what to try differently.')]));
}

async function lookUp(run: RunSession, hit: LimitHit): Promise<string> {
  if (!FLAGS.heal) return '';
  const last = run.steps.at(-1);
  // What came from the person's Google account is never sent anywhere else, and without it nobody could help.
  const mayShare = !run.steps.some(({ tool }) => servicesLink.current?.isGoogleDataTool(tool));
  // What was seen, and none of the program's own instructions that came with it.
  const observations = run.turns
    .filter(({ role, text }) => role === 'user' && text.startsWith('OBSERVATION'))
    .slice(-OBSERVATIONS_SENT)
    .map(({ text }) => withoutServerPrompts(withoutDetails(text)));
  const found = await researchWhenStuck(
    {
      runId: run.task.id,
      task: run.task.task,
      kind: hit.kind,
      tool: last?.tool ?? '',
      action: last?.summary ?? fillPlaceholders(hit.detail),
      error: last?.ok === false ? (last.error ?? '') : '',
      observations,
      app: focusLine(run) ?? '',
      skillIds: skillIdsOf(run.model.skillPin),
      mayLookUp: mayShare && mayUseBrowser(run),
      onLookup: () => publish(run, { phase: 'acting', status: said('Looking up how to do this') }),
    },
    run.task.signal,
  );
  if (!found) return '';
  log.info(`looked up a way past it, from ${found.from}`);
  return stuckNote(found, last?.summary);
}

async function selfCorrect(run: RunSession, hit: LimitHit): Promise<Flow> {
  const { progress, stepMemory } = run;
  const circling = hit.kind === 'circling';
  progress.corrected.add(hit.signature ?? hit.kind);
  progress.stalledTurns = 0;
  forgetRepeats(stepMemory.circle);
  if (circling) noteProgress(stepMemory.circle);
  // A call that keeps failing keeps its count, so that it is refused the next time.
  else if (!hit.signature) stepMemory.attempts.clear();

  const detail = fillPlaceholders(hit.detail);
  log.info(`self-correcting rather than asking — ${detail}`);
  tellModel(
    run,
    `OBSERVATION: ${detail}. ${circling ? STOP_CIRCLING : STOP_REPEATING}${await lookUp(run, hit)}`,
  );
  publish(run, { phase: 'acting', status: said('Trying a different approach') });
  return NEXT_TURN;
}

async function askToKeepGoing(run: RunSession, { kind, why, detail: measured }: LimitHit): Promise<Flow> {
  const question = {
    title: joined([why, kind === 'stalled' ? said('Keep trying?') : said('Keep going?')]),
    detail: joined(
      [
        joined([measured, '.'], ''),
        drawTodo(run.todo),
        said('If you say no, the work ends here, and everything done so far is kept.'),
      ],
      '\n\n',
    ),
  };
  const title = fillPlaceholders(question.title);
  const detail = fillPlaceholders(question.detail);
  tellModel(
    run,
    `OBSERVATION: The run is paused and waiting for a decision to continue: ${title}\n${detail}\nNo decision has been recorded yet.`,
  );
  saveCheckpoint(run);
  const askedAt = Date.now();
  const card = {
    id: randomUUID(),
    title,
    detail,
    said: question,
    confirmLabel: KEEP_GOING_LABEL,
    automatic: false,
  };
  const goOn = await showCard(run, card, 'the run has reached its limit');
  if (run.task.signal.aborted) return CANCELLED;
  tellModel(
    run,
    goOn
      ? `OBSERVATION: The user chose to keep going after: ${title}. Continue this same request without repeating the question.`
      : `OBSERVATION: The user chose to stop after: ${title}. Do not ask again or resume this work without a new request.`,
  );
  saveCheckpoint(run);
  log.info(
    `the user chose to ${goOn ? 'keep going' : 'stop'} after ${Math.round((Date.now() - askedAt) / SECOND_MS)}s`,
  );
  if (!goOn) return stopWithProgress(run, said('I stopped there.'));

  run.progress.stalledTurns = 0;
  run.progress.readOnlyTurns = 0;
  run.progress.extension += ATTENDED_EXTENSION;
  run.stepMemory.attempts.clear();
  forgetRepeats(run.stepMemory.circle);
  run.thinking.signals.limitHit = true;
  return sendBack(run, TOLD_TO_GO_ON);
}

export async function answerLimit(run: RunSession, hit: LimitHit): Promise<Flow> {
  const { unattended } = run.task;
  const firstTime = !run.progress.corrected.has(hit.signature ?? hit.kind);
  log.info(`limit hit (${hit.kind}): ${fillPlaceholders(hit.detail)}`);
  if (hit.kind !== 'budget') run.progress.loopHits++;

  if (hit.kind === 'circling') {
    if (firstTime) return selfCorrect(run, hit);
    return stopWithProgress(
      run,
      said('I kept going back to the same places without getting anywhere, so I stopped.'),
    );
  }
  if (hit.kind !== 'budget' && firstTime && (hit.signature || !unattended)) return selfCorrect(run, hit);
  return unattended ? giveUp(run, hit.why ?? said('I stopped there.')) : askToKeepGoing(run, hit);
}
