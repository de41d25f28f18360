// Which run is in front of the card, and what follows from that for how the card shows.
import { emptyAgentDesk, type AgentDesk, type AgentPhase, type AgentRun } from '../../../shared/agent/run.ts';

const SEEN_FOLLOW_UPS_KEPT = 200;
const WORKING_PHASES: readonly AgentPhase[] = ['preparing', 'thinking', 'acting', 'verifying', 'waiting'];

export interface CardState {
  desk: AgentDesk;
  chosenId: string | null;
  /** What the user is just answering or writing to. Nothing takes its place meanwhile. */
  heldId: string | null;
  pinned: boolean;
  /** The runs that have come to the front once for continuing a conversation. */
  seenFollowUps: readonly string[];
  now: number;
}

export const EMPTY_CARD: CardState = {
  desk: emptyAgentDesk(),
  chosenId: null,
  heldId: null,
  pinned: false,
  seenFollowUps: [],
  now: 0,
};

/**
 * What the user chose to look at gives way to a question, and once it is finished also to new work. A run that has its
 * answer stays in front, unless another one asks too.
 */
function keptChoice({ desk, chosenId }: CardState, { runs }: AgentDesk, hasNewRun: boolean): string | null {
  const wasAsking = (id: string | null) => desk.runs.some((run) => run.id === id && needsAnswer(run.phase));
  const chosen = runs.find(({ id }) => id === chosenId);
  const asking = runs.filter(({ phase }) => needsAnswer(phase));
  const hasAnswer = wasAsking(chosenId) && !asking.some(({ id }) => id === chosenId);
  const next = asking.find(({ id }) => !wasAsking(id)) ?? (hasAnswer ? asking[0] : undefined);
  if (next) return next.id;
  return chosen && !(hasNewRun && isFinished(chosen.phase)) ? chosen.id : null;
}

/** What the user has just started, if what was in front is finished, which would stay there for minutes. It may be over at once. */
function startedByUser(before: CardState, started: readonly AgentRun[]): AgentRun | undefined {
  const front = frontRun(before);
  if (!front || !isFinished(front.phase)) return undefined;
  return started.find(({ taskId, automation }) => !taskId && !automation);
}

/** A job's question can wait for days. What the user has asked for meanwhile is told in front of it. */
function toldMeanwhile(before: CardState, { runs }: AgentDesk): AgentRun | undefined {
  const front = frontRun(before);
  if (!front?.background || !needsAnswer(front.phase)) return undefined;
  const wasTold = ({ id }: AgentRun) =>
    before.desk.runs.some((run) => run.id === id && isFinished(run.phase));
  const isOwn = ({ taskId, background }: AgentRun) => !taskId && !background;
  return runs.find((run) => isFinished(run.phase) && isOwn(run) && !wasTold(run));
}

/** A conversation that goes on comes to the front, once no question waits there. So does new work after finished work. */
export function withDesk(before: CardState, desk: AgentDesk, now: number): CardState {
  const ids = desk.runs.map(({ id }) => id);
  const started = desk.runs.filter(({ id }) => !before.desk.runs.some((run) => run.id === id));
  const hasNewRun = started.length > 0;
  const isNew = ({ id, follows }: AgentRun) => follows && !before.seenFollowUps.includes(id);
  const hasQuestion = desk.runs.some(({ phase }) => needsAnswer(phase));
  const followUp = hasQuestion ? undefined : desk.runs.find(isNew);
  const newWork = hasQuestion ? toldMeanwhile(before, desk) : startedByUser(before, started);
  const seen = followUp ? [...before.seenFollowUps, followUp.id] : before.seenFollowUps;
  return {
    ...before,
    desk,
    chosenId: followUp?.id ?? newWork?.id ?? keptChoice(before, desk, hasNewRun),
    pinned: before.pinned && !hasNewRun,
    seenFollowUps: seen.length > SEEN_FOLLOW_UPS_KEPT ? ids : seen,
    now,
  };
}

/** The desk comes with its most urgent run first. */
export function frontRun({ desk: { runs }, heldId, chosenId }: CardState): AgentRun | undefined {
  return runs.find(({ id }) => id === heldId) ?? runs.find(({ id }) => id === chosenId) ?? runs[0];
}

/** News of what was just said takes the place of finished work, unless the user is writing to that. */
export function runOnView(state: CardState, hasNews: boolean): AgentRun | undefined {
  const front = frontRun(state);
  return front && hasNews && isFinished(front.phase) && front.id !== state.heldId ? undefined : front;
}

export function isFinished(phase: AgentPhase): boolean {
  return phase === 'done' || phase === 'error';
}

export function needsAnswer(phase: AgentPhase): boolean {
  return phase === 'confirm' || phase === 'ask';
}

/** Any run may be on view, and not the one in front alone. A finished one can tell how long its job has been waiting. */
export function showsTime({ runs }: AgentDesk): boolean {
  return runs.some(({ phase, handoff }) => !isFinished(phase) || handoff);
}

/** A question stays in view while its answer is spoken. */
export function displayPhase(run: AgentRun | undefined, recording: boolean): AgentPhase {
  const phase = run?.phase ?? 'idle';
  return recording && !needsAnswer(phase) ? 'listening' : phase;
}

export interface CardView {
  run: AgentRun | undefined;
  others: AgentRun[];
  phase: AgentPhase;
  working: boolean;
  finished: boolean;
  open: boolean;
  /** Open only because the pointer rests on it, which shows a shorter form. */
  peeking: boolean;
  now: number;
}

export function cardView(
  state: CardState,
  run: AgentRun | undefined,
  recording: boolean,
  peekOpen: boolean,
): CardView {
  const phase = displayPhase(run, recording);
  return {
    run,
    others: state.desk.runs.filter((other) => other !== frontRun(state)),
    phase,
    working: WORKING_PHASES.includes(phase),
    finished: isFinished(phase),
    open: needsAnswer(phase) || ((state.pinned || peekOpen) && (run !== undefined || phase !== 'idle')),
    peeking: peekOpen && !state.pinned && !needsAnswer(phase),
    now: state.now,
  };
}

export type CardShape = 'listening' | 'working' | 'done' | 'partly' | 'error';

export function cardShape(phase: AgentPhase, run: AgentRun | undefined): CardShape {
  if (isFinished(phase) && (run?.endedAs || run?.handoff)) return 'partly';
  return phase === 'listening' || phase === 'done' || phase === 'error' ? phase : 'working';
}
