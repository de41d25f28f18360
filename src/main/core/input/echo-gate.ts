// The global hook reports our own keystrokes like anybody's. Whoever injects input announces it here first, so
// that the hook can count the echoes off.
import { AsyncLocalStorage } from 'node:async_hooks';
import { clamp } from '../../../shared/basics/numbers.ts';
import { noteFieldChange } from './before-cursor.ts';

const EVENTS_PER_KEY = 2;
/** Room for the modifiers that an injection presses or lifts on its way. */
const KEY_SLOP = 8;
const MIN_BUDGET_MS = 500;
const ESTIMATE_CEILING_MS = 20_000;
const HARD_CEILING_MS = 30_000;
/** Echoes can still arrive after the injection has returned. */
const TAIL_MS = 150;
const MS_PER_KEY = 45;
const MS_PER_CLICK = 250;
const MS_FOR_MOVES = 600;

export interface InjectionPlan {
  keys?: number;
  /** What the keys are, where that is known, and how often they are pressed. */
  chord?: string;
  times?: number;
  clicks?: number;
  pointerMoves?: boolean;
  budgetMs?: number;
}

export interface EchoGate {
  expect(plan: InjectionPlan): number;
  release(handle: number): void;
  /** A yes for a key or a click uses up one announced event. */
  isOurs(kind: 'key' | 'click' | 'move'): boolean;
  active(): boolean;
  reset(): void;
}

interface GateWindow {
  handle: number;
  keyEvents: number;
  clicks: number;
  pointerMoves: boolean;
  expiresAt: number;
  isReleased?: boolean;
}

const countOf = (count = 0) => Math.max(0, count);

export function budgetFor({ keys, clicks, pointerMoves, budgetMs }: InjectionPlan): number {
  if (budgetMs !== undefined) return clamp(budgetMs, MIN_BUDGET_MS, HARD_CEILING_MS);
  const work =
    MS_PER_KEY * countOf(keys) + MS_PER_CLICK * countOf(clicks) + (pointerMoves ? MS_FOR_MOVES : 0);
  return Math.min(MIN_BUDGET_MS + work, ESTIMATE_CEILING_MS);
}

export function createEchoGate(clock: () => number = () => Date.now()): EchoGate {
  let windows: GateWindow[] = [];
  let lastHandle = 0;

  function live(): GateWindow[] {
    if (windows.length === 0) return windows;
    const now = clock();
    return (windows = windows.filter((window) => window.isReleased || window.expiresAt >= now));
  }

  return {
    expect(plan) {
      const keys = countOf(plan.keys);
      live().push({
        handle: ++lastHandle,
        keyEvents: keys > 0 ? keys * EVENTS_PER_KEY + KEY_SLOP : 0,
        clicks: countOf(plan.clicks),
        pointerMoves: plan.pointerMoves === true,
        expiresAt: clock() + budgetFor(plan),
      });
      return lastHandle;
    },
    release(handle) {
      const released = windows.find((window) => window.handle === handle);
      if (!released) return;
      released.isReleased = true;
      // A busy program hears of its keys late. Those that have arrived by now are heard before the immediate.
      const end = () => void (windows = windows.filter((window) => window !== released));
      setTimeout(() => setImmediate(end), Math.min(0, released.expiresAt - clock()) + TAIL_MS).unref();
    },
    isOurs(kind) {
      if (kind === 'move') return live().some((window) => window.pointerMoves);
      const counter = kind === 'key' ? 'keyEvents' : 'clicks';
      const expecting = live().find((window) => window[counter] > 0);
      if (expecting) expecting[counter]--;
      return expecting !== undefined;
    },
    active: () => live().length > 0,
    reset() {
      windows = [];
    },
  };
}

export const echoGate = createEchoGate();

const agentsHands = new AsyncLocalStorage<true>();
let agentActedAt = -Infinity;

/** The keys and clicks of the work are the agent's. Any others, such as those that paste a dictation, are the person's. */
export function asAgent<T>(work: () => T): T {
  return agentsHands.run(true, work);
}

/** How long ago the agent last began to press a key or a button, or to move the pointer. */
export function sinceAgentActedMs(): number {
  return Date.now() - agentActedAt;
}

export async function whileInjecting<T>(plan: InjectionPlan, action: () => Promise<T>): Promise<T> {
  if (agentsHands.getStore()) agentActedAt = Date.now();
  noteFieldChange(plan.chord, plan.times);
  const handle = echoGate.expect(plan);
  try {
    return await action();
  } finally {
    echoGate.release(handle);
  }
}
