// Nothing calls it yet: groups the steps of one reply, in their order, into rounds that could run side by side. The run
// loop runs steps one after another.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { independent, isOutwardStep, stepFootprint, type FootprintOptions } from './footprint.ts';

const MAX_CONCURRENCY = 3;

interface ScheduledStep extends ToolCall {
  /** Its position in the reply, from 0. */
  index: number;
}

interface StepRound {
  steps: ScheduledStep[];
  machine: boolean;
  /** The round is one step that acts outside the app. */
  outward: boolean;
  why: string;
}

export interface StepSchedule {
  rounds: StepRound[];
  concurrency: number;
  /** How many rounds fewer than steps. */
  saved: number;
  sequential: boolean;
}

export interface ScheduleOptions extends FootprintOptions {
  concurrency?: number;
}

/** Takes from `waiting` the steps that can join `steps`, and says why no more did. */
function fillRound(
  steps: ScheduledStep[],
  waiting: ScheduledStep[],
  size: number,
  options: FootprintOptions,
): string {
  for (let next = waiting[0]; next; next = waiting[0]) {
    const candidate = next;
    if (steps.length >= size) return `the cap of ${size} was reached`;
    if (!steps.every((step) => independent(step, candidate, options)))
      return `step ${next.index + 1} depends on this round`;
    steps.push(next);
    waiting.shift();
  }
  return 'no further step was independent of these';
}

function roundFrom(
  first: ScheduledStep,
  waiting: ScheduledStep[],
  size: number,
  options: FootprintOptions,
): StepRound {
  const steps = [first];
  const outward = (options.outward ?? isOutwardStep)(first);
  const { machine, unknown, barrier } = stepFootprint(first, options);
  const alone = (why: string): StepRound => ({ steps, machine: machine || unknown, outward, why });
  if (!FLAGS.batching) return alone('batching is off');
  if (outward) return alone('acts outside this app, so it runs alone');
  if (unknown) return alone('nothing is known about this tool');
  if (barrier) return alone('everything after it waits on it');
  const why = fillRound(steps, waiting, size, options);
  return { steps, machine: steps.some((step) => stepFootprint(step, options).machine), outward, why };
}

/** @public Nothing calls it yet */
export function scheduleSteps(steps: readonly ToolCall[], options: ScheduleOptions = {}): StepSchedule {
  const concurrency = FLAGS.batching
    ? clamp(Math.floor(options.concurrency ?? MAX_CONCURRENCY) || 1, 1, MAX_CONCURRENCY)
    : 1;
  const waiting = steps.map((step, index) => ({ ...step, index }));
  const rounds: StepRound[] = [];
  for (let first = waiting.shift(); first; first = waiting.shift()) {
    rounds.push(roundFrom(first, waiting, concurrency, options));
  }
  const saved = steps.length - rounds.length;
  return { rounds, concurrency, saved, sequential: saved === 0 };
}

export function describeSchedule({ rounds }: StepSchedule): string {
  const lines = rounds.map(({ steps, machine, outward, why }, index) => {
    const tools = steps.map(({ tool }) => tool).join(' + ');
    return `round ${index + 1}: ${tools}${machine ? ' [machine]' : ''}${outward ? ' [alone]' : ''} — ${why}`;
  });
  return lines.join('\n');
}
