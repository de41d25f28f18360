// A run has no fixed length. It saves its place after each stretch of work, and stops when it gets nowhere.
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { joined, said, type Said, type Sayable } from '../../../../shared/language/said.ts';

const RUN_TOKEN_BUDGET = 2_000_000;
const MAX_RUN_TURNS = 80;
const MAX_STEPS = 400;
/** Turns in a row without progress. */
const STALL_TURNS = 6;
/** Turns in a row that only look, before they begin to count as stalled. */
export const READ_ONLY_GRACE = 12;
/** Times that one exact call came back with the same answer. */
const REPEAT_LIMIT = 3;
/** Times that the same screen was reached with nothing achieved in between. */
const REVISIT_LIMIT = 3;
/** Pointer actions in a row with nothing achieved. */
const CLICK_BUDGET = 6;
/** Dollars per stretch, for a run that someone is watching and for one that nobody is. */
export const ATTENDED_BUDGET = 0.5;
export const SCHEDULED_BUDGET = 1;
/** Times in a row that one exact call failed. */
const FAILED_REPEAT_LIMIT = 2;
/** An observation that grew by more than this told the run something new. */
const LEARNED_CHARS = 40;

/** The run's counters at the start of the current stretch. */
export interface LimitSegment {
  tokens: number;
  turns: number;
  steps: number;
  dollars: number;
}

/** Measured over the whole run so far. */
export interface LimitCounters {
  steps: number;
  dollars: number;
  tokens?: number;
  turns?: number;
  stalledTurns: number;
  /** The longest run of identical results that any one exact call has given. */
  maxRepeats: number;
  revisits?: number;
  cursorStreak?: number;
  /** The run's place in its todo list. */
  where?: { step: number; total: number };
}

export interface LimitOptions {
  /** Dollars per stretch. */
  budget?: number;
  unattended?: boolean;
  maxSteps?: number;
  tokenBudget?: number;
  maxTurns?: number;
  segment?: LimitSegment;
}

export interface LimitHit {
  kind: 'tokens' | 'turns' | 'steps' | 'stalled' | 'repeating' | 'circling' | 'budget';
  /** The end of a stretch: save and carry on. */
  checkpoint?: boolean;
  /** The run must end now, with this as its closing sentence. */
  stop?: Said;
  /** For the person, who is then asked whether to go on. Absent for checkpoints, and where the run must end. */
  why?: Said;
  /** What was measured. Only the log and the model are told of a checkpoint. */
  detail: Sayable;
  /** Set when the hit is about one failing call. */
  signature?: string;
}

export function segmentStart(): LimitSegment {
  return { tokens: 0, turns: 0, steps: 0, dollars: 0 };
}

function stretchEnd(counters: LimitCounters, options: LimitOptions): LimitHit | null {
  const {
    segment = segmentStart(),
    tokenBudget = RUN_TOKEN_BUDGET,
    maxTurns = MAX_RUN_TURNS,
    maxSteps = MAX_STEPS,
  } = options;
  const checkpoint = (kind: LimitHit['kind'], measured: string): LimitHit => ({
    kind,
    checkpoint: true,
    detail: `${measured}; checkpoint`,
  });
  const tokens = (counters.tokens ?? 0) - segment.tokens;
  const turns = (counters.turns ?? 0) - segment.turns;
  const steps = counters.steps - segment.steps;
  if (tokens >= tokenBudget)
    return checkpoint('tokens', `${tokens} tokens in this stretch against ${tokenBudget}`);
  if (turns >= maxTurns) return checkpoint('turns', `${turns} model calls in this stretch`);
  return steps >= maxSteps ? checkpoint('steps', `${steps} tool calls in this stretch`) : null;
}

function noProgress(counters: LimitCounters, where: Said | undefined): LimitHit | null {
  const { stalledTurns, maxRepeats, revisits = 0, cursorStreak = 0 } = counters;
  if (stalledTurns >= STALL_TURNS) {
    return {
      kind: 'stalled',
      why: joined([said("I've gone {n} turns without getting anywhere.", { n: stalledTurns }), where]),
      detail: said('{n} consecutive turns with no change to any page, file, note or to-do item', {
        n: stalledTurns,
      }),
    };
  }
  if (maxRepeats >= REPEAT_LIMIT) {
    return {
      kind: 'repeating',
      why: joined([said('I keep trying the same thing and getting the same result.'), where]),
      detail: said('The same call came back with the same answer {n} times', { n: maxRepeats }),
    };
  }
  if (revisits >= REVISIT_LIMIT) {
    return {
      kind: 'circling',
      why: joined([said("I keep going back to places I've already looked."), where]),
      detail: said('The same screen reached {n} times with nothing achieved in between', { n: revisits }),
    };
  }
  if (cursorStreak >= CLICK_BUDGET) {
    return {
      kind: 'circling',
      why: joined([said("I've clicked {n} times without getting anywhere.", { n: cursorStreak }), where]),
      detail: said('{n} pointer actions in a row with nothing achieved', { n: cursorStreak }),
    };
  }
  return null;
}

function overBudget(
  { dollars }: LimitCounters,
  options: LimitOptions,
  where: Said | undefined,
): LimitHit | null {
  const budget = options.budget ?? (options.unattended ? SCHEDULED_BUDGET : ATTENDED_BUDGET);
  const spent = dollars - (options.segment?.dollars ?? 0);
  if (spent < budget) return null;
  return {
    kind: 'budget',
    why: joined([said('This has cost {cost} so far.', { cost: `$${dollars.toFixed(2)}` }), where]),
    detail: said('Spent {spent} in this stretch against a {budget} budget', {
      spent: `$${spent.toFixed(4)}`,
      budget: `$${budget.toFixed(2)}`,
    }),
  };
}

/** The first limit that the run has reached, or null. */
export function checkLimits(counters: LimitCounters, options: LimitOptions = {}): LimitHit | null {
  const where = counters.where && said("I'm on step {step} of {total}.", { ...counters.where });
  return stretchEnd(counters, options) ?? noProgress(counters, where) ?? overBudget(counters, options, where);
}

const MARKS = ['todoDone', 'filesWritten', 'proved', 'evidence'] as const;
export type ProgressMarks = Record<(typeof MARKS)[number], number>;

/** The second checkpoint in a row that gained nothing ends the run. `stretchesWithoutGain` counts the earlier ones. */
export function checkpointVerdict(
  previousMarks: ProgressMarks | null,
  marksNow: ProgressMarks,
  stretchesWithoutGain: number,
): { advanced: boolean; hit: LimitHit | null } {
  const advanced = MARKS.some((mark) => marksNow[mark] > (previousMarks?.[mark] ?? 0));
  if (advanced || stretchesWithoutGain < 1) return { advanced, hit: null };
  return {
    advanced,
    hit: {
      kind: 'stalled',
      stop: said(
        'I stopped here: I worked through two long stretches without finishing any part of the job.',
      ),
      detail: 'two checkpoints in a row with nothing ticked off, written or proved',
    },
  };
}

export function checkpointStatus(todo: readonly TodoItem[], actionsDone: number): Said {
  const ticked = todo.filter(({ done }) => done).length;
  if (todo.length > 0)
    return said('Reached {done} of {total} — saved my place, carrying on', {
      done: ticked,
      total: todo.length,
    });
  if (actionsDone > 0)
    return said('Reached {n} actions in — saved my place, carrying on', { n: actionsDone });
  return said('Saved my place, carrying on');
}

/** The first call that keeps failing and was not warned about. `failures` counts by signature. */
export function repeatedFailure(
  failures: ReadonlyMap<string, number>,
  warned: ReadonlySet<string>,
): string | null {
  for (const [signature, count] of failures) {
    if (count >= FAILED_REPEAT_LIMIT && !warned.has(signature)) return signature;
  }
  return null;
}

export function failureHit(signature: string): LimitHit {
  const colon = signature.indexOf(':');
  const tool = colon > 0 ? signature.slice(0, colon) : signature;
  return {
    kind: 'repeating',
    signature,
    why: said('I keep trying the same thing and it keeps failing.'),
    detail: said('The same {tool} call failed {n} times in a row', { tool, n: FAILED_REPEAT_LIMIT }),
  };
}

export function batchMadeProgress(
  observation: string,
  previousObservation: string,
  wrote: boolean,
  todoAdvanced: boolean,
  acted: boolean,
): boolean {
  const stateChanged = acted && observation !== previousObservation;
  const learned = observation.length > previousObservation.length + LEARNED_CHARS;
  return stateChanged || wrote || todoAdvanced || learned;
}
