// The turn loop. There is no bound on the number of turns: the limits end a run that gets nowhere.
import { interjectionKind, interjectionNote } from '../../../../shared/agent/spoken/answers.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { logger } from '../../../core/log/logger.ts';
import { fullPlanNote, NO_PLAN_NOTE } from '../../model/start-up/early-start.ts';
import { tellModel } from '../channels.ts';
import { CANCELLED, type Ending, firstDecision, type Flow, NEXT_TURN, type Phase } from '../flow.ts';
import { doubtOpenCriteria } from '../../reasoning/goal/goal.ts';
import { approveSteps, thinkBeforeCard } from '../reply/approval.ts';
import { holdToPlan, holdToScopes } from '../reply/hold-steps.ts';
import { askSurfacesAgain } from '../reply/late-surfaces.ts';
import { concludeAsk, concludeDone, holdBlindReply } from '../reply/send-backs.ts';
import { awaitLatePlan, growLong, updateGoal, updateTodo } from '../reply/take-in.ts';
import { readCall } from '../../safety/shell/command.ts';
import { readScriptsFor } from '../../safety/shell/read/trees.ts';
import { keptDuring, saveCheckpoint } from '../keeping.ts';
import type { RunSession } from '../session.ts';
import { planCursor } from '../standing.ts';
import { askModel } from './ask-model.ts';
import { runBatch } from './run-batch.ts';
import type { Turn } from './turn.ts';
import { watchLimits } from './watch-limits.ts';

const log = logger('agent');

export async function takeTurns(run: RunSession): Promise<Ending> {
  for (let number = 0; ; number++) {
    const flow = await takeTurn(run, number);
    if (flow && flow !== NEXT_TURN) return flow;
  }
}

async function takeTurn(run: RunSession, number: number): Promise<Flow> {
  if (run.task.signal.aborted) return CANCELLED;
  const limited = await watchLimits(run);
  if (limited) return limited;
  catchUp(run);

  const asked = askModel(run, number);
  // Later turns begin with a place that was saved.
  const turn = await (number === 0 ? keptDuring(run, asked) : asked);
  if (turn === NEXT_TURN || !('action' in turn)) return turn;
  const flow = await firstDecision(REPLY_PHASES, run, turn);
  turn.metrics.turnMs = Date.now() - turn.startedAt;
  return flow;
}

/** Whoever judges a step wants an answer at once, and PowerShell takes a moment to read its script. */
async function readScripts(_run: RunSession, { action }: Turn): Promise<Flow> {
  await readScriptsFor(() => {
    for (const { tool, args } of action.steps) {
      if (args.command === undefined) factsOf(tool)?.changes?.(args);
      else readCall(args);
    }
  });
  return null;
}

/** What is done with a reply, in order. Each phase may end the turn or the run. */
const REPLY_PHASES: readonly Phase<[RunSession, Turn]>[] = [
  readScripts,
  awaitLatePlan,
  updateTodo,
  growLong,
  updateGoal,
  concludeDone,
  concludeAsk,
  holdBlindReply,
  // Nobody is asked about what would be refused all the same.
  holdToPlan,
  holdToScopes,
  thinkBeforeCard,
  approveSteps,
  askSurfacesAgain,
  runBatch,
];

/** Gives the model what has come in since its last turn. */
function catchUp(run: RunSession): void {
  const { written, noteOwed } = run.plan;
  if (noteOwed)
    tellModel(run, noteOwed === 'full' && written ? fullPlanNote(written, planCursor(run)) : NO_PLAN_NOTE);
  run.plan.noteOwed = null;

  const messages = run.task.takeMessages();
  for (const message of messages) {
    const kind = interjectionKind(message);
    log.info(`${kind} — the user interjected: ${message}`);
    tellModel(run, interjectionNote(message));
    run.heard.push(message);
    if (kind === 'steer') doubtOpenCriteria(run.goal);
    // Words after a no, such as a job's "this already happened", may leave the run rightly done.
    run.declinedAfter = null;
    run.stoppedAfter = kind === 'stop' ? run.steps.length : null;
  }
  if (messages.length > 0) saveCheckpoint(run);
}
